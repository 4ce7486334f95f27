import { useEffect, useState } from 'react';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { getLiveStoreDatabase } from '@/data/database/front';
import { getStorageValue, setStorageValue } from '@/data/database/storage';
import { devicesApi } from '@/data/services/devicesApi';
import { DAY } from '@/ui/metrics';

/** What the service offers of a talk for download. Outside data: only the lengths of the lists are certain. */
export interface Downloads {
  readonly audio: readonly unknown[];
  readonly video: readonly unknown[];
}

interface DownloadDetails {
  readonly downloads?: unknown;
  /** Milliseconds since the epoch. */
  readonly updatedAt?: number;
}

const listOf = (value: unknown): readonly unknown[] => (Array.isArray(value) ? value : []);

export function normalizeDownloads(value: unknown): Downloads {
  const { audio, video } = (value ?? {}) as Partial<Record<keyof Downloads, unknown>>;
  return { audio: listOf(audio), video: listOf(video) };
}

function parseDetails(text: string | null): DownloadDetails | null {
  try {
    return text ? JSON.parse(text) : null;
  } catch {
    return null;
  }
}

/**
 * Shows what is stored of a talk's downloads, then what the service says when that is older than a day. Stops at its
 * next step once `isCurrent` denies. Never rejects.
 */
export async function loadDownloads(
  talkId: string,
  isCurrent: () => boolean,
  show: (downloads: Downloads) => void,
): Promise<void> {
  const key = `downloadDetails_${talkId}`;
  try {
    const database = await getLiveStoreDatabase();
    if (!isCurrent() || !database) return;
    const details = parseDetails(await getStorageValue(database, key));
    if (!isCurrent()) return;
    if (details?.downloads) show(normalizeDownloads(details.downloads));
    if (details && Date.now() <= (details.updatedAt ?? 0) + DAY) return;

    const { ok, data } = await devicesApi.getVideoById(talkId);
    if (!isCurrent() || !ok || !data) return;
    const { downloads } = data;
    await setStorageValue(database, key, JSON.stringify({ downloads, updatedAt: Date.now() }));
    if (isCurrent()) show(normalizeDownloads(downloads));
  } catch (error) {
    ErrorTracker.logError('useIsDownloadable.load', error, { id: talkId });
  }
}

/** Whether there is anything to download of a talk. */
export function useIsDownloadable(talkId: string | undefined): boolean {
  const [held, setHeld] = useState<{ readonly talkId: string; readonly downloads: Downloads }>();
  useEffect(() => {
    if (!talkId) return undefined;
    let isCurrent = true;
    void loadDownloads(
      talkId,
      () => isCurrent,
      (downloads) => setHeld({ talkId, downloads }),
    );
    return () => {
      isCurrent = false;
    };
  }, [talkId]);
  return held !== undefined && held.talkId === talkId && held.downloads.video.length > 0;
}
