/*
 * Draws the summary above the talks: a title with the period choice, the row of topics, the pie
 * chart, a line and the heading of what follows. The chosen topic lives in the learning hub store,
 * the highlighted one only in this component. Row and chart share the same handlers, so a choice
 * in either one changes both and scrolls the row. While figures are unknown a skeleton takes its
 * place, and the choice of topic also sets the page type in the route's parameters.
 */
import { type RouteProp, useRoute } from '@react-navigation/native';
import { useEffect, useRef, useState } from 'react';
import { type FlatList, StyleSheet, View } from 'react-native';
import { topicClickEvent } from '@/analytics/eventHelpers';
import { NavigationService } from '@/core/navigation/NavigationService';
import type { Screens } from '@/core/navigation/routes';
import { useRuntimeStore } from '@/core/stores/runtimeStore';
import { useTranslate } from '@/i18n/LocaleProvider';
import type { TextKey } from '@/i18n/textKeys';
import { toAppUpperCase } from '@/i18n/upperCase';
import { GUTTER_HORIZONTAL } from '@/ui/metrics';
import { Typography } from '@/ui/Typography';
import { useIsTablet } from '@/ui/tablet';
import { Hr } from '../kit/Hr';
import { TopicsList } from '../kit/TopicsList';
import { Skeleton } from './Skeleton';
import { type TimeFrame, useLearningHubStore, type WatchedTopic, type WatchHistorySummary } from './store';
import { Title } from './Title';
import { type SelectTopic, TopicPieChart } from './TopicPieChart';

const NO_ACTIVITY: Readonly<Record<TimeFrame, TextKey>> = {
  '1month': 'library.history.noActivityMonth',
  '1yr': 'library.history.noActivityYear',
  all: 'library.history.noActivityMonth',
};

interface Props {
  /** Above the talks that follow. */
  readonly title?: string;
  /**
   * Missing figures are read as zero talks and zero topics, which leaves out the row and the
   * chart.
   */
  readonly data?: WatchHistorySummary;
  readonly loading: boolean;
  readonly selectedSegment: TimeFrame;
  readonly setSelectedSegment: (timeFrame: TimeFrame) => void;
  readonly showDonutChart?: boolean;
  readonly onTopicSelect?: (topic: WatchedTopic | null) => void;
  /**
   * Speaks of all time, not of the chosen period: it separates a quiet month from somebody who has
   * never watched a talk.
   */
  readonly hasAnyWatchHistory?: boolean;
  /**
   * False while it is still open whether there is a history; the skeleton then reserves the full
   * room, as it does for a known history.
   */
  readonly allTimeSettled?: boolean;
}

