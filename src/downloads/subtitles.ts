import { isRecord, parseJson } from '@/account/stores/recordStorage';
import { GRAPHQL_API } from '@/data/services/endpoints';
import { files } from '@/platform/files';
import { http } from '@/platform/http';
import { isBusy } from '@/platform/transfers/tries';
import { ensureDirectoryExists, isSafeName } from './files';
import { ANSWER_LIMIT_MS, isSuccess } from './mp4';

const AT_ONCE = 6;
const MOST_SILENT = AT_ONCE; // a service that has said nothing so often is left alone until the next chance

export interface KeptSubtitles {
  /** In the order of the service's list. */
  readonly available: readonly string[];
  /** Could not be had this time. */
  readonly missing: readonly string[] | 'all';
}

export interface SubtitleOrder {
  /** Languages that are on the device already. */
  readonly present: readonly string[];
  /** Fetched before all others. */
  readonly preferred: readonly string[];
  readonly signal: AbortSignal;
  /** After the preferred languages, and at the end. */
  readonly onNews: (subtitles: KeptSubtitles) => Promise<void>;
}

interface Subtitles {
  readonly code: string;
  /** The file's address. */
  readonly webvtt: string;
}

/** Brings the subtitles of a talk, a few at once. */
export async function downloadSubtitleVtts(id: string, destination: string, order: SubtitleOrder): Promise<void> {
  const { present, preferred, signal, onNews } = order;
  const list = await listSubtitles(id, signal);
  if (signal.aborted) return;
  if (!list) return onNews({ available: present, missing: 'all' });

  const available = new Set(present);
  const wanted = list.filter(({ code }) => !available.has(code));
  // From the first news on: the app may be closed before the second round.
  const missing = new Set(wanted.map(({ code }) => code));
  let failures = 0;
  let hasAnswered = false;
  const fetchRound = async (round: readonly Subtitles[]) => {
    await inParallel(round, async ({ code, webvtt }) => {
      const isSilent = !hasAnswered && failures >= MOST_SILENT;
      const text = isSilent ? undefined : await readText(webvtt, signal);
      hasAnswered ||= text !== undefined;
      if (signal.aborted) return;
      const isWritten = typeof text === 'string' && (await writeSubtitles(destination, code, text));
      if (isWritten) available.add(code);
      if (isWritten || text === null) missing.delete(code);
      else failures += 1;
    });
    if (signal.aborted) return;
    const codes = list.map(({ code }) => code);
    await onNews({
      available: codes.filter((code) => available.has(code)),
      missing: codes.filter((code) => missing.has(code)),
    });
  };
  const first = wanted.filter(({ code }) => preferred.includes(code.toLowerCase()));
  if (first.length > 0) await fetchRound(first);
  if (!signal.aborted) await fetchRound(wanted.filter((each) => !first.includes(each)));
}

async function inParallel<T>(items: readonly T[], work: (item: T) => Promise<void>): Promise<void> {
  const left = [...items];
  const takeNext = async () => {
    for (let item = left.shift(); item !== undefined; item = left.shift()) await work(item);
  };
  await Promise.all(Array.from({ length: AT_ONCE }, takeNext));
}

async function writeSubtitles(destination: string, code: string, text: string): Promise<boolean> {
  try {
    await ensureDirectoryExists(`${destination}/subtitles`);
    await files.writeText(`${destination}/subtitles/${code}.vtt`, text);
    return true;
  } catch (error) {
    console.warn('[DownloadStore] Subtitles could not be written:', code, error);
    return false;
  }
}

/** Undefined when the services don't tell now. */
async function listSubtitles(id: string, signal: AbortSignal): Promise<readonly Subtitles[] | undefined> {
  const talk = Number.parseInt(id, 10);
  if (Number.isNaN(talk)) return [];
  const query = `query { videos(id: [${talk}], isPublished: [true, false], first: 1, channel: ALL) { nodes { playerData } } }`;
  const answer = parseJson(await readText(GRAPHQL_API.endpoint, signal, { query }));
  // Errors, a refusal or a page in place of the data say nothing of the talk.
  const nodes = at(answer, 'data', 'videos', 'nodes');
  if (!Array.isArray(nodes)) return undefined;
  const address = at(parseJson(at(nodes[0], 'playerData')), 'resources', 'hls', 'metadata');
  if (typeof address !== 'string' || !address) return at(answer, 'errors') ? undefined : [];
  const text = await readText(address, signal);
  if (text === null) return [];
  const sidecar = parseJson(text);
  if (sidecar === undefined) return undefined;
  const subtitles = at(sidecar, 'subtitles');
  return (Array.isArray(subtitles) ? subtitles : []).filter(
    (entry): entry is Subtitles => isRecord(entry) && isSafeName(entry.code) && typeof entry.webvtt === 'string',
  );
}

const at = (value: unknown, ...path: readonly string[]): unknown =>
  path.reduce((inside, name) => (isRecord(inside) ? inside[name] : undefined), value);

/** A POST with a body, else a GET. Null when the service has no such text, undefined when it can't say so now. */
async function readText(url: string, signal: AbortSignal, json?: unknown): Promise<string | null | undefined> {
  const body = json === undefined ? undefined : { json };
  const answer = await http.request({ url, timeoutMs: ANSWER_LIMIT_MS, signal, ...(body && { body }) });
  if (!answer.ok || isBusy(answer.status)) return undefined;
  if (!isSuccess(answer.status)) return null;
  // A portal's page, say.
  return /^\s*</.test(answer.text) ? undefined : answer.text;
}
