/**
 * Where kept talks lie: one folder a talk, named after it, with a small file of facts that is written last. A folder with
 * that file is a whole talk, whatever else was lost.
 */
import type { DownloadItem } from '@/account/stores/downloads';
import { isRecord, parseJson } from '@/account/stores/recordStorage';
import { files } from '@/platform/files';

const root = files.documentsUrl ?? files.cacheUrl ?? '';
export const SERVER_ROOT_PATH = root === '' ? '' : root.replace(/\/?$/, '/');
/** The downloads folder, which the local file server serves. */
export const STATIC_SERVER_PATH = `${SERVER_ROOT_PATH}www/downloads`;

export const METADATA_FILE = 'downloadMetadata.json';
const EARLIER_NAMES = ['videoDownloadMetaData.json', 'metaData.json'];
export const THUMBNAIL_FILE = 'thumbnail.jpg';
export const MP4_FILE = 'video.mp4';
export const HLS_FILE = 'video.m3u8';

/** Names come from services and from stored files. One that leads to another folder, however it is written, is refused. */
export function isSafeName(name: unknown): name is string {
  if (typeof name !== 'string') return false;
  try {
    const plain = decodeURIComponent(name);
    return plain !== '' && plain !== '.' && plain !== '..' && !/[/\\\0]/.test(plain);
  } catch {
    return false;
  }
}

export function talkFolder(id: string | number): string {
  const name = String(id);
  if (!isSafeName(name)) throw new Error(`Not a talk's id: "${name}"`);
  return `${STATIC_SERVER_PATH}/${name}`;
}

export async function ensureDirectoryExists(uri: string): Promise<void> {
  if (!/^[a-z]+:\/\//i.test(uri) || /undefined|null/.test(uri)) throw new Error(`Invalid directory URI: ${uri}`);
  try {
    await files.makeFolder(uri);
  } catch (error) {
    // Some devices take a folder that is there for a failure.
    const found = await files.read(uri).catch(() => undefined);
    if (!found?.isFolder) throw error;
  }
}

/** The talks that lie in the downloads folder as a whole. */
export async function retrieveExistingDownloads(): Promise<readonly DownloadItem[]> {
  try {
    const names = await files.list(STATIC_SERVER_PATH);
    const items = await Promise.all(names.map((name) => readTalk(name).catch(() => undefined)));
    return items.filter((item) => item !== undefined);
  } catch (error) {
    console.error('[DownloadStore] Error retrieving existing:', error);
    return [];
  }
}

async function readTalk(name: string): Promise<DownloadItem | undefined> {
  const folder = talkFolder(name);
  const names = await files.list(folder);
  const earlier = EARLIER_NAMES.find((each) => names.includes(each));
  if (earlier) await files.move(`${folder}/${earlier}`, `${folder}/${METADATA_FILE}`);
  else if (!names.includes(METADATA_FILE)) return undefined;
  const facts = parseJson(await files.readText(`${folder}/${METADATA_FILE}`));
  if (!isRecord(facts) || idOf(facts) !== name) return undefined;

  const video = videoOf(name, facts);
  if (!video) {
    await files.remove(folder);
    return undefined;
  }
  return {
    id: name,
    ...video,
    absolutePath: folder,
    ...(names.includes(THUMBNAIL_FILE) && { imageUrlLocal: `${folder}/${THUMBNAIL_FILE}` }),
    ...(typeof facts.downloadSize === 'string' && { downloadSize: facts.downloadSize }),
    downloadProgress: 1,
    state: 'DONE',
    createdAt: Date.now(),
    availableSubtitles: Array.isArray(facts.availableSubtitles) ? facts.availableSubtitles.filter(isSafeName) : [],
  };
}

type Facts = Readonly<Record<string, unknown>>;

function idOf({ id, details, videoDetails }: Facts): string | undefined {
  const inside = (value: unknown) => (isRecord(value) ? value.videoId : undefined);
  const found = id ?? inside(details) ?? inside(videoDetails);
  return found === undefined || found === null ? undefined : String(found);
}

/** Nothing for a talk of a kind that no release since can play. */
function videoOf(id: string, { version, m3u8FileName }: Facts): Partial<DownloadItem> | undefined {
  if (version === 2) return { downloadType: 'MP4', videoLocalUri: `${talkFolder(id)}/${MP4_FILE}` };
  if (version !== 1) return undefined;
  return { downloadType: 'HLS', videoLocalUri: `${id}/${isSafeName(m3u8FileName) ? m3u8FileName : HLS_FILE}` };
}

/** Makes a folder a whole talk. */
export async function writeMetadata({
  id,
  absolutePath = talkFolder(id),
  downloadType,
  availableSubtitles = [],
  downloadSize,
}: DownloadItem): Promise<void> {
  const facts =
    downloadType === 'HLS'
      ? { version: 1, id, m3u8FileName: HLS_FILE, availableSubtitles, downloadSize }
      : { version: 2, id, availableSubtitles, downloadSize };
  await files.writeText(`${absolutePath}/${METADATA_FILE}`, JSON.stringify(facts)).catch((error) => {
    // The stored record is enough to play it.
    console.error('[DownloadStore] Failed to write metadata:', error);
  });
}

const UNITS = ['B', 'KB', 'MB', 'GB'];

/** For example "11.8 MB". */
export function formatBytes(bytes: number): string {
  if (bytes === 0) return '0 B';
  const unit = Math.min(UNITS.length - 1, Math.floor(Math.log(bytes) / Math.log(1024)));
  return `${Math.round((bytes / 1024 ** unit) * 10) / 10} ${UNITS[unit]}`;
}
