/*
 * Joins the stored ids of the keep-watching list with the talk records and hands the result to
 * BegunList. The ids drive two hooks: one reads the records, the other reports the ids that are
 * absent. Busy state runs from the backfill through setBusy into the refresh, and the refresh
 * nonce runs back into the backfill.
 */
import { useCallback, useState } from 'react';
import { useVideosProgressStore } from '@/account/stores/progress';
import { Analytics } from '@/analytics/Analytics';
import { NavigationService } from '@/core/navigation/NavigationService';
import type { VideoRecord } from '@/data/queries/videos';
import { useTranslate } from '@/i18n/LocaleProvider';
import { ContentListThumbItemVideo } from '@/talks/cards/ContentListThumbItemVideo';
import { talksAtHand, useTalkList } from '@/talks/queries';
import { useBackfill } from '@/talks/useBackfill';
import { useUserActivityVideoIds } from '@/talks/useUserActivityVideoIds';
import { BegunList } from './kit/BegunList';
import { useLibraryRefresh } from './kit/useLibraryRefresh';
import { useSourceContext } from './kit/useSourceContext';

/**
 * Taking a card out means setting its progress to zero. Being a module function, it keeps its
 * identity, so renderCard doesn't change because of it.
 */
const forget = (id: string) => useVideosProgressStore.getState().videoProgressSet(id, 0);
/**
 * One shared array, so rows stays the same object from drawing to drawing while there is no data.
 */
const NONE: readonly VideoRecord[] = [];
const browse = (sourceContext: string) => NavigationService.navigateToDiscoverAndClear({ sourceContext });

/** Talks that were begun and not finished, the one watched last first. */
export function UserActivityListKeepWatching() {
  const t = useTranslate();
  const sourceContext = useSourceContext();
  const ids = useUserActivityVideoIds('keepWatching');
  const [isBusy, setBusy] = useState(true);
  const refresh = useLibraryRefresh({ mode: 'server', isBusy });
  // Those that the device knows wait for none that has to be fetched.
  const { data: rows = NONE } = useTalkList(ids, {
    placeholderData: (before) => talksAtHand(ids, before),
  });
  const { absentIds } = useBackfill(ids, {
    fetchTag: 'UserActivityList.keepWatching',
    failureTag: 'UserActivityListKeepWatching.fetch',
    refreshNonce: refresh.refreshNonce,
    setBusy,
  });
  const open = useCallback(
    ({ id, slug }: VideoRecord) => {
      void Analytics.logEvent('library_keep_watching_selection', { talk_id: id, slug });
      NavigationService.navigateToVideo(id, { sourceContext, startPlaying: true });
    },
    [sourceContext],
  );
  const remove = t('common.remove');
  // Rebuilt when the handler or the label changes; LibraryList leaves rows alone as long as this
  // function stays the same.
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
  // With ids a and b and only a absent, isFirstRead is true and an empty list waits for b. With no
  // ids at all it is false, so the empty message shows at once.
  return (
    <BegunList
      name="keep-watching"
      rows={rows}
      // Whatever isn't known to be gone may still come.
      isFirstRead={ids.some((id) => !absentIds.includes(id))}
      title={t('myLibrary.keepWatching.headerCount', { count: rows.length })}
      renderCard={renderCard}
      refresh={refresh}
      onPressEmptyButton={browse}
      testID="MyLibrary_KeepWatching"
    />
  );
}
