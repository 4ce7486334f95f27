import { create } from 'zustand';
import { DOWNLOADS_STATES } from '@/core/constants';
import type { IDownloadType } from '@/core/enums';
import { persist } from './persist';
import { isRecord, type RecordStorage, recordStorage } from './recordStorage';
import type { VideoResolution } from './settings';

export interface StillToCome {
  /** Its address. */
  readonly picture?: string;
  /** Languages; all of them as long as nobody has told which there are. */
  readonly subtitles?: readonly string[] | 'all';
}

/** One talk kept for watching without a network. */
export interface DownloadItem {
  readonly id: string;
  readonly state?: DOWNLOADS_STATES;
  /**
   * 0.001 when queued or failed, rising to exactly 1; only with the state DONE it is there as a whole. A talk that waits
   * for the network keeps what it has reached.
   */
  readonly downloadProgress?: number;
  readonly createdAt?: number;
  /** Tells talks apart that were queued in the same millisecond. */
  readonly queueOrder?: number;
  /** May be downloaded over a metered connection. */
  readonly expensive?: boolean;
  readonly sourceContext?: string;
  /** Rests until then. */
  readonly retryAt?: number;
  readonly thumbnailBytes?: number;
  readonly videoBytes?: number;
  readonly totalBytes?: number;
  readonly thumbnailComplete?: boolean;
  readonly videoComplete?: boolean;
  /** MP4: an absolute file address; HLS: a path below the local server's root. */
  readonly videoLocalUri?: string;
  readonly imageUrlLocal?: string;
  readonly absolutePath?: string;
  /** For example "12.3 MB". */
  readonly downloadSize?: string;
  readonly downloadType?: (typeof IDownloadType)[keyof typeof IDownloadType];
  readonly availableSubtitles?: readonly string[];
  /** What follows beside the film or after it, with any connection. Absent while nobody has looked. */
  readonly stillToCome?: StillToCome;
  /** Its user has been told that the device has no room for it. */
  readonly isTooLarge?: boolean;
  /** Taken over from the earlier release. */
  readonly isLegacy?: boolean;
}

export type Downloads = Readonly<Record<string, DownloadItem>>;

/** What a run of the queue goes by. */
export interface QueueParams {
  readonly networkConnected: boolean;
  readonly networkExpensive: boolean;
  /** The setting that lets downloads use a metered connection. */
  readonly allowExpensive: boolean;
  readonly videoResolution: VideoResolution;
  /** null for a talk that the catalogue lacks. */
  getVideoRecord(id: string): Promise<{ readonly imageUrl: string | null } | null>;
}

/** Fulfils with false when it failed or was cancelled; never rejects. */
export type StartDownload = (
  id: string | number,
  destination: string,
  thumbnailUrl: string | null,
  url: string,
  expensive?: boolean,
  resolution?: VideoResolution,
  downloadType?: 'MP4' | 'HLS',
) => Promise<boolean>;

/** The work on files and connections. It stands in a room above, which puts it in place when the app loads. */
export interface DownloadWork {
  /** Readies the store, once; never rejects. */
  initialize(): Promise<void>;
  /** Starts the next talk; ends with it, and then goes on by itself. */
  processQueue(params: QueueParams): Promise<void>;
  readonly startDownload: StartDownload;
  /** Stops a download or removes a finished one, with its files. */
  cancelDownload(id: string | number): Promise<void>;
}

export interface DownloadState extends DownloadWork {
  readonly downloads: Downloads;
  /** Newest first. */
  readonly downloadedList: readonly string[];
  readonly currentDownloadId: string | null;
  readonly isDownloading: boolean;
  readonly isInitialized: boolean;
  /** The local file server's address followed by "/", while it runs. */
  readonly internalServerUrl: string | null;
  /** The queue itself is started by whoever sees the new record. */
  addToQueue(id: string | number, expensive?: boolean, sourceContext?: string): void;
  /** Forgets a talk; its files stay. */
  removeFromQueue(id: string | number): void;
  setDownloadedVideos(items: readonly DownloadItem[]): void;
  getNextInQueue(): DownloadItem | null;
  setInternalServerUrl(url: string | null): void;
}

export const REST_MS = 600_000; // a failed download rests ten minutes, so a dead server costs no battery

/** A rest that lasts longer than any was noted while the phone's clock was ahead: it is over. */
const isResting = ({ retryAt = 0 }: DownloadItem, now: number) => retryAt >= now && retryAt <= now + REST_MS;

/** What may be downloaded now, in its order. */
export function listEligible(downloads: Downloads, now = Date.now()): readonly DownloadItem[] {
  return Object.values(downloads)
    .filter(
      (item) =>
        (item.downloadProgress ?? 0) < 1 &&
        item.state !== 'DOWNLOADING' &&
        item.state !== 'DONE' &&
        !isResting(item, now),
    )
    .sort((a, b) => (a.createdAt ?? 0) - (b.createdAt ?? 0) || (a.queueOrder ?? 0) - (b.queueOrder ?? 0));
}

