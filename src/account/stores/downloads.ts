// not built yet: downloads. The store is there for those who read it, and stays empty.
import { create } from 'zustand';
import type { DOWNLOADS_STATES } from '@/core/constants';
import type { IDownloadType } from '@/core/enums';

/** Whether talks can be downloaded at all: until then nothing on any screen offers it. */
export const OFFERS_DOWNLOADS: boolean = false;

/** One talk kept for watching without a network. */
export interface DownloadItem {
  readonly id: string;
  readonly state?: (typeof DOWNLOADS_STATES)[keyof typeof DOWNLOADS_STATES];
  /** 0.001 when queued or failed, rising to exactly 1 when done. */
  readonly downloadProgress?: number;
  readonly createdAt?: number;
  readonly queueOrder?: number;
  /** May be downloaded over a metered connection. */
  readonly expensive?: boolean;
  readonly sourceContext?: string;
  readonly retryAt?: number;
  /** MP4: an absolute file address; HLS: a path below the local server's root. */
  readonly videoLocalUri?: string;
  readonly imageUrlLocal?: string;
  readonly absolutePath?: string;
  /** For example "12.3 MB". */
  readonly downloadSize?: string;
  readonly downloadType?: (typeof IDownloadType)[keyof typeof IDownloadType];
  readonly availableSubtitles?: readonly string[];
  readonly isLegacy?: boolean;
}

export interface DownloadState {
  readonly downloads: Readonly<Record<string, DownloadItem>>;
  readonly downloadedList: readonly string[];
  readonly currentDownloadId: string | null;
  readonly isDownloading: boolean;
  readonly isInitialized: boolean;
  /** The local file server's address followed by "/", while it runs. */
  readonly internalServerUrl: string | null;
  addToQueue(id: string | number, expensive?: boolean, sourceContext?: string): void;
  cancelDownload(id: string | number): Promise<void>;
}

export const useDownloadStore = Object.assign(
  create<DownloadState>(() => ({
    downloads: {},
    downloadedList: [],
    currentDownloadId: null,
    isDownloading: false,
    isInitialized: true,
    internalServerUrl: null,
    addToQueue: () => {},
    cancelDownload: () => Promise.resolve(),
  })),
  // Nothing is restored, so it counts as restored from the start.
  { persist: { hasHydrated: () => true, onFinishHydration: (_listener: () => void) => () => {} } },
);

/** A finished download; a progress of 1 alone does not make one. */
export const selectIsDownloaded =
  (id: string | number) =>
  (state: DownloadState): boolean => {
    const item = state.downloads[String(id)];
    return item?.downloadProgress === 1 && item.state === 'DONE';
  };
