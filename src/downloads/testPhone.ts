import { appendFile, mkdir, readdir, rm, stat, writeFile } from 'node:fs/promises';
import { dirname } from 'node:path';
import { setImmediate } from 'node:timers/promises';
import { fileURLToPath } from 'node:url';
import { vi } from 'vitest';
import type { QueueParams } from '@/account/stores/downloads';
import type { AppState } from '@/platform/appState/types';
import type { Files } from '@/platform/files/types';
import type { HttpAnswer, HttpRequest } from '@/platform/http/types';
import type { TransferOrder, Transfers } from '@/platform/transfers/types';

const FILM = 'frame '.repeat(50);
const PICTURE = 'picture';
const isDead = new Promise<never>(() => {});

/** What the services answer, by a part of the address: an error status, or other facts than those of a whole film. */
export interface Trouble {
  readonly status?: number;
  /** Told by nobody when 0. */
  readonly length?: number;
  readonly error?: Error;
}

/** A phone with real files, which the app can be killed on before any of its reads, writes and requests. */
export async function createPhone(pairs: Readonly<Record<string, string>> = {}) {
  const { files } = await vi.importActual<{ readonly files: Files }>('@/platform/files');
  const folder = fileURLToPath(`${files.documentsUrl}www/downloads/`);
  await rm(folder, { recursive: true, force: true });
  const keyValue = new Map(Object.entries(pairs));
  const trouble = new Map<string, Trouble>();
  /** Texts by their address. */
  const pages = new Map<string, string>();
  const requests: string[] = [];
  let state: AppState = 'active';
  let freeBytes = Number.POSITIVE_INFINITY;
  let kill = () => {};

  /** Starts the app anew; it dies before its operation number `operationsToLive`. */
  async function start(operationsToLive = Number.POSITIVE_INFINITY) {
    kill();
    let left = operationsToLive;
    kill = () => {
      left = 0;
    };
    const pass = async () => {
      await setImmediate();
      left -= 1;
      if (left < 0) await isDead;
    };
    const passing = <T extends object>(facility: T): T =>
      Object.fromEntries(
        Object.entries(facility).map(([name, value]) => [
          name,
          typeof value === 'function' ? async (...args: unknown[]) => pass().then(() => value(...args)) : value,
        ]),
      ) as T;
    const troubleOf = (url: string) => [...trouble].find(([part]) => url.includes(part))?.[1] ?? {};

    async function request({ url, method = 'GET' }: HttpRequest): Promise<HttpAnswer> {
      await pass();
      const { status = 200, length } = troubleOf(url);
      const answer = (text: string, headers = {}) =>
        ({ ok: true, status, headers, setCookie: '', text, url }) satisfies HttpAnswer;
      if (method === 'HEAD') {
        const size = length ?? (url.endsWith('.mp4') ? FILM : PICTURE).length;
        return answer('', size > 0 ? { 'content-length': String(size) } : {});
      }
      const resources = { hls: { metadata: 'https://media/metadata.json' } };
      if (url.includes('graphql'))
        return answer(JSON.stringify({ data: { videos: { nodes: [{ playerData: JSON.stringify({ resources }) }] } } }));
      if (url.endsWith('metadata.json')) {
        const codes = ['en', '..', 'fr', '%2e%2e', 'a/b', 'ar'];
        return answer(
          JSON.stringify({ subtitles: codes.map((code) => ({ code, webvtt: `https://media/${code}.vtt` })) }),
        );
      }
      return answer(pages.get(url) ?? `WEBVTT ${url}`);
    }

    const transfers: Transfers = {
      start({ url, file, onProgress }: TransferOrder) {
        let isCancelled = false;
        const run = async () => {
          requests.push(url);
          await pass();
          const { status = 200, length, error } = troubleOf(url);
          if (status !== 200) return { status };
          const content = url.endsWith('.mp4') ? FILM : PICTURE;
          await writeFile(fileURLToPath(file), '');
          for (let at = 0; at < content.length && !isCancelled; at += 100) {
            await pass();
            if (at > 0 && error) throw error;
            await appendFile(fileURLToPath(file), content.slice(at, at + 100));
            onProgress?.(Math.min(at + 100, content.length), length ?? content.length);
          }
          return isCancelled ? undefined : { status };
        };
        return {
          ended: run(),
          cancel: () => {
            isCancelled = true;
          },
        };
      },
    };

    vi.resetModules();
    vi.doMock('@/platform/keyValue', () => ({
      keyValue: passing({
        get: async (key: string) => keyValue.get(key) ?? null,
        set: async (key: string, value: string) => void keyValue.set(key, value),
        setMany: async (added: object) =>
          Object.entries(added).forEach(([key, value]) => void keyValue.set(key, value)),
        remove: async (...keys: string[]) => keys.forEach((key) => void keyValue.delete(key)),
      }),
    }));
    vi.doMock('@/platform/files', () => ({ files: { ...passing(files), freeBytes: async () => freeBytes } }));
    vi.doMock('@/platform/http', () => ({ http: { request } }));
    vi.doMock('@/platform/transfers', () => ({ transfers }));
    vi.doMock('@/platform/appState', () => ({ appState: { current: () => state, subscribe: () => () => {} } }));
    vi.doMock('@/ui/toast/toast', () => ({ toast: { show: vi.fn() } }));
    vi.doMock('@/account/stores/user', () => ({ useUserStore: { getState: () => ({ handleEngagement }) } }));
    const handleEngagement = vi.fn(async () => {});
    const [{ useDownloadStore, setDownloadWork }, download, { initialize }, { processQueue }] = await Promise.all([
      import('@/account/stores/downloads'),
      import('./download'),
      import('./initialize'),
      import('./queue'),
    ]);
    setDownloadWork({ initialize, processQueue, ...download });
    const item = (id: string) => useDownloadStore.getState().downloads[id];
    /** One run of the queue over Wi-Fi. */
    const run = (params: Partial<QueueParams> = {}) =>
      useDownloadStore.getState().processQueue({
        networkConnected: true,
        networkExpensive: false,
        allowExpensive: false,
        videoResolution: 'HD',
        getVideoRecord: async () => ({ imageUrl: 'https://images/a.jpg' }),
        ...params,
      });
    return {
      ...useDownloadStore.getState(),
      postponeDownload: download.postponeDownload,
      store: useDownloadStore,
      item,
      run,
      handleEngagement,
      hasDied: () => left < 0,
    };
  }

  return {
    start,
    keyValue,
    trouble,
    pages,
    requests,
    folder,
    setAppState(next: AppState) {
      state = next;
    },
    setFreeBytes(bytes: number) {
      freeBytes = bytes;
    },
    /** Puts a file into the downloads folder. */
    async lay(path: string, content: unknown) {
      await mkdir(dirname(folder + path), { recursive: true });
      await writeFile(folder + path, typeof content === 'string' ? content : JSON.stringify(content));
    },
    list: async () => (await readdir(folder, { recursive: true }).catch(() => [])).sort(),
    isWholeFilm: async (id: string) => (await stat(`${folder}${id}/video.mp4`).catch(() => null))?.size === FILM.length,
  };
}
