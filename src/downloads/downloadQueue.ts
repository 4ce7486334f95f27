/** The app's one download queue, with all that it works with. */
import { useDownloadStore } from '@/account/stores/downloads';
import { useUserSettingsStore } from '@/account/stores/settings';
import { useUserStore } from '@/account/stores/user';
import { getLiveStoreDatabase } from '@/data/database/front';
import { findVideoById } from '@/data/queries/videos';
import { plimpFull } from '@/data/services/imagePresets';
import { getCurrentLocale } from '@/i18n/locale';
import { t } from '@/i18n/t';
import { appState } from '@/platform/appState';
import { connectivity } from '@/platform/connectivity';
import { toast } from '@/ui/toast/toast';
import { queueConditions } from './conditions';
import { createDownloadQueue, type QueuePartners } from './createDownloadQueue';
import { prepareDownloads } from './initialize';
import { keepTalk } from './keptTalk';

/**
 * Both a missing database and a failed query end as a falsy value, never as a rejection. The queue
 * then passes over the talk and leaves its state as it was; a rejection would make beginNext mark
 * it FAILED and let it rest.
 */
const getVideoRecord: QueuePartners['getVideoRecord'] = async (id) => {
  try {
    const database = await getLiveStoreDatabase();
    const video = database && (await findVideoById(database, id));
    return video && { imageUrl: plimpFull(video.imageUrl) };
  } catch (error) {
    console.error('[DownloadManager] getVideoRecord error:', error);
    return null;
  }
};

/** Whoever has signed out meanwhile is told nothing: the talks belong to their Library. */
function tell(message: string, title?: string): void {
  if (useUserStore.getState().isAuthenticated) toast.show({ message, ...(title && { title }) });
}

export const downloadQueue = createDownloadQueue({
  store: useDownloadStore,
  prepare: prepareDownloads,
  conditions: queueConditions,
  connectivity,
  appState,
  getVideoRecord,
  keepTalk,
  // Asked anew at each call, so a changed setting counts without a new queue. The preferred
  // language comes before the app's own, and both may be the same.
  languages: () =>
    [useUserSettingsStore.getState().preferredSubtitleLanguage, getCurrentLocale()].map((code) => code.toLowerCase()),
  tellOfEnd({ id, sourceContext }) {
    // The queue calls this after the talk is DONE but before its metadata is written. An error
    // thrown from here would reach the catch in load, which would treat the finished run as a
    // cancelled one and skip the writing.
    try {
      void useUserStore.getState().handleEngagement(id, 'download_done', sourceContext ? { sourceContext } : {});
      tell(t('engagement.download.complete'));
    } catch (error) {
      // The talk is there, whatever becomes of the news.
      console.warn('[DownloadStore] Could not tell of a finished download:', error);
    }
  },
  tellOfFullDevice: () => tell(t('error.appUnavailable.database.setupNoEnoughStorage2'), t('download.failed')),
});
