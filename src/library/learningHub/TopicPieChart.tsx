/*
 * Turns the watched topics into slices for DonutChart and its presses into choices. Both the
 * marked slice and the chosen topic belong to the caller and come back as props. A press on an
 * unmarked slice only asks to mark it. A press on the marked one reports it, removes the mark and
 * chooses its topic, or drops the choice if that topic was chosen already.
 */
import { StyleSheet, View } from 'react-native';
import { donutClickEvent } from '@/analytics/eventHelpers';
import { DonutChart } from '@/ui/DonutChart';
import { useScreenDimensions } from '@/ui/navigation/navDimensions';
import { useIsTablet } from '@/ui/tablet';
import { useNavTheme } from '@/ui/theme';
import type { TimeFrame, WatchedTopic } from './store';

/** One for each slice: the `TOP_TOPICS` of `watchHistory.ts`, and one for the rest. */
const COLORS = ['#D91E18', '#A7140F', '#EB0028', '#FF7A77', '#F6ABA9'];
const PHONE = { radius: 150, innerRadius: 60 };
const TABLET = { radius: 230, innerRadius: 92 };
/**
 * A share of the radius, unlike BORDER, which is a fixed width and does not shrink with the ring.
 */
const EXTRA = 0.1;
const BORDER = 4;

export type SelectTopic = (topic: WatchedTopic | null, index?: number, isSilent?: boolean) => void;

interface Props {
  readonly selectedTopic: WatchedTopic | null;
  readonly setSelectedTopic: SelectTopic;
  readonly topicData: readonly WatchedTopic[];
  readonly otherTopics: readonly WatchedTopic[];
  /** The topic that stands out without being chosen. */
  readonly itemHeightHighlight: number | null;
  readonly setItemHeightHighlight: (index: number | null) => void;
  readonly timeframe: TimeFrame;
}

/** The watched topics as a ring: the first press marks one, the second opens its talks. */
export function TopicPieChart({
  selectedTopic,
  setSelectedTopic,
  topicData,
  otherTopics,
  itemHeightHighlight: highlighted,
  setItemHeightHighlight,
  timeframe,
}: Props) {
  const { background } = useNavTheme();
  const wanted = useIsTablet() ? TABLET : PHONE;
  // The narrowest phones have less room than a slice that stands out would need.
  const scale = Math.min(1, useScreenDimensions().width / 2 / (wanted.radius * (1 + EXTRA) + BORDER));
  // On a screen 320 wide, half is 160 and a phone's ring wants 150 * 1.1 + 4 = 169. The scale is
  // then about 0.947 and the radius 142; with 14 extra and the border of 4 it comes to exactly
  // 160.
  const radius = Math.floor(wanted.radius * scale);
  // This return has to stay below the hooks, which must run in the same order at every render.
  if (topicData.length === 0) return null;
  // Empty topics are dropped before the numbering, so the colour, the highlight and the index of a
  // press all refer to the slices that are drawn.
  const slices = [...topicData, ...otherTopics]
    .filter(({ count }) => count > 0)
    .map((topic, index) => ({
      topic,
      value: topic.count,
      color: COLORS[index] ?? COLORS[0] ?? '',
      label: `${topic.name}, ${topic.count}`,
      focused: topic.id === selectedTopic?.id || index === highlighted,
    }));

  const press = ({ topic }: { readonly topic: WatchedTopic }, index: number) => {
    if (index !== highlighted) return setItemHeightHighlight(index);
    void donutClickEvent({ topic: topic.name, timeframe });
    setItemHeightHighlight(null);
    setSelectedTopic(topic.id === selectedTopic?.id ? null : topic, index, true);
  };
  return (
    <View style={[styles.center, { backgroundColor: background }]} testID="LearningHub_TopicPieChart">
      <DonutChart
        radius={radius}
        innerRadius={Math.floor(wanted.innerRadius * scale)}
        slices={slices}
        extraRadius={Math.round(radius * EXTRA)}
        ground={background}
        borderWidth={BORDER}
        onPress={press}
      />
    </View>
  );
}

const styles = StyleSheet.create({ center: { alignItems: 'center' } });