/** What somebody has watched, by topic, above the talks of the page. */
export function Header({
  title,
  data,
  loading,
  selectedSegment,
  setSelectedSegment,
  showDonutChart = true,
  onTopicSelect,
  hasAnyWatchHistory = false,
  allTimeSettled = true,
}: Props) {
  const t = useTranslate();
  const { key, params } = useRoute<RouteProp<Screens, 'History'>>();
  const topic = useLearningHubStore(({ topicData }) => topicData);
  // A position in the joined row of topics, not an id, so it must be dropped when the choice
  // changes.
  const [highlighted, setHighlighted] = useState<number | null>(null);
  const list = useRef<FlatList<WatchedTopic>>(null);
  const pageType = topic ? 'History_secondary' : 'History';
  // Once the parameter matches, the effect has nothing left to do. The route's key makes sure that
  // this page gets it, whichever page is in front. useSourceContext reads the same parameter.
  const isReported = params?.contentDiscoveryPageType === pageType;
  useEffect(() => {
    // The page opens with it, while no navigator is there yet to take anything.
    if (!isReported) NavigationService.setParams({ contentDiscoveryPageType: pageType }, key);
  }, [isReported, pageType, key]);

  // The one way to change the topic: the store first, then the highlight, then the caller, who
  // thus finds the store already up to date. Null goes back to all topics.
  const choose = (next: WatchedTopic | null) => {
    useLearningHubStore.getState().setTopicData(next);
    setHighlighted(null);
    onTopicSelect?.(next);
  };
  // Does nothing while the row is not mounted. The index must be a position in the joined topics;
  // if that row is not measured yet, TopicsList falls back to an estimated offset.
  const centre = (index: number) => list.current?.scrollToIndex({ index, viewPosition: 0.5, animated: true });
  // Choosing the current topic again, or nothing, takes the choice back without scrolling or
  // reporting. A silent choice scrolls and selects but sends no event.
  const select: SelectTopic = (next, index = 0, isSilent = false) => {
    if (!next || next.id === topic?.id) return choose(null);
    if (!isSilent) {
      // Sent before the store changes, with the page type of this drawing: the first topic is
      // reported from History, a switch from one topic to another from History_secondary.
      void topicClickEvent({
        topic: next.name,
        timeframe: selectedSegment,
        content_discovery_context: 'Library',
        content_discovery_page_type: pageType,
      });
    }
    centre(index);
    choose(next);
  };
  // Null only takes the highlight away and leaves the row where it is. A highlight doesn't touch
  // the chosen topic.
  const highlight = (index: number | null) => {
    if (index !== null) centre(index);
    setHighlighted(index);
  };

  // Must stay below the hooks above: React needs the same hooks in each drawing, whether loading
  // or not.
  if (loading) {
    return <HeaderSkeleton isFull={hasAnyWatchHistory || !allTimeSettled} hasChart={showDonutChart} />;
  }
  const { totalTalks = 0, totalTopics = 0, topTopics, otherTopics } = data ?? {};
  // Top topics come first, then the others, and this order is what the indexes refer to. Without
  // talks in the period it is undefined, so neither row nor chart is drawn.
  const topics = topTopics && otherTopics && totalTalks > 0 ? [...topTopics, ...otherTopics] : undefined;
  // With 40 talks in all but none in the last month, the title says that the month had no activity
  // and the subtitle counts 0 topics. Only somebody without any history gets the greeting.
  const texts = hasAnyWatchHistory
    ? {
        title:
          totalTalks > 0 ? t('library.history.talksWatched', { count: totalTalks }) : t(NO_ACTIVITY[selectedSegment]),
        subtitle: t('library.history.topicsWatched', { count: totalTopics }),
      }
    : { title: t('library.history.emptyTitle'), subtitle: t('common.exploreVyk') };
  // A chosen topic takes the gap away altogether, whether or not there is a history.
  let lineAbove = hasAnyWatchHistory ? 48 : 24;
  if (topic) lineAbove = 0;
  return (
    <View>
      <Title
        {...texts}
        selectedSegment={selectedSegment}
        setSelectedSegment={setSelectedSegment}
        showBackButton={topic !== null}
        onBackPress={() => choose(null)}
        showPeriodTab={hasAnyWatchHistory}
      />
      {hasAnyWatchHistory && topics && (
        <>
          <TopicsList
            ref={list}
            data={topics}
            selectedTopicId={topic?.id}
            highlightedIndex={highlighted}
            onSelectTopic={select}
            onLongPress={(index) => highlight(index === highlighted ? null : index)}
            style={styles.topics}
          />
          {showDonutChart && (
            <TopicPieChart
              selectedTopic={topic}
              setSelectedTopic={select}
              topicData={topTopics ?? []}
              otherTopics={otherTopics ?? []}
              itemHeightHighlight={highlighted}
              setItemHeightHighlight={highlight}
              timeframe={selectedSegment}
            />
          )}
        </>
      )}
      <Hr style={{ marginTop: lineAbove, marginBottom: title ? 0 : 10 }} />
      {title && (
        <Typography type="label1" weight="bold" accessibilityRole="header" style={styles.listTitle}>
          {toAppUpperCase(title)}
        </Typography>
      )}
    </View>
  );
}

/** What is usually there, a chart included, and how high all of it is: the talks below stay where they are. */
const PHONE = { chart: 300, height: 752 };
const TABLET = { chart: 460, height: 852 };

/**
 * Stands in for the header while its figures are unknown. Offline it shows a message instead, as
 * nothing is about to arrive, but keeps the same room.
 */
function HeaderSkeleton({ isFull, hasChart }: { readonly isFull: boolean; readonly hasChart: boolean }) {
  const t = useTranslate();
  // Only a certain false counts as offline; while the connection is unknown the skeleton shows.
  const isOffline = useRuntimeStore(({ isConnected }) => isConnected === false);
  // The large height is reserved only if a chart may come. A newcomer, or a page with a chosen
  // topic, would otherwise be left with a gap of 752 or 852.
  const hasCircle = isFull && hasChart;
  const usual = useIsTablet() ? TABLET : PHONE;
  // Comes after the offline style where both apply, so its larger minHeight replaces the 132
  // there.
  const room = [styles.skeleton, hasCircle && { minHeight: usual.height }];
  if (isOffline) {
    return (
      <View style={[styles.offline, room]} testID="LearningHub_Offline">
        <Typography type="body1" color="grey" textAlign="center">
          {t('error.toasts.offline')}
        </Typography>
      </View>
    );
  }
  return (
    <View style={room}>
      <View style={styles.skeletonTitle}>
        <Skeleton width={130} height={50} />
        <Skeleton width={230} height={50} />
        {isFull && <Skeleton width={150} height={24} />}
      </View>
      {hasCircle && (
        <>
          <Skeleton height={42} radius={8} />
          <Skeleton height={60} radius={8} />
          <Skeleton
            width={usual.chart}
            height={usual.chart}
            radius={usual.chart / 2}
            style={styles.circle}
            testID="LearningHub_DonutSkeleton"
          />
        </>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  topics: { marginBottom: 24 },
  listTitle: { marginHorizontal: GUTTER_HORIZONTAL, marginTop: 12, marginBottom: 10 },
  skeleton: { paddingHorizontal: GUTTER_HORIZONTAL, gap: 24 },
  offline: { minHeight: 132, paddingTop: 56 }, // in sight on the smallest phone, too
  skeletonTitle: { gap: 8 },
  circle: { alignSelf: 'center' },
});
