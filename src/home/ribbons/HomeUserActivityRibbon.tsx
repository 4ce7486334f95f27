/*
 * Shows one of the reader's own lists, talks begun or talks saved, as a ribbon on home. The type
 * picks the names and the title, a hook gives the ids, and the shared Ribbon draws them. Since the
 * ids are handed over as contents, Ribbon does not query the list itself. The first list with
 * something in it is logged as an impression, and a tap is logged before the player opens.
 */
import { useCallback, useEffect, useMemo, useRef } from 'react';
import { Analytics } from '@/analytics/Analytics';
import { NavigationService } from '@/core/navigation/NavigationService';
import type { VideoRecord } from '@/data/queries/videos';
import { useTranslate } from '@/i18n/LocaleProvider';
import { useBackfill } from '@/talks/useBackfill';
import { type UserActivity, useUserActivityVideoIds } from '@/talks/useUserActivityVideoIds';
import { Ribbon, userListRibbon } from './Ribbon';

/**
 * The satisfies clause makes the compiler ask for an entry here for every kind of UserActivity.
 */
const RIBBONS = {
  keepWatching: { identifier: 'keep-watching', title: 'myLibrary.keepWatching.title', analyticsType: 'keep_watching' },
  saved: { identifier: 'saved', title: 'engagement.labels.saved', analyticsType: 'saved' },
} as const satisfies Record<UserActivity, object>;

/** The reader's own talks on home: a tap goes on watching at once. */
export function HomeUserActivityRibbon({ type }: { readonly type: UserActivity }) {
  const t = useTranslate();
  const { identifier, title: titleKey, analyticsType } = RIBBONS[type];
  const title = t(titleKey);
  // The record carries the time it was made, so without the memo each render would give Ribbon a
  // new one to draw.
  const ribbon = useMemo(() => userListRibbon(`home_${identifier}`, title), [identifier, title]);
  const videoIds = useUserActivityVideoIds(type);
  useBackfill(videoIds, { fetchTag: 'HomeUserActivityRibbon', failureTag: 'HomeUserActivityRibbon.backfill' });
  useImpression(analyticsType, videoIds.length);

  const open = useCallback(
    (video: VideoRecord, _index: number, source: string) => {
      void Analytics.logEvent('home_ribbon_selection', {
        talk_id: video.id,
        slug: video.slug,
        ribbon_type: analyticsType,
      });
      // The source comes from Ribbon, built from the identifier: 'keep-watching' arrives as 'Home:
      // [ribbon-keep-watching]'.
      NavigationService.navigateToVideo(video.id, { sourceContext: `Home: [${source}]`, startPlaying: true });
    },
    [analyticsType],
  );
  // Stands below all hooks, as React needs them in the same order at every render, also while the
  // list is empty.
  if (videoIds.length === 0) return null;
  return <Ribbon title={title} identifier={identifier} ribbon={ribbon} contents={videoIds} onPress={open} />;
}

/** One event in the life of a ribbon, when it first has something to show. */
function useImpression(ribbonType: string, itemsCount: number): void {
  // A ref and not state, since setting it needs no new render. With lengths of 0, 4 and 6 in turn,
  // one event is sent, with 4.
  const isLogged = useRef(false);
  useEffect(() => {
    if (isLogged.current || itemsCount === 0) return;
    isLogged.current = true;
    void Analytics.logEvent('home_ribbon_impression', { ribbon_type: ribbonType, items_count: itemsCount });
  }, [ribbonType, itemsCount]);
}
