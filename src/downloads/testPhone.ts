import { existsSync } from 'node:fs';
import { mkdir, open, readdir, readFile, rm, writeFile } from 'node:fs/promises';
import { dirname } from 'node:path';
import { setImmediate } from 'node:timers/promises';
import { fileURLToPath } from 'node:url';
import { onTestFinished, vi } from 'vitest';
import type { QueueParams } from '@/account/stores/downloads';
import type { AppState } from '@/platform/appState/types';
import type { Connectivity } from '@/platform/connectivity/types';
import type { Files } from '@/platform/files/types';
import type { HttpAnswer, HttpFailure, HttpRequest } from '@/platform/http/types';
import { createSource } from '@/platform/observable';
import { loadFetched } from '@/platform/transfers/fetched';

/**
 * The default film of 300 bytes comes in three pieces, and one more pull then ends the stream.
 */
const PIECE = 100;
const PICTURE = 'picture';
export const WIFI: Connectivity = { isConnected: true, type: 'wifi', isExpensive: false };
export const OFFLINE: Connectivity = { isConnected: false, type: 'none', isExpensive: false };
/**
 * Awaiting this suspends a caller for good. Unlike a thrown error it runs no `catch` or `finally`,
 * so the app gets no chance to tidy up, just as when a process ends.
 */
const isDead = new Promise<never>(() => {});

/** What the services answer, by a part of the address: an error status, or other facts than those of a whole film. */
export interface Trouble {
  /**
   * Counts as 200 when absent. `request` hands another status on with `ok: true`, so its callers
   * must look at the status itself.
   */
  readonly status?: number;
  /** Told by nobody when 0. */
  readonly length?: number;
  /** Breaks the connection after the film's first piece, whenever it is asked for more. */
  readonly error?: Error;
  readonly type?: string;
  /**
   * Replaces the usual content. A file answered with it ignores the range asked for and bears no
   * etag.
   */
  readonly text?: string;
  /** Of the part that is sent, whatever was asked for. */
  readonly from?: number;
  /**
   * Heeded by `request` alone; `fetchFile` answers all the same.
   */
  readonly isSilent?: boolean;
}

/** Runs the app's clock ahead, so that its rests and limits take no time. */
export function hastenClock() {
  // `setImmediate` is left out because the loop below and `pass` wait on the real one; real file
  // work can go on between the steps of the faked clock.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] });
  let isRunning = true;
  let isReset = false;
  void (async () => {
    while (!isReset) {
      await setImmediate();
      // `reset` may come during the wait above, hence the second look before the clock is moved.
      // Each turn of the event loop is worth 5 ms of faked time.
      if (isRunning && !isReset) await vi.advanceTimersByTimeAsync(5);
    }
  })();
  return {
    /** No timer ends until it runs again. */
    stand() {
      isRunning = false;
    },
    run() {
      isRunning = true;
    },
    reset() {
      isReset = true;
      vi.useRealTimers();
    },
  };
}

