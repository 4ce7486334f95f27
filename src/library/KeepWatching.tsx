import { useCallback, useMemo, useState } from 'react';
import { useVideosProgressStore } from '@/account/stores/progress';
import { Analytics } from '@/analytics/Analytics';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { NavigationService } from '@/core/navigation/NavigationService';
import { getLiveStoreDatabase } from '@/data/database/front';
import { fetchVideosByIdsWithFallback } from '@/data/queries/fetchVideosByIdsWithFallback';
import { findVideosByIds, type VideoRecord } from '@/data/queries/videos';
import { useTranslate } from '@/i18n/LocaleProvider';
import { ContentListThumbItemVideo } from '@/talks/cards/ContentListThumbItemVideo';
import { useUserActivityVideoIds } from '@/talks/useUserActivityVideoIds';
import { BegunList } from './kit/BegunList';
import { useLibraryRefresh } from './kit/useLibraryRefresh';
import { useRows } from './kit/useRows';
import { useSourceContext } from './kit/useSourceContext';

const forget = (id: string) => useVideosProgressStore.getState().videoProgressSet(id, 0);
const browse = (sourceContext: string) => NavigationService.navigateToDiscoverAndClear({ sourceContext });

/** Those that the device knows wait for none that has to be fetched. */
const readTalks = (ids: readonly string[]) => async (showMeanwhile: (known: readonly VideoRecord[]) => void) => {
  const database = await getLiveStoreDatabase();
  if (database) showMeanwhile(await findVideosByIds(database, ids));
  return (await fetchVideosByIdsWithFallback(ids, 'UserActivityList.keepWatching')).videos;
};

/** Talks that were begun and not finished, the one watched last first. */
export function UserActivityListKeepWatching() {
  const t = useTranslate();
  const sourceContext = useSourceContext();
  const ids = useUserActivityVideoIds('keepWatching');
  const [isBusy, setBusy] = useState(true);
  const refresh = useLibraryRefresh({ mode: 'server', isBusy });
  const { refreshNonce } = refresh;
  // biome-ignore lint/correctness/useExhaustiveDependencies: a pull reads them anew
  const read = useMemo(() => (ids.length > 0 ? readTalks(ids) : null), [ids, refreshNonce]);
  const { rows, hasRead } = useRows<VideoRecord>({
    read,
    setBusy,
    onFailure: (error) => ErrorTracker.logError('UserActivityListKeepWatching.fetch', error, { videoIds: ids }),
  });
  // What has just left the list goes at once, though others are still being fetched.
  const shown = useMemo(() => rows.filter(({ id }) => ids.includes(id)), [rows, ids]);

  const open = useCallback(
    ({ id, slug }: VideoRecord) => {
      void Analytics.logEvent('library_keep_watching_selection', { talk_id: id, slug });
      NavigationService.navigateToVideo(id, { sourceContext, startPlaying: true });
    },
    [sourceContext],
  );
  const remove = t('common.remove');
  const renderCard = useCallback(
    (video: VideoRecord, index: number) => (
      <ContentListThumbItemVideo
        video={video}
        index={index}
        onPress={open}
        swipeable={remove !== ''}
        swipeLabel={remove}
        onSwipeAction={forget}
      />
    ),
    [open, remove],
  );
  return (
    <BegunList
      name="keep-watching"
      rows={shown}
      isFirstRead={ids.length > 0 && (isBusy || !hasRead)}
      title={t('myLibrary.keepWatching.headerCount', { count: shown.length })}
      renderCard={renderCard}
      refresh={refresh}
      onPressEmptyButton={browse}
      testID="MyLibrary_KeepWatching"
    />
  );
}
