/** Turns a stream into files that play without a network: one picture, all subtitles, one sound a language. */
import { files } from '@/platform/files';
import { NoRoomError } from '@/platform/files/noRoom';
import { http } from '@/platform/http';
import { transfers } from '@/platform/transfers';
import { ensureDirectoryExists, HLS_FILE, isSafeName, METADATA_FILE, THUMBNAIL_FILE } from '../files';
import { ANSWER_LIMIT_MS, type ContentOrder, isSuccess, type KeptContent } from '../mp4';
import {
  type AudioRendition,
  extractMapUri,
  getFilename,
  parseMasterPlaylist,
  parseMediaPlaylist,
  type Rendition,
  rewriteMediaPlaylist,
  selectVariant,
  writeMasterPlaylist,
} from './playlists';

const ATTEMPTS = 3;
/**
 * Grows with each try: 1.5 seconds before the second, 3 before the third.
 */
const RETRY_STEP_MS = 1_500;
/**
 * The picture and the other tracks are fetched one after another, so this limits the whole
 * download and not just one track.
 */
const AT_ONCE = 8;

/**
 * writeMasterPlaylist spells this name out itself, so the two must change together.
 */
const VIDEO_FILE = 'video_segments.m3u8';
const TRACK_FILE = 'prog_index.m3u8';
/**
 * Names that pieces of the picture may not take, since the talk's folder needs them for itself. A
 * piece that has one of them gets a number in front.
 */
const OWN_FILES = [HLS_FILE, VIDEO_FILE, THUMBNAIL_FILE, METADATA_FILE, 'subtitles', 'audio'];

/** A playlist that has come, with the addresses of all that it plays. */
interface Track {
  readonly text: string;
  /**
   * The address that the answer names, which may differ from the one asked for. Relative addresses
   * in the text count from here.
   */
  readonly baseUrl: string;
  readonly segments: readonly string[];
  readonly mapUri: string | null;
}

type DownloadSegment = (url: string, path: string) => Promise<void>;
type DownloadParallel = (pairs: readonly (readonly [url: string, path: string])[]) => Promise<void>;

export async function fetchPlaylist(url: string): Promise<{ readonly text: string; readonly finalUrl: string }> {
  const answer = await http.request({ url, timeoutMs: ANSWER_LIMIT_MS });
  if (!answer.ok) throw new Error(answer.message);
  if (!isSuccess(answer.status)) throw new Error(`Playlist fetch failed (${answer.status}): ${url}`);
  return { text: answer.text, finalUrl: answer.url };
}

async function fetchTrack(url: string, hasMap = true): Promise<Track> {
  const { text, finalUrl: baseUrl } = await fetchPlaylist(url);
  const segments = parseMediaPlaylist(text, baseUrl).segments.map(({ uri }) => uri);
  return { text, baseUrl, segments, mapUri: hasMap ? extractMapUri(text, baseUrl) : null };
}

/** A rendition that can't be had, or whose language is no name for a folder, is left out. */
async function fetchRenditions<R extends Rendition>(list: readonly R[], kind: 'subtitles' | 'audio') {
  const fetched: (R & { readonly track: Track; readonly folder: string; readonly path: string })[] = [];
  for (const rendition of list) {
    // Only the folder gets the name "und"; the rendition itself keeps its empty language.
    const language = rendition.language || 'und';
    const track = isSafeName(language) && (await fetchTrack(rendition.uri, kind === 'audio').catch(() => undefined));
    const folder = `${kind}/${language}`;
    if (track) fetched.push({ ...rendition, track, folder, path: `${folder}/${TRACK_FILE}` });
  }
  return fetched;
}

/**
 * Counts as downloadFiles fetches, each address once, or progress would not end at 1. A map and
 * the pieces a, b, a make 3.
 */
const countFiles = ({ segments, mapUri }: Track) => new Set(mapUri ? [mapUri, ...segments] : segments).size;

