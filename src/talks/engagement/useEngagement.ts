import { useRef } from 'react';
import { type EngagedTalk, engage } from '@/account/engagement/engage';
import type { EngagementExtras } from '@/account/engagement/pendingEngagement';
import { useUserSettingsStore } from '@/account/stores/settings';
import { useUserStore } from '@/account/stores/user';
import { useNetwork } from '@/downloads/conditions';
import { useDownloadProgressInformation } from '@/talks/queries';
import { useRouteOrNull } from '@/ui/theme';
import { useIsDownloadable } from './useIsDownloadable';

/** What holds of one talk for this user, and what they can do with it. */
export interface EngagementState {
  readonly isFavorite: boolean;
  readonly isSaved: boolean;
  /** Undefined while it isn't known. Also true of what is on the device: it is to be deleted there. */
  readonly isDownloadable: boolean | undefined;
  /** Fully on the device, as far as the progress tells. */
  readonly isDownloaded: boolean;
  /** From 0 to 1; a queued talk stands a little above 0. */
  readonly downloadProgress: number;
  readonly isConnectionExpensive: boolean;
  readonly allowsCellularDownloads: boolean;
  onPressLike(): Promise<void>;
  onPressShare(): Promise<void>;
  onPressSave(): Promise<void>;
  onPressDownload(): Promise<void>;
  onEngage(action: string, extras?: EngagementExtras): Promise<void>;
}

export const isDownloading = ({ downloadProgress }: Pick<EngagementState, 'downloadProgress'>): boolean =>
  downloadProgress > 0 && downloadProgress < 1;

/** For every button that likes, saves, shares or downloads a talk. Nothing without a talk. */
export function useEngagement(
  video: EngagedTalk | null | undefined,
  isAuthenticated: boolean,
  sourceContext?: string,
): EngagementState | undefined {
  const id = video ? String(video.id) : undefined;
  const isFavorite = useUserStore(({ likedList }) => id !== undefined && likedList.includes(id));
  const isSaved = useUserStore(({ savedList }) => id !== undefined && savedList.includes(id));
  const isDownloadable = useIsDownloadable(id);
  const storedProgress = useDownloadProgressInformation(id)?.downloadProgress ?? 0;
  const { isConnectionExpensive } = useNetwork();
  const allowsCellularDownloads = useUserSettingsStore((settings) => settings.cellularDownloads);
  const route = useRouteOrNull()?.params;
  const shares = useRef({ open: 0 }).current;
  if (!video) return undefined;

  const context = sourceContext ?? route?.sourceContext ?? route?.contentDiscoveryPageType;
  const found = { sourceContext: context as string | undefined };
  const downloadProgress = isAuthenticated ? storedProgress : 0;
  const onEngage: EngagementState['onEngage'] = (action, extras) =>
    // Whichever way a download is asked for, it remembers where.
    engage(
      { talk: video, isAuthenticated, shares },
      action,
      action === 'downloadAdd' ? { ...found, ...extras } : extras,
    );
  return {
    isFavorite,
    isSaved,
    isDownloadable: downloadProgress > 0 || isDownloadable,
    isDownloaded: downloadProgress === 1,
    downloadProgress,
    isConnectionExpensive,
    allowsCellularDownloads,
    onPressLike: () => onEngage('like', found),
    onPressShare: () => onEngage('share', found),
    onPressSave: () => onEngage('save', found),
    onPressDownload: () => (isDownloading({ downloadProgress }) ? onEngage('downloadRemove') : onEngage('downloadAdd')),
    onEngage,
  };
}
