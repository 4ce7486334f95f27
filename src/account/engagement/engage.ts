/** What a person can do with a talk, wherever its buttons are drawn. */

import { useDownloadStore } from '@/account/stores/downloads';
import { useUserStore } from '@/account/stores/user';
import { NavigationService } from '@/core/navigation/NavigationService';
import type { VideoRecord } from '@/data/queries/videos';
import { VYK_TALK_URL } from '@/data/services/endpoints';
import { parseSpeakerList } from '@/data/speakerText';
import { share } from '@/platform/share';
import { decodeHtmlEntities } from '@/ui/decodeHtmlEntities';
import {
  type EngagementExtras,
  type PendingEngagement,
  performEngagement,
  usePendingEngagementStore,
} from './pendingEngagement';
import { askToSignIn, needsAccount, tellOfDownload } from './toasts';

export type EngagedTalk = Pick<VideoRecord, 'id' | 'title' | 'slug' | 'speakerName'> & {
  readonly speakerList?: readonly { readonly name: string }[] | null;
};

/** The buttons of one talk in one place of a screen. */
export interface EngagementControl {
  readonly talk: EngagedTalk;
  readonly isAuthenticated: boolean;
  /** The share sheets that these buttons have opened and that are still open. */
  readonly shares: { open: number };
}

const IGNORED_WHILE_SHARING: readonly string[] = ['like', 'save', 'share'];

const SHARE_CAMPAIGN = '?utm_source=rn-app-share&utm_medium=social&utm_campaign=vykshare';

/** Ends when the action's own work is done; a share, when its sheet has closed. */
export async function engage(
  { talk, isAuthenticated, shares }: EngagementControl,
  action: string,
  extras: EngagementExtras = {},
): Promise<void> {
  if (shares.open > 0 && IGNORED_WHILE_SHARING.includes(action)) return;
  const id = String(talk.id);
  if (!isAuthenticated && needsAccount(action)) return askToSignIn(action, wayToSignIn(id, action, extras));

  const { handleEngagement } = useUserStore.getState();
  const { downloads, addToQueue, cancelDownload } = useDownloadStore.getState();
  const progress = downloads[id]?.downloadProgress ?? 0;
  switch (action) {
    case 'like':
    case 'save':
      return performEngagement({ videoId: id, action, extras, handleEngagement, addToQueue });
    case 'downloadAdd': {
      const isAlreadyEngaged = progress > 0;
      return performEngagement({ videoId: id, action, extras, handleEngagement, addToQueue, isAlreadyEngaged });
    }
    case 'downloadRemove': {
      tellOfDownload(id, progress > 0 && progress < 1 ? 'cancelled' : 'removed');
      await cancelDownload(id);
      break;
    }
    case 'share': {
      shares.open += 1;
      const shareResult = await shareTalk(talk).finally(() => {
        shares.open -= 1;
      });
      return handleEngagement(id, action, { ...extras, shareResult });
    }
  }
  return handleEngagement(id, action, extras);
}

type KeptAction = PendingEngagement['action'];
const isKept = (action: string): action is KeptAction => ['like', 'save', 'downloadAdd'].includes(action);

/** The action waits for the sign-in, where it can be done afterwards. */
function wayToSignIn(videoId: string, action: string, extras: EngagementExtras): () => void {
  // Where its button stands, whatever the user has opened since.
  const origin = NavigationService.getCurrentRoute()?.name === 'VideoScreen' ? 'talkScreen' : 'other';
  return () => {
    if (isKept(action)) usePendingEngagementStore.getState().setPending({ videoId, action, origin, extras });
    NavigationService.navigateBackAfterSignIn();
  };
}

type ShareResult = { readonly success: true; readonly message: string } | { readonly success: false };

async function shareTalk(talk: EngagedTalk): Promise<ShareResult> {
  const title = decodeHtmlEntities(talk.title);
  const result = await share.share(`${parseSpeakerList(talk)}: ${title}\n${VYK_TALK_URL}${talk.slug}${SHARE_CAMPAIGN}`);
  if (result.outcome === 'shared') return { success: true, message: result.message };
  if (result.outcome !== 'notShared') console.info('Share dismissed:', result);
  return { success: false };
}
