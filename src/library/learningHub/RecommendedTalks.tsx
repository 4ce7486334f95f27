/*
 * Joins the learning summary with a list of talks below it. The store's topic decides what is
 * listed: its own talks, loaded page by page, or else recommended talks, or the newest if there
 * are none. The outer component reads both general lists, the inner one holds the shown choice
 * steady and passes the figures to Header. Cards report where they were opened from, so topic,
 * heading and source context are worked out together.
 */
import { useCallback } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { NavigationService } from '@/core/navigation/NavigationService';
import type { VideoRecord } from '@/data/queries/videos';
import { useTranslate } from '@/i18n/LocaleProvider';
import { ContentListThumbItemVideo } from '@/talks/cards/ContentListThumbItemVideo';
import { useVideosFromNewest, useVideosFromUserList } from '@/talks/ribbonQueries';
import { HorizontalRow, SurpriseMeButton } from '@/talks/surprise';
import { GUTTER_HORIZONTAL } from '@/ui/metrics';
import { useHeldInSight, useHeldRows } from '@/ui/navigation/useHeldInSight';
import { useIsTablet } from '@/ui/tablet';
import { LibraryList } from '../kit/LibraryList';
import { summaryOf } from './figures';
import { Header } from './Header';
import { useLearningHubStore } from './store';
import { useLearningHub } from './useLearningHub';
import { useTopicTalks } from './useTopicTalks';

/**
 * The same empty array each time, so missing data doesn't look like a new list at each drawing.
 */
const NONE: readonly VideoRecord[] = [];
const idOf = ({ id }: VideoRecord) => id;
const isUndefined = (value: unknown) => value === undefined;
/**
 * The position keeps a repeated talk apart: id 42 at rows 0 and 3 gives 42-0 and 42-3. A row that
 * moves therefore gets a new key.
 */
const keyOf = ({ id }: VideoRecord, index: number) => `${id}-${index}`;

/**
 * A list counts as being read while it has neither data nor an error. A failed one is thus
 * finished and empty, and if the recommendations fail the newest talks take their place.
 */
export function RecommendedTalksWithContents({ offersLearningHub }: { readonly offersLearningHub?: boolean }) {
  const newest = useVideosFromNewest();
  const recommended = useVideosFromUserList('user_recommendation_videos');
  return (
    <RecommendedTalks
      userRecommendedVideos={recommended.data ?? NONE}
      videosFromNewest={newest.data ?? NONE}
      isReading={[newest, recommended].some(({ data, error }) => !data && !error)}
      offersLearningHub={offersLearningHub}
    />
  );
}

interface Props {
  readonly userRecommendedVideos: readonly VideoRecord[];
  readonly videosFromNewest: readonly VideoRecord[];
  /** The talks are about to come; what stands below them waits, or it would jump. */
  readonly isReading?: boolean;
  readonly offersLearningHub?: boolean;
}

