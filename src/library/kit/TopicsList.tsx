/*
 * Draws a sideways row of topics, each a pressable name with its number of talks beneath. It keeps
 * no selection of its own: the caller passes the selected id and the highlighted index, and hears
 * of presses and long presses. The list itself is shared through a ref, so that a parent such as
 * Header can scroll a topic into view.
 */
import { type Ref, useCallback, useMemo, useRef } from 'react';
import { FlatList, Pressable, type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { accessibleState } from '@/ui/accessibleState';
import { GUTTER_HORIZONTAL } from '@/ui/metrics';
import { Typography } from '@/ui/Typography';
import { useNavTheme } from '@/ui/theme';
import { repeatSafeKeyExtractor } from './repeatSafeKeyExtractor';

interface Topic {
  readonly id: string;
  readonly name: string;
  readonly count: number;
}

interface Props<T extends Topic> {
  readonly data: readonly T[];
  readonly selectedTopicId?: string | null;
  readonly onSelectTopic?: (topic: T, index: number) => void;
  readonly onLongPress?: (index: number) => void;
  readonly highlightedIndex?: number | null;
  readonly style?: StyleProp<ViewStyle>;
  readonly ref?: Ref<FlatList<T>>;
}

/**
 * Only the first character is raised and the rest stays as it is; an empty name stays empty.
 */
const upperFirst = (text: string) => text.slice(0, 1).toUpperCase() + text.slice(1);

/** Topics in a row, each with its number of talks. */
export function TopicsList<T extends Topic>({
  data,
  selectedTopicId,
  onSelectTopic,
  onLongPress,
  highlightedIndex,
  style,
  ref,
}: Props<T>) {
  const { primary } = useNavTheme();
  // A second hold on the list beside the caller's ref: onScrollToIndexFailed needs it when a topic
  // is not measured yet, and then scrolls to an estimate, for example index 12 at an average of 90
  // to offset 1080.
  const own = useRef<FlatList<T>>(null);
  // The ids 5, 7, 5 get the keys 5, 7 and 5-1, so a repeated topic doesn't clash with its first
  // row.
  const keyOf = useMemo(() => repeatSafeKeyExtractor(data.map(({ id }) => id)), [data]);
  // Kept the same while the caller's ref is the same; a new function at each drawing would make
  // React detach and attach the list each time.
  const setRef = useCallback(
    (list: FlatList<T> | null) => {
      own.current = list;
      if (typeof ref === 'function') ref(list);
      else if (ref) ref.current = list;
    },
    [ref],
  );
  return (
    <FlatList
      ref={setRef}
      horizontal
      data={data}
      style={[styles.list, style]}
      contentContainerStyle={styles.content}
      showsHorizontalScrollIndicator={false}
      keyExtractor={({ id }, index) => keyOf(id, index)}
      onScrollToIndexFailed={({ averageItemLength, index }) =>
        own.current?.scrollToOffset({ offset: averageItemLength * index, animated: true })
      }
      renderItem={({ item, index }) => {
        // Selection goes by id and highlighting by position, so two topics can be lit at once, and
        // a repeated id lights all its rows.
        const isSelected = item.id === selectedTopicId || index === highlightedIndex;
        const name = upperFirst(item.name);
        const count = `${item.count} talks`;
        return (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={`${name}, ${count}`}
            {...accessibleState('button', { selected: isSelected })}
            onPress={() => onSelectTopic?.(item, index)}
            onLongPress={() => onLongPress?.(index)}
            style={styles.item}
            testID={`TopicsList_Item_${item.id}`}
          >
            <Typography type="subHeader1" weight="semibold" color={isSelected ? primary : 'grey'}>
              {name}
            </Typography>
            <Typography type="subHeader1" color="grey">
              {count}
            </Typography>
          </Pressable>
        );
      }}
    />
  );
}

const styles = StyleSheet.create({
  list: { flexGrow: 0 },
  content: { gap: 30, paddingHorizontal: GUTTER_HORIZONTAL },
  item: { gap: 4 },
});
