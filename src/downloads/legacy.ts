/** Talks that the earlier release has kept on the device. They are taken over once, and are downloads like all others then. */
import {
  DOWNLOADS_STORAGE_KEY,
  type DownloadItem,
  storedDownloads,
  useDownloadStore,
} from '@/account/stores/downloads';
import { readLegacyPersistedSlice } from '@/account/stores/legacy';
import { isRecord } from '@/account/stores/recordStorage';
import { IDownloadType } from '@/core/enums';
import { files } from '@/platform/files';
import { SERVER_ROOT_PATH, STATIC_SERVER_PATH } from './files';

export const LEGACY_DOWNLOADS_SLICE = 'download';

type Entry = Readonly<Record<string, unknown>>;

/**
 * Typed as unknown so that a stored value of whatever type can be looked up in it.
 */
const KINDS: readonly unknown[] = Object.values(IDownloadType);
const FILE = /^file:\/\//i;
/** Where a device keeps an app's files; the part behind it changes with an update. */
const CONTAINER = /^(\/private)?(\/(?:.*?\/)?Containers\/Data\/Application\/[^/]+\/)/;

/**
 * An empty string counts as no text, so callers need to check for undefined alone.
 */
const textOf = (value: unknown): string | undefined => (typeof value === 'string' && value ? value : undefined);

export async function carryOverLegacyDownloads(): Promise<void> {
  await readLegacyPersistedSlice(LEGACY_DOWNLOADS_SLICE, {
    storeKey: DOWNLOADS_STORAGE_KEY,
    seedOverExistingStore: true,
    // A slice without usable entries becomes an empty object, with which `takeOver` ends without
    // touching the store.
    rehydrate: ({ downloadProgressObj }) => (isRecord(downloadProgressObj) ? downloadProgressObj : {}),
    save: takeOver,
  });
}

/** Ends when the records are on the device: only then the old ones go. */
async function takeOver(entries: Entry): Promise<void> {
  // The key travels along with its entry because it is the id of last resort. Entries that are no
  // records, such as null, are dropped here.
  const moved = Object.entries(entries).flatMap(([key, entry]) =>
    isRecord(entry) ? [[key, moveEntry(entry)] as const] : [],
  );
  // Whoever has used this release has its own records of what lies in the downloads folder.
  const isKept = storedDownloads()?.isThere
    ? await Promise.all(moved.map(([, entry]) => isKeptOverExistingStore(entry)))
    : undefined;
  // The answers in `isKept` belong to `moved` by position, so the filter has to run on that very
  // array. Where two entries come to the same id, the later one wins.
  const items = new Map(
    moved
      .filter(([, { videoLocalUri }], index) => textOf(videoLocalUri) && (isKept?.[index] ?? true))
      .map(([key, entry]) => [idOf(key, entry), toItem(idOf(key, entry), entry)]),
  );
  if (items.size === 0) return;
  // Read only after the file checks: nothing waits between here and `setState`, so no change made
  // in the meantime is overwritten.
  const { downloads, downloadedList } = useDownloadStore.getState();
  // A record that the store has already is left as it is, even if it is unfinished.
  const added = [...items].filter(([id]) => !(id in downloads));
  useDownloadStore.setState({
    downloads: { ...downloads, ...Object.fromEntries(added) },
    downloadedList: [...new Set([...downloadedList, ...added.map(([id]) => id)])],
  });
  await useDownloadStore.persist.saved();
}

/**
 * An entry's own id goes before its key: key 12 with id 13 becomes '13'. Only null and undefined
 * fall through, so an id of 0 counts.
 */
const idOf = (key: string, { id, videoId }: Entry): string => String(id ?? videoId ?? key);

/**
 * Old values are checked field by field, as nothing vouches for their types. Optional fields that
 * don't fit are left out altogether, and a missing creation time becomes the present one.
 */