/** The names of one folder: an address keeps its own, and no two share one. */
function createNames(taken: readonly string[]): (url: string) => string {
  const names = new Map<string, string>();
  const used = new Set(taken);
  // The same address has to give the same name when it is fetched and when the playlist is
  // rewritten, so names are remembered. If "1.ts" is taken, the next address that ends so becomes
  // "2_1.ts", then "3_1.ts".
  return (url) => {
    const known = names.get(url);
    if (known !== undefined) return known;
    const plain = getFilename(url);
    const wanted = isSafeName(plain) ? plain : 'part';
    let name = wanted;
    for (let count = 2; used.has(name); count++) name = `${count}_${wanted}`;
    used.add(name);
    names.set(url, name);
    return name;
  };
}

export async function downloadHlsContent({
  masterUrl,
  destination,
  resolution,
  isAborted,
  addTask,
  onProgress,
}: Omit<ContentOrder, 'url'> & { readonly masterUrl: string; readonly resolution: string }): Promise<
  KeptContent & { readonly m3u8FileName: string }
> {
  const master = await fetchPlaylist(masterUrl);
  const { variants, subtitles, audioTracks } = parseMasterPlaylist(master.text, master.finalUrl);
  const variant = selectVariant(variants, resolution);
  if (!variant) throw new Error('No video variant found in master playlist');
  // Unlike a rendition, the picture can't be left out: a failure here ends the download.
  const video = await fetchTrack(variant.uri);
  const texts = await fetchRenditions(subtitles, 'subtitles');
  // Chosen only after fetching, so that a main sound whose playlist can't be had gives way to
  // another of its language. One a language must remain, since the language names the folder.
  const sounds = chooseAudio(await fetchRenditions(audioTracks, 'audio'));

  // All playlists have to be there before the first piece, or the total would grow and progress
  // fall back.
  const total = [video, ...[...texts, ...sounds].map(({ track }) => track)].reduce(
    (sum, track) => sum + countFiles(track),
    0,
  );
  let done = 0;
  let totalBytes = 0;

  const failIfCancelled = () => {
    if (isAborted()) throw new Error('Cancelled');
  };

  // Fetches one file in up to three tries. It counts size and progress only on success, so a
  // failed try adds nothing. Cancelling is checked after each wait, and then no further try is
  // made.
  const downloadSegment: DownloadSegment = async (url, path) => {
    let failure: unknown;
    for (let attempt = 0; attempt < ATTEMPTS; attempt++) {
      if (attempt > 0) await new Promise((resolve) => setTimeout(resolve, attempt * RETRY_STEP_MS));
      failIfCancelled();
      try {
        const transfer = transfers.start({ url, file: path });
        // Handed over before the wait, so that the caller has the transfer while it still runs.
        addTask(transfer);
        const end = await transfer.ended;
        failIfCancelled();
        const { size = 0 } = await files.read(path);
        // A transfer can end in good order with an error's status, and what lies in the file is
        // then no piece.
        if (end && !isSuccess(end.status)) throw new SegmentError(end.status, getFilename(url));
        if (!end && size === 0) throw new Error(`Download cancelled: ${getFilename(url)}`);
        totalBytes += size;
        done += 1;
        onProgress(done / total);
        return;
      } catch (error) {
        // Comes first, so that a transfer that failed because of the cancelling is reported as
        // cancelled and not tried again.
        failIfCancelled();
        // Another try would not make room, nor bring a piece that the service refuses.
        if (error instanceof NoRoomError || (error instanceof SegmentError && error.isFinal)) throw error;
        failure = error;
      }
    }
    throw failure;
  };

  const downloadParallel: DownloadParallel = async (pairs) => {
    // Shared by all workers. Nothing is awaited between reading and raising it, so no pair is
    // taken twice.
    let next = 0;
    let hasFailed = false;
    const work = async () => {
      // Ends at the end of the list or once any worker has failed. Pieces already under way in
      // other workers are not stopped here.
      for (let pair = pairs[next++]; pair && !hasFailed; pair = pairs[next++]) {
        await downloadSegment(...pair).catch((error) => {
          hasFailed = true;
          throw error;
        });
      }
    };
    // Three pairs start three workers, twenty start eight, and an empty list is done at once.
    await Promise.all(Array.from({ length: Math.min(AT_ONCE, pairs.length) }, work));
  };

  const nameOf = await downloadFiles(destination, video, OWN_FILES, downloadSegment, downloadParallel);
  for (const { track, folder } of [...texts, ...sounds]) {
    await downloadMediaTrack(
      `${destination}/${folder}`,
      track.text,
      track.baseUrl,
      track.segments,
      track.mapUri,
      downloadSegment,
      downloadParallel,
    );
  }
  // Written once all pieces are there, with the same nameOf that placed them, since it alone knows
  // which names got a number. The master playlist follows last, when all that it points to exists.
  await files.writeText(`${destination}/${VIDEO_FILE}`, rewriteMediaPlaylist(video.text, video.baseUrl, nameOf));
  await files.writeText(`${destination}/${HLS_FILE}`, writeMasterPlaylist(variant, texts, sounds));
  return { m3u8FileName: HLS_FILE, availableSubtitles: texts.map(({ language }) => language), totalBytes };
}