/** What one has learned, then talks: those of the chosen topic, else recommended ones, else the newest. */
export function RecommendedTalks({
  userRecommendedVideos,
  videosFromNewest,
  isReading = false,
  offersLearningHub = true,
}: Props) {
  const t = useTranslate();
  const { data, refresh } = useLearningHub();
  const { topic, hasMore, isLoadingMore, loadMore } = useTopicTalks();
  const topicTalks = useLearningHubStore((state) => state.topicTalks);
  const { allTimeStatus, allTimeTotalTalks, timeFrame } = data;
  const summary = summaryOf(data);
  // A known total stays known while it is asked for anew, and when that fails.
  const isSettled = allTimeTotalTalks !== undefined || allTimeStatus === 'skipped';
  // An unknown total counts as 0 here, so this alone can't tell a newcomer from somebody whose
  // figures are pending; isSettled makes that difference. Without the learning hub it is false
  // whatever the total.
  const hasAnyWatchHistory = offersLearningHub && (allTimeTotalTalks ?? 0) > 0;
  // Who may have a history is not greeted as a newcomer, and figures of another period never stand in for missing ones.
  const isUnknown = hasAnyWatchHistory ? !summary : !isSettled;

  // Both lists are read before either shows, and the one that shows stays: a pull alone exchanges it in sight.
  const asked = `${refresh.refreshNonce} ${refresh.refreshing}`;
  // Three answers: undefined while either list is being read, true if there are recommendations,
  // false if the newest talks must serve.
  const found = isReading ? undefined : userRecommendedVideos.length > 0;
  const isRecommended = useHeldInSight(found, isUndefined, asked);
  const ownTalks = isRecommended ? userRecommendedVideos : videosFromNewest;
  // The undecided case needs its own check: undefined is falsy, so ownTalks would already be the
  // newest talks and could show before the choice is made.
  const heldTalks = useHeldRows(isRecommended === undefined ? NONE : ownTalks, idOf, asked);
  const choice = isRecommended
    ? ({ name: 'Recommended', title: t('user.recommended') } as const)
    : ({ name: 'Newest', title: t('home.newest') } as const);
  // A topic's talks get no heading, so Header leaves its title out and puts a margin of 10 below
  // the line instead.
  const { name: sourceContext, title } = topic ? ({ name: 'History_secondary', title: undefined } as const) : choice;

  // Only the name is taken, so a new topic object with the same name doesn't make open and
  // renderCard anew.
  const topicName = topic?.name;
  // A missing topic goes out as null, and the page type follows from the same name, so the two
  // agree.
  const open = useCallback(
    ({ id }: VideoRecord) =>
      NavigationService.navigateToVideo(id, {
        sourceContext,
        topic: topicName ?? null,
        contentDiscoveryPageType: topicName === undefined ? 'History' : 'History_secondary',
      }),
    [sourceContext, topicName],
  );
  // Depends on open as well: a card drawn with an older one would report the former topic and
  // source.
  const renderCard = useCallback(
    (video: VideoRecord, index: number) => (
      <ContentListThumbItemVideo
        video={video}
        index={index}
        onPress={open}
        priorityTopicName={topicName}
        engagementSourceContext={sourceContext}
      />
    ),
    [open, topicName, sourceContext],
  );
  return (
    <LibraryList
      data={topic ? topicTalks : heldTalks}
      keyOf={keyOf}
      renderCard={renderCard}
      gap={10}
      refresh={refresh}
      onEndReached={topic ? loadMore : undefined}
      testID="LearningHub_TalksList"
      header={
        <Header
          title={title}
          data={summary}
          loading={isUnknown}
          selectedSegment={timeFrame}
          setSelectedSegment={(next) => useLearningHubStore.getState().setHubData({ timeFrame: next })}
          showDonutChart={offersLearningHub && !topic}
          hasAnyWatchHistory={hasAnyWatchHistory}
          allTimeSettled={isSettled}
        />
      }
      footer={<Footer isLoading={Boolean(topic) && isLoadingMore} hasSurprise={topic ? !hasMore : !isReading} />}
    />
  );
}

/**
 * With a topic, the surprise button waits until no more talks can be loaded, or further pages
 * would push it down; without one, it waits until both general lists have been read. The spinner
 * belongs to a topic's further pages only.
 */
function Footer({ isLoading, hasSurprise }: { readonly isLoading: boolean; readonly hasSurprise: boolean }) {
  const isTablet = useIsTablet();
  return (
    <View style={[styles.footer, isTablet && styles.centred]} testID="LearningHub_Footer">
      {isLoading && <ActivityIndicator size="large" />}
      {hasSurprise && (
        <>
          <HorizontalRow />
          <SurpriseMeButton cottonCandy isLarge testID="LearningHub_SurpriseMeButton" />
        </>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  footer: { gap: 24, marginBottom: 48, marginHorizontal: GUTTER_HORIZONTAL },
  centred: { alignItems: 'center' },
});