/** The store in memory alone, and the way to give it its work. */
export function createDownloadStore() {
  let nextOrder = 0;
  let work: DownloadWork | undefined;
  const demandWork = () => {
    if (!work) throw new Error('Nobody does the work of this download store: setWork was not called');
    return work;
  };
  const store = create<DownloadState>()((set, get) => ({
    downloads: {},
    downloadedList: [],
    currentDownloadId: null,
    isDownloading: false,
    isInitialized: false,
    internalServerUrl: null,

    addToQueue(id, expensive = false, sourceContext) {
      const key = String(id);
      const { downloads, downloadedList } = get();
      const known = downloads[key];
      if (known) {
        if (sourceContext) set({ downloads: { ...downloads, [key]: { ...known, sourceContext } } });
        return;
      }
      const item: DownloadItem = {
        id: key,
        downloadProgress: 0.001,
        state: DOWNLOADS_STATES.PENDING,
        createdAt: Date.now(),
        queueOrder: nextOrder++,
        expensive,
        sourceContext,
      };
      set({
        downloads: { ...downloads, [key]: item },
        downloadedList: downloadedList.includes(key) ? downloadedList : [key, ...downloadedList],
      });
    },
    removeFromQueue(id) {
      const key = String(id);
      const { currentDownloadId, downloadedList } = get();
      const { [key]: _, ...downloads } = get().downloads;
      set({
        downloads,
        downloadedList: downloadedList.filter((other) => other !== key),
        ...(currentDownloadId === key && { currentDownloadId: null, isDownloading: false }),
      });
    },
    setDownloadedVideos(items) {
      const downloads: Record<string, DownloadItem> = { ...get().downloads };
      const list = new Set(get().downloadedList);
      for (const item of items) {
        const id = String(item.id);
        downloads[id] = { ...downloads[id], ...item, id };
        list.add(id);
      }
      set({ downloads, downloadedList: [...list] });
    },
    getNextInQueue: () => listEligible(get().downloads)[0] ?? null,
    setInternalServerUrl: (internalServerUrl) => set({ internalServerUrl }),

    initialize: () => demandWork().initialize(),
    processQueue: (params) => demandWork().processQueue(params),
    startDownload: (...order) => demandWork().startDownload(...order),
    cancelDownload: (id) => demandWork().cancelDownload(id),
  }));

  return {
    store,
    setWork(filled: DownloadWork): void {
      work = filled;
    },
  };
}

const present = createDownloadStore();
export const setDownloadWork = present.setWork;

export const DOWNLOADS_STORAGE_KEY = 'download-storage';

/** What the device held when the app started; undefined until it has told. */
let found: { readonly isThere: boolean; readonly isWhole: boolean } | undefined;
export const storedDownloads = () => found;

/** What is going on right now is not kept: a restored `isDownloading` would stop the queue for good. */
const kept = ({ downloads, downloadedList }: Readonly<Record<string, unknown>>) => ({ downloads, downloadedList });

const records = recordStorage(DOWNLOADS_STORAGE_KEY);
const storage: RecordStorage = {
  ...records,
  async read() {
    const record = await records.read();
    const state = record && kept(record.state);
    found = { isThere: record !== null, isWhole: !state || isRecord(state.downloads) };
    return state && { state: { ...state, downloads: onlyRecords(state.downloads) }, version: 0 };
  },
  write: ({ state, version }) => records.write({ state: kept(state), version }),
};

function onlyRecords(downloads: unknown): unknown {
  if (!isRecord(downloads)) return downloads;
  const items = Object.entries(downloads).filter(([, item]) => isRecord(item));
  return Object.fromEntries(items.map(([id, item]) => [id, { ...(item as object), id }]));
}

/** A talk queued before the stored ones had arrived joins them; one that was known already stays as it was. */
function joinStored(stored: Partial<DownloadState>, early: Partial<DownloadState>): Partial<DownloadState> {
  const downloads: Record<string, DownloadItem> = { ...stored.downloads };
  for (const [id, item] of Object.entries(early.downloads ?? {})) {
    downloads[id] = item.state === DOWNLOADS_STATES.DONE ? { ...downloads[id], ...item } : (downloads[id] ?? item);
  }
  const downloadedList = [...new Set([...(early.downloadedList ?? []), ...(stored.downloadedList ?? [])])];
  return { ...early, downloads, downloadedList };
}

export const useDownloadStore = persist(present.store, { storage, merge: joinStored });

/** A finished download; a progress of 1 alone does not make one. */
export const selectIsDownloaded =
  (id: string | number) =>
  (state: DownloadState): boolean => {
    const item = state.downloads[String(id)];
    return item?.downloadProgress === 1 && item.state === DOWNLOADS_STATES.DONE;
  };