/** An answer that no further try would change ends the whole download. */
class SegmentError extends Error {
  readonly isFinal: boolean;

  constructor(status: number, name: string) {
    super(`Segment HTTP ${status}: ${name}`);
    // A 404 ends the download, while a 503 is tried again.
    this.isFinal = status >= 400 && status < 500;
  }
}

/** One a language: the one that players start with, or the first. */
export function chooseAudio<R extends AudioRendition>(renditions: readonly R[]): readonly R[] {
  const isMain = ({ isDefault, isAutoselect }: AudioRendition) => isDefault && isAutoselect;
  const chosen = new Map<string, R>();
  for (const rendition of renditions) {
    const { language } = rendition;
    // Looks through the whole list, so a main sound wins even when it stands behind others of its
    // language. Where there is none, the first stays.
    const hasBetter = !isMain(rendition) && renditions.some((other) => other.language === language && isMain(other));
    if (!hasBetter && !chosen.has(language)) chosen.set(language, rendition);
  }
  return [...chosen.values()];
}

/** Each address once, however often it plays. Answers with the names that the files have got. */
async function downloadFiles(
  folder: string,
  { segments, mapUri }: Pick<Track, 'segments' | 'mapUri'>,
  taken: readonly string[],
  downloadSegment: DownloadSegment,
  downloadParallel: DownloadParallel,
): Promise<(url: string) => string> {
  const nameOf = createNames(taken);
  const place = (url: string) => `${folder}/${nameOf(url)}`;
  // The map comes first and alone: if it can't be had, no other piece is started.
  if (mapUri) await downloadSegment(mapUri, place(mapUri));
  const rest = [...new Set(segments)].filter((url) => url !== mapUri);
  // All names are given here, in the order of the playlist, before any transfer starts. Which one
  // ends first has no effect on them.
  await downloadParallel(rest.map((url) => [url, place(url)]));
  return nameOf;
}

export async function downloadMediaTrack(
  folder: string,
  text: string,
  baseUrl: string,
  segments: readonly string[],
  mapUri: string | null,
  downloadSegment: DownloadSegment,
  downloadParallel: DownloadParallel,
): Promise<void> {
  // The pieces are written straight into this folder, so it has to be there before them.
  await ensureDirectoryExists(folder);
  const nameOf = await downloadFiles(folder, { segments, mapUri }, [TRACK_FILE], downloadSegment, downloadParallel);
  await files.writeText(`${folder}/${TRACK_FILE}`, rewriteMediaPlaylist(text, baseUrl, nameOf));
}