function toItem(id: string, entry: Entry): DownloadItem {
  const { createdAt, expensive, downloadType, availableSubtitles } = entry;
  const imageUrlLocal = textOf(entry.imageUrlLocal);
  const absolutePath = textOf(entry.absolutePath);
  const downloadSize = textOf(entry.downloadSize);
  // Entries without a code vanish: `{ value: 'en' }`, 'fr', `{ id: 'es' }` and '' give en, fr and
  // es.
  const subtitles = Array.isArray(availableSubtitles) ? availableSubtitles.flatMap((each) => codeOf(each) ?? []) : [];
  return {
    id,
    state: 'DONE',
    downloadProgress: 1,
    isLegacy: true,
    createdAt: typeof createdAt === 'number' ? createdAt : Date.now(),
    videoLocalUri: textOf(entry.videoLocalUri),
    ...(imageUrlLocal && { imageUrlLocal }),
    ...(absolutePath && { absolutePath }),
    ...(downloadSize && { downloadSize }),
    ...(typeof expensive === 'boolean' && { expensive }),
    ...(KINDS.includes(downloadType) && { downloadType: downloadType as IDownloadType }),
    ...(subtitles.length > 0 && { availableSubtitles: subtitles }),
  };
}

/**
 * A subtitle is stored either as a record, whose `value` goes before its `id`, or as the bare
 * code.
 */
const codeOf = (subtitle: unknown): string | undefined =>
  isRecord(subtitle) ? (textOf(subtitle.value) ?? textOf(subtitle.id)) : textOf(subtitle);

/** Whether it tells of a talk that the folders don't tell of: one that lies elsewhere, and is still there. */
export async function isKeptOverExistingStore(entry: unknown): Promise<boolean> {
  if (!isRecord(entry) || entry.downloadType === 'HLS' || entry.downloadType === 'MP4') return false;
  // The folder decides where there is one; the film's own address is asked only when
  // `absolutePath` is no absolute path.
  const folder = pathOf(entry.absolutePath);
  const path = folder ?? pathOf(entry.videoLocalUri);
  // Both sides are compared without their scheme. What lies in the downloads folder is for this
  // release's own records to tell.
  if (!path || path.startsWith(STATIC_SERVER_PATH.replace(FILE, ''))) return false;
  // A folder is a plain path and is encoded piece by piece, so that its slashes stay: `/a/one
  // film` becomes `/a/one%20film`. The film's address is taken as it stands.
  const address = folder ? folder.split('/').map(encodeURIComponent).join('/') : path;
  // A failed look counts as absent, so one unreadable entry doesn't make the whole takeover fail.
  return files.read(`file://${address}`).then(
    ({ exists }) => exists,
    () => false,
  );
}

function pathOf(address: unknown): string | undefined {
  const path = textOf(address)?.replace(FILE, '');
  return path?.startsWith('/') ? path : undefined;
}

function moveEntry(entry: Entry): Entry {
  // The present container is read off the app's own root, without `/private`, since each address
  // keeps its own form of that prefix. A device without such containers gives no root, and the
  // entry stays as it is.
  const root = CONTAINER.exec(pathOf(SERVER_ROOT_PATH) ?? '')?.[2];
  if (!root) return entry;
  const { videoLocalUri, imageUrlLocal, absolutePath } = entry;
  return {
    ...entry,
    videoLocalUri: moveToContainer(videoLocalUri, root),
    imageUrlLocal: moveToContainer(imageUrlLocal, root),
    absolutePath: moveToContainer(absolutePath, root),
  };
}

export function moveToContainer(address: unknown, root: string): unknown {
  if (typeof address !== 'string') return address;
  // `CONTAINER` matches only at the very beginning, so the scheme is set aside first and put back
  // in front afterwards.
  const [scheme = ''] = FILE.exec(address) ?? [];
  // With the root `/var/mobile/Containers/Data/Application/NEW/`, a path
  // `/private/var/mobile/Containers/Data/Application/OLD/Documents/1.mp4` keeps `/private` and
  // `Documents/1.mp4` and changes what is between.
  return scheme + address.slice(scheme.length).replace(CONTAINER, (_, shared = '') => shared + root);
}
