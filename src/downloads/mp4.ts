import { isRecord, parseJson } from '@/account/stores/recordStorage';
import { GRAPHQL_API } from '@/data/services/endpoints';
import { files } from '@/platform/files';
import { NoRoomError } from '@/platform/files/noRoom';
import { http } from '@/platform/http';
import { transfers } from '@/platform/transfers';
import type { Transfer } from '@/platform/transfers/types';
import { ensureDirectoryExists, isSafeName, MP4_FILE } from './files';

/** One that hangs would stop the queue for good. */
export const ANSWER_LIMIT_MS = 10_000;

export const isSuccess = (status: number): boolean => status >= 200 && status < 300;

export interface ContentOrder {
  readonly url: string;
  /** The talk's folder. */
  readonly destination: string;
  readonly isAborted: () => boolean;
  /** Ends a transfer with the download that it belongs to. */
  readonly addTask: (transfer: Transfer) => void;
  /** From 0 to 1. */
  readonly onProgress: (fraction: number) => void;
}

export interface KeptContent {
  readonly totalBytes: number;
  readonly availableSubtitles: readonly string[];
}

/** A file's size, 0 if nobody tells, and what names this very content of it. */
export async function askForHead(url: string): Promise<{ readonly length: number; readonly etag?: string }> {
  const answer = await http.request({ url, method: 'HEAD', timeoutMs: ANSWER_LIMIT_MS });
  if (!answer.ok || !isSuccess(answer.status)) return { length: 0 };
  return { length: Number.parseInt(answer.headers['content-length'] ?? '', 10) || 0, etag: answer.headers.etag };
}

export async function downloadMp4Content({
  url,
  destination,
  id,
  isAborted,
  addTask,
  onProgress,
}: ContentOrder & { readonly id: string }): Promise<KeptContent> {
  const { length, etag } = await askForHead(url);
  if (isAborted()) return { totalBytes: 0, availableSubtitles: [] };
  const free = await files.freeBytes().catch(() => undefined);
  if (free !== undefined && length > free) throw new NoRoomError(`${length} bytes, and ${free} are free`);

  const file = `${destination}/${MP4_FILE}`;
  let expected = length;
  const transfer = transfers.start({
    url,
    file,
    etag,
    onProgress(written, told) {
      expected = told || length;
      // Of a file of unknown length nobody knows how much is there.
      if (expected > 0) onProgress(written / expected);
    },
  });
  addTask(transfer);
  const end = await transfer.ended;
  if (isAborted()) return { totalBytes: 0, availableSubtitles: [] };
  const { size = 0 } = await files.read(file);
  if (!end || !isSuccess(end.status) || size === 0 || size < expected) throw new Error('MP4 download failed');
  return { totalBytes: size, availableSubtitles: await downloadSubtitleVtts(id, destination, isAborted) };
}

/** The languages whose subtitles have come. A talk without them is a whole talk all the same. */
export async function downloadSubtitleVtts(
  id: string,
  destination: string,
  isAborted: () => boolean,
): Promise<readonly string[]> {
  const codes: string[] = [];
  try {
    const subtitles = await listSubtitles(id);
    if (subtitles.length > 0) await ensureDirectoryExists(`${destination}/subtitles`);
    for (const { code, webvtt } of subtitles) {
      if (isAborted()) break;
      const text = await readText(webvtt);
      if (text === undefined) continue;
      const isWritten = await files.writeText(`${destination}/subtitles/${code}.vtt`, text).then(
        () => true,
        () => false,
      );
      if (isWritten) codes.push(code);
    }
  } catch (error) {
    console.warn('[DownloadStore] No subtitles:', id, error);
  }
  return codes;
}

interface Subtitles {
  readonly code: string;
  /** The file's address. */
  readonly webvtt: string;
}

async function listSubtitles(id: string): Promise<readonly Subtitles[]> {
  const talk = Number.parseInt(id, 10);
  if (Number.isNaN(talk)) return [];
  const query = `query { videos(id: [${talk}], isPublished: [true, false], first: 1, channel: ALL) { nodes { playerData } } }`;
  const answer = parseJson(await readText(GRAPHQL_API.endpoint, { query }));
  const [node] = listAt(answer, 'data', 'videos', 'nodes');
  const sidecar = at(parseJson(at(node, 'playerData')), 'resources', 'hls', 'metadata');
  if (typeof sidecar !== 'string' || !sidecar) return [];
  return listAt(parseJson(await readText(sidecar)), 'subtitles').filter(
    (entry): entry is Subtitles => isRecord(entry) && isSafeName(entry.code) && typeof entry.webvtt === 'string',
  );
}

const at = (value: unknown, ...path: readonly string[]): unknown =>
  path.reduce((inside, name) => (isRecord(inside) ? inside[name] : undefined), value);

function listAt(value: unknown, ...path: readonly string[]): readonly unknown[] {
  const found = at(value, ...path);
  return Array.isArray(found) ? found : [];
}

/** A POST with a body, else a GET; nothing without a success. */
async function readText(url: string, json?: unknown): Promise<string | undefined> {
  const answer = await http.request({ url, timeoutMs: ANSWER_LIMIT_MS, ...(json !== undefined && { body: { json } }) });
  return answer.ok && isSuccess(answer.status) ? answer.text : undefined;
}