/** A phone with real files, which the app can be killed on before any of its reads, writes and requests. */
export async function createPhone(pairs: Readonly<Record<string, string>> = {}, filmBytes = 300) {
  const { files } = await vi.importActual<{ readonly files: Files }>('@/platform/files');
  const folder = fileURLToPath(`${files.documentsUrl}www/downloads/`);
  await rm(folder, { recursive: true, force: true, maxRetries: 9 });
  // The arrow looks `kill` up when the test ends, so it reaches the app started last. The variable
  // isn't even initialised yet at this point.
  onTestFinished(() => kill());
  const keyValue = new Map(Object.entries(pairs));
  const trouble = new Map<string, Trouble>();
  /** Texts by their address. */
  const pages = new Map<string, string>();
  /** For files. */
  const requests: string[] = [];
  /** For texts and facts. */
  const questions: string[] = [];
  /** Bytes of films that have come over the network. */
  let received = 0;
  /** Talks that the catalogue lacks. */
  const withdrawn = new Set<string>();
  let catalogue: Promise<void> | undefined;
  // Not every code can serve as a file name: 'a/b', for one, holds a slash.
  let languages = ['en', '..', 'fr', '%2e%2e', 'a/b', 'ar'];
  const appState = createSource<AppState>('active');
  const connection = createSource<Connectivity>(WIFI);
  let isOnline = true;
  let isAuthenticated = true;
  let freeBytes = Number.POSITIVE_INFINITY;
  let fillingFile: string | undefined;
  // Asked by `setMany` alone. It looks at the disk each time, so records can be written again as
  // soon as the file is gone.
  const demandRoom = () => {
    if (fillingFile && existsSync(folder + fillingFile)) throw new Error('No room');
  };
  let kill = () => {};
  // The last but one part of the address tells films apart: '/7/film' repeats "film of 7 " and
  // cuts it to `filmBytes`. `isWholeFilm` relies on this to rebuild the content expected for a
  // talk.
  const filmOf = (url: string) =>
    Buffer.from(`film of ${url.split('/').at(-2)} `.repeat(filmBytes)).subarray(0, filmBytes);

  /** Starts the app anew; it dies before its operation number `operationsToLive`. */
  async function start(operationsToLive = Number.POSITIVE_INFINITY) {
    kill();
    // Operations count from 0: with 2, numbers 0 and 1 go through and number 2 hangs. Infinity
    // stays infinite however often it is lowered.
    let left = operationsToLive;
    kill = () => {
      left = 0;
    };
    // The count is lowered after the wait, so a `kill` that comes meanwhile still stops this
    // operation.
    const pass = async () => {
      await setImmediate();
      left -= 1;
      if (left < 0) await isDead;
    };
    // Each method waits for `pass` before the real call, so an operation the app dies on has no
    // effect at all. Methods that answered at once return a promise here, whatever the type says.
    const passing = <T extends object>(facility: T): T =>
      Object.fromEntries(
        Object.entries(facility).map(([name, value]) => [
          name,
          typeof value === 'function' ? async (...args: unknown[]) => pass().then(() => value(...args)) : value,
        ]),
      ) as T;
    // The first entry whose key occurs in the address wins, in the order of setting: a narrow part
    // must be set before a wider one that matches as well. Without a match the empty object leaves
    // every default in force.
    const troubleOf = (url: string) => [...trouble].find(([part]) => url.includes(part))?.[1] ?? {};

    async function request({ url, method = 'GET', signal, timeoutMs }: HttpRequest): Promise<HttpAnswer | HttpFailure> {
      await pass();
      // Noted after `pass`, so a question the app died on is missing here. `fetchFile` notes its
      // address before, so there the fatal request is on the list.
      questions.push(url);
      if (!isOnline) return { ok: false, reason: 'noNetwork', message: 'offline' };
      const { status = 200, length, isSilent, type = 'video/mp4', text } = troubleOf(url);
      // Silence ends with the time limit or the abort, whichever is first, and both are told as a
      // timeout. The timer is the global one, so a hastened clock shortens the wait.
      if (isSilent) {
        await new Promise<void>((resolve) => {
          const end = () => {
            signal?.removeEventListener('abort', end);
            resolve();
          };
          setTimeout(end, timeoutMs);
          signal?.addEventListener('abort', end);
        });
        return { ok: false, reason: 'timeout', message: 'silent' };
      }
      const answer = (text: string, headers = {}) =>
        ({ ok: true, status, headers, setCookie: '', text, url }) satisfies HttpAnswer;
      if (method === 'HEAD') {
        if (type.startsWith('text/'))
          return answer('', { 'content-type': type, 'content-length': String(text?.length ?? 0) });
        // A `length` of 0 survives the `??` and leaves the header out, as with a server that
        // doesn't tell the size.
        const size = length ?? filmBytes;
        return answer('', { etag: '"1"', 'content-type': type, ...(size > 0 && { 'content-length': String(size) }) });
      }
      // Comes before the addresses known below, so a trouble's text can replace the catalogue's
      // answer or the metadata too.
      if (text !== undefined) return answer(text);
      const resources = { hls: { metadata: 'https://media/metadata.json' } };
      // The way to the subtitles has three steps: this answer names the metadata, the metadata
      // names one address per language, and that address gives the text. `playerData` is JSON
      // within JSON and must be parsed twice.
      if (url.includes('graphql'))
        return answer(JSON.stringify({ data: { videos: { nodes: [{ playerData: JSON.stringify({ resources }) }] } } }));
      if (url.endsWith('metadata.json')) {
        return answer(
          JSON.stringify({ subtitles: languages.map((code) => ({ code, webvtt: `https://media/${code}.vtt` })) }),
        );
      }
      // The default text contains its own address, so a test can tell which one a stored file came
      // from.
      return answer(pages.get(url) ?? `WEBVTT ${url}`);
    }

    /** The services of films and pictures. */
    async function fetchFile(
      url: string,
      { headers = {}, signal }: { headers?: Record<string, string>; signal: AbortSignal },
    ) {
      requests.push(url);
      await pass();
      if (!isOnline) throw new TypeError('No network');
      const { status = 200, length, error, type = 'video/mp4', text, from } = troubleOf(url);
      const isFilm = url.endsWith('.mp4');
      const content = text === undefined ? (isFilm ? filmOf(url) : Buffer.from(PICTURE)) : Buffer.from(text);
      // Takes the first number of the header: 'bytes=100-' gives 100. Without a header it is 0, a
      // request for the whole.
      const asked = text === undefined ? Number(/\d+/.exec(headers.Range ?? '')?.[0] ?? 0) : 0;
      if (status !== 200) return new Response('sorry', { status });
      // `from` matters only when a later part is asked for: asked for 100 with `from` 50, the
      // answer begins at 50 and says so in its content-range.
      const first = asked > 0 ? (from ?? asked) : 0;
      let at = first;
      const body = new ReadableStream({
        type: 'bytes', // as a fetched one is
        async pull(controller) {
          // Each piece is an operation of its own, so the app can die in the middle of a film.
          await pass();
          if (signal.aborted || !isOnline) return controller.error(new TypeError('No network'));
          // `at` begins at `first`, so a fresh film gives its first 100 bytes and then breaks,
          // while one continued from 100 breaks without a byte.
          if (at > 0 && error) return controller.error(error);
          if (at >= content.length) {
            controller.close();
            // Whoever waits with memory of their own is told only so.
            return (controller as ReadableByteStreamController).byobRequest?.respond(0);
          }
          const piece = content.subarray(at, at + PIECE);
          at += piece.length;
          // Bytes sent a second time count again, which shows whether a download was continued or
          // begun anew.
          if (isFilm) received += piece.length;
          // A byte stream takes over the buffer of what is enqueued. `piece` is a view into
          // `content`, so without the copy the following pieces would lose their memory.
          controller.enqueue(new Uint8Array(piece));
        },
      });
      // Continued from 100, a film of 300 tells a content-length of 200 and 'bytes 100-299/300'.
      // With `length` 0 the first header is missing and the total becomes '*'.
      const told = text === undefined ? (length ?? content.length) : content.length;
      return new Response(body, {
        status: asked > 0 ? 206 : 200,
        headers: {
          'content-type': type,
          ...(text === undefined && { etag: '"1"' }),
          ...(told > 0 && { 'content-length': String(told - first) }),
          ...(asked > 0 && { 'content-range': `bytes ${first}-${content.length - 1}/${told || '*'}` }),
        },
      });
    }

    // Gives the imports below fresh modules, with none of the former app's memory. The `doMock`
    // calls aren't hoisted and must stand before those imports.
    vi.resetModules();
    vi.doMock('@/platform/keyValue', () => ({
      keyValue: passing({
        get: async (key: string) => keyValue.get(key) ?? null,
        set: async (key: string, value: string) => void keyValue.set(key, value),
        setMany: async (added: object) => {
          // Asked before the first key is written, so a full disk leaves none of the records
          // changed.
          demandRoom();
          for (const [key, value] of Object.entries(added)) keyValue.set(key, value);
        },
        remove: async (...keys: string[]) => keys.forEach((key) => void keyValue.delete(key)),
      }),
    }));
    // `freeBytes` replaces the wrapped method and doesn't count as an operation.
    vi.doMock('@/platform/files', () => ({ files: { ...passing(files), freeBytes: async () => freeBytes } }));
    vi.doMock('@/platform/http', () => ({ http: { request } }));
    vi.doMock('@/platform/appState', () => ({ appState }));
    vi.doMock('@/platform/connectivity', () => ({
      connectivity: { ...connection, refresh: async () => connection.current() },
    }));
    vi.doMock('@/platform/transfers', async () => {
      const { createTransfers } = await import('@/platform/transfers/transfer');
      // Appending keeps the bytes a continued download already has; 'w' empties the file for one
      // that begins at 0.
      const load = loadFetched((file) => (from) => open(fileURLToPath(file), from > 0 ? 'a' : 'w'));
      return { transfers: createTransfers((part) => pass().then(() => load(part))) };
    });
    vi.stubGlobal('fetch', fetchFile);
    vi.doMock('@/ui/toast/toast', () => ({ toast }));
    vi.doMock('@/account/stores/user', () => ({
      useUserStore: { getState: () => ({ handleEngagement, isAuthenticated }) },
    }));
    vi.doMock('@/data/database/front', () => ({ getLiveStoreDatabase: async () => ({}) }));
    vi.doMock('@/data/queries/videos', () => ({
      findVideoById: async (_: unknown, id: string) =>
        (await catalogue) || withdrawn.has(id) ? null : { id, title: `Talk ${id}`, imageUrl: 'https://images/a.jpg' },
    }));
    // The mock factories read these two when a module is first imported, so they must be set
    // before the imports below.
    const handleEngagement = vi.fn(async () => {});
    const toast = { show: vi.fn() };
    const [{ useDownloadStore, setDownloadWork }, { downloadQueue }, { getRuntimeStore }, settings] = await Promise.all(
      [
        import('@/account/stores/downloads'),
        import('./downloadQueue'),
        import('@/core/stores/runtimeStore'),
        import('@/account/stores/settings'),
      ],
    );
    setDownloadWork(downloadQueue);
    const followConnection = ({ isConnected, type, isExpensive }: Connectivity) =>
      getRuntimeStore().setNetworkState({ isConnected, networkType: type, isConnectionExpensive: isExpensive });
    followConnection(connection.current());
    const unfollow = connection.subscribe(followConnection);
    // From here on killing also ends the subscription: `connection` outlives the app, and would
    // otherwise go on changing a dead app's store.
    kill = () => {
      left = 0;
      unfollow();
    };
    const list = () => Object.values(useDownloadStore.getState().downloads);
    return {
      ...useDownloadStore.getState(),
      queue: downloadQueue,
      store: useDownloadStore,
      settings: settings.useUserSettingsStore.getState(),
      // Reads the store at each call, whereas the state spread above stays as it was at the start.
      item: (id: string) => useDownloadStore.getState().downloads[id],
      /** One run of the queue over Wi-Fi. */
      run: (params: Partial<QueueParams> = {}) =>
        useDownloadStore.getState().processQueue({
          networkConnected: true,
          networkExpensive: false,
          allowExpensive: false,
          videoResolution: 'HD',
          getVideoRecord: async () => ({ imageUrl: 'https://images/a.jpg' }),
          ...params,
        }),
      /** Ends when every talk has come with all that belongs to it, or rests after a failure. */
      settled: () =>
        vi.waitUntil(
          () =>
            list().every(
              ({ state, retryAt, stillToCome }) =>
                (retryAt && retryAt > Date.now() && state !== 'DOWNLOADING') ||
                (state === 'DONE' && !stillToCome?.picture && !stillToCome?.subtitles?.length),
            ),
          { interval: 1, timeout: 10_000 },
        ),
      handleEngagement,
      toast,
      // True once an operation has been refused; having used up the last one allowed isn't enough.
      hasDied: () => left < 0,
    };
  }

  return {
    start,
    keyValue,
    trouble,
    pages,
    requests,
    questions,
    withdrawn,
    folder,
    setAppState: appState.set,
    /** The sockets break at once; the device notices when it is told to. */
    breakConnection() {
      isOnline = false;
    },
    setConnection(next: Connectivity) {
      // Set before subscribers are told, so a request they make at once meets the new state.
      // Anything but an explicit false counts as online.
      isOnline = next.isConnected !== false;
      connection.set(next);
    },
    /** Until then the catalogue says nothing. */
    holdCatalogue(end: Promise<void>) {
      catalogue = end;
    },
    signOut() {
      isAuthenticated = false;
    },
    setLanguages(codes: readonly string[]) {
      languages = [...codes];
    },
    setFreeBytes(bytes: number) {
      freeBytes = bytes;
    },
    /** As long as this file of the downloads folder is there, no record can be written. */
    fillWith(path: string) {
      fillingFile = path;
    },
    countReceived: () => received,
    /** Puts a file into the downloads folder. */
    async lay(path: string, content: unknown) {
      await mkdir(dirname(folder + path), { recursive: true });
      await writeFile(folder + path, typeof content === 'string' ? content : JSON.stringify(content));
    },
    // A missing folder gives an empty list. Sorting makes the result independent of the order in
    // which the disk lists its entries.
    list: async () => (await readdir(folder, { recursive: true }).catch(() => [])).sort(),
    isWholeFilm: async (id: string) => {
      // A missing film reads as empty, which differs from any film of more than 0 bytes.
      const film = await readFile(`${folder}${id}/video.mp4`).catch(() => Buffer.from(''));
      return film.equals(filmOf(`/${id}/film`));
    },
  };
}
