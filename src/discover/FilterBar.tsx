/*
 * Draws the title, three filter buttons, the sort button and a removable pill for each active
 * filter. It keeps no choice of its own: taps go to the owner as a sheet type or as the filter to
 * remove, and the new list comes back through the props. Its one piece of state is a measured
 * height, with which the sort icon is lined up.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useTranslate } from '@/i18n/LocaleProvider';
import { colors } from '@/ui/colors';
import { GUTTER_HORIZONTAL } from '@/ui/metrics';
import { Pill } from '@/ui/Pill';
import { Touchable } from '@/ui/Touchable';
import { Typography } from '@/ui/Typography';
import { useRouteAppTheme } from '@/ui/theme';
import type { ActiveFilter } from './filters/activeFilters';
import { FilterButton } from './filters/FilterButton';
import type { SheetType } from './filters/FilterList';
import { SortOrderIcon } from './icons';

/**
 * The pills follow the order of the active filters, and removing one hands back the very object
 * that came in.
 */
interface Props {
  readonly activeFilters: readonly ActiveFilter[];
  readonly onOpen: (type: SheetType) => void;
  readonly onRemove: (filter: ActiveFilter) => void;
}

/**
 * Widens the area that takes a touch without moving the layout: an icon of 22 with 11 on either
 * side can be hit across 44.
 */
const SORT_REACH = { top: 15, bottom: 15, left: 11, right: 11 };

/** What stands above the archive: its title, the ways to narrow it, and what was chosen. */
export function FilterBar({ activeFilters, onOpen, onRemove }: Props) {
  const t = useTranslate();
  const appTheme = useRouteAppTheme();
  // Large text puts the buttons on several lines; the order keeps to the first.
  const [lineHeight, setLineHeight] = useState<number>();
  // Follows the window when it turns or is resized. The pills get at most a third of it: of a
  // height of 900 that is 300, and beyond that they scroll.
  const pageHeight = useWindowDimensions().height;
  // The first button is the one measured, as it stands on the first line however the others wrap.
  // Until it has been laid out the height is undefined, and the sort button takes its natural one.
  // A pill's key joins type and value, because a topic and a language may share an id: "topics
  // 203" and "languages 203" stay apart.
  return (
    <View style={styles.bar}>
      <Typography type="h4" weight="bold" accessibilityRole="header">
        {t('discover.allVideos')}
      </Typography>
      <View style={styles.row}>
        <View style={styles.buttons}>
          <FilterButton
            label={t('discover.topics.title')}
            onPress={() => onOpen('topics')}
            onLayout={({ nativeEvent }) => setLineHeight(nativeEvent.layout.height)}
            testID="DiscoverFilterTopics"
          />
          <FilterButton
            label={t('discover.languages.title')}
            onPress={() => onOpen('languages')}
            testID="DiscoverFilterLanguages"
          />
          <FilterButton
            label={t('discover.duration.title')}
            onPress={() => onOpen('duration')}
            testID="DiscoverFilterDuration"
          />
        </View>
        <Touchable
          onPress={() => onOpen('sortOrder')}
          accessibilityLabel={t('a11y.discover.sortOrder')}
          hitSlop={SORT_REACH}
          style={[styles.sort, { height: lineHeight }]}
          testID="DiscoverFilterSortOrder"
        >
          <SortOrderIcon size={22} colorLight={colors.gray2} colorDark={colors.gray2} />
        </Touchable>
      </View>
      {activeFilters.length > 0 && (
        <ScrollView
          style={[styles.pills, { maxHeight: pageHeight / 3 }]}
          contentContainerStyle={styles.wrapping}
          testID="DiscoverActiveFilters"
        >
          {activeFilters.map((filter) => (
            <Pill
              key={`${filter.type} ${filter.value}`}
              removable
              value={filter.value}
              onPress={() => onRemove(filter)}
              appTheme={appTheme}
            >
              {filter.label}
            </Pill>
          ))}
        </ScrollView>
      )}
    </View>
  );
}

/**
 * Both the bar and the pills may shrink, so a lack of room is passed down to the part that can
 * scroll.
 */
const styles = StyleSheet.create({
  bar: { flexShrink: 1, paddingHorizontal: GUTTER_HORIZONTAL, paddingVertical: 14, gap: 14 },
  row: { flexDirection: 'row', alignItems: 'flex-start', gap: 20 },
  buttons: { flex: 1, flexDirection: 'row', flexWrap: 'wrap', columnGap: 24, rowGap: 14 },
  sort: { justifyContent: 'center' },
  // Each pill has a margin of its own.
  pills: { flexGrow: 0, flexShrink: 1, margin: -5 },
  wrapping: { flexDirection: 'row', flexWrap: 'wrap' },
});
