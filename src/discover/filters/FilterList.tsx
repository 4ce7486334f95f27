/*
 * Shows one of four lists in a sheet that slides in sideways: topics, languages, durations or sort
 * orders. The wrappers around the exported component supply the topics and languages, and the
 * screen supplies the rest. The active filters are reduced to the values of one type for the check
 * marks, and a tapped row goes back to the screen unchanged. Nothing is chosen or stored here, so
 * a mark moves only once new props arrive.
 */
import { memo, useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import type { LanguageRecord } from '@/data/queries/languages';
import type { SortOrder } from '@/data/queries/talkCatalogue';
import type { TopicTagRecord } from '@/data/queries/topics';
import { useTranslate } from '@/i18n/LocaleProvider';
import type { TextKey } from '@/i18n/textKeys';
import { colors } from '@/ui/colors';
import { ListInner, type ListInnerProps } from '@/ui/ListInner/ListInner';
import { GUTTER_HORIZONTAL } from '@/ui/metrics';
import { ScreenTemplate } from '@/ui/ScreenTemplate';
import { Sheet, SheetHeader } from '@/ui/Sheet';
import { Typography } from '@/ui/Typography';
import { useRouteAppTheme } from '@/ui/theme';
import { type ActiveFilter, type FilterRow, type FilterType, filterByType, pluckValues } from './activeFilters';
import { type AppLanguagesProps, withAppLanguages } from './withAppLanguages';
import { type TopicsProps, withTopicsObservable } from './withTopicsObservable';

/**
 * The sort order shares the sheet but is no filter, which is why its taps have a callback of their
 * own.
 */
export type SheetType = FilterType | 'sortOrder';

interface ListProps {
  readonly activeFilters: readonly ActiveFilter[];
  readonly onPress: (row: FilterRow) => void;
}

interface Props extends AppLanguagesProps, TopicsProps {
  readonly headerTitle: TextKey;
  /** Which list is shown; none without it. */
  readonly filterType?: SheetType;
  readonly activeFilters: readonly ActiveFilter[];
  readonly activeSortOrder?: SortOrder;
  readonly visible: boolean;
  readonly onPressDone: () => void;
  readonly onPressItemFilter: (row: FilterRow) => void;
  readonly onPressItemSort?: (row: FilterRow) => void;
}

const itemProps = { insetHorizontal: GUTTER_HORIZONTAL };
/**
 * The given props are spread last, so a list can override the check marks or the inset.
 */
const CheckList = (props: ListInnerProps) => <ListInner isCheck itemProps={itemProps} {...props} />;

function Topics({
  activeFilters,
  onPress,
  popularTopics,
  topicTags,
}: ListProps & { readonly popularTopics: readonly TopicTagRecord[]; readonly topicTags: readonly TopicTagRecord[] }) {
  const t = useTranslate();
  // Taken out as plain texts, so that the memo below depends on the words and not on the
  // translating function.
  const [popularTitle, allTitle] = [t('discover.popularTopics'), t('discover.allTopics')];
  // Titles and topics share one flat array, elements among records. With 2 popular topics and 30
  // in all, it has 34 entries, with titles at 0 and 3.
  const data = useMemo(
    () => [
      <SectionTitle key="popular" title={popularTitle} />,
      ...popularTopics,
      <SectionTitle key="all" title={allTitle} isFurther />,
      ...topicTags,
    ],
    [popularTopics, topicTags, popularTitle, allTitle],
  );
  // The hook inside the props is allowed, since it is reached at each render without a condition.
  return (
    <CheckList
      data={data}
      activeItems={useActiveValues(activeFilters, 'topics')}
      onPress={onPress as ListInnerProps['onPress']}
      selectionMode="multiple"
    />
  );
}

/**
 * No multiple selection is asked for here, which agrees with the toggling of filters, where one
 * language takes the place of another.
 */
function Languages({
  activeFilters,
  onPress,
  languages,
}: ListProps & { readonly languages: readonly LanguageRecord[] }) {
  return (
    <CheckList
      data={languages}
      activeItems={useActiveValues(activeFilters, 'languages')}
      onPress={onPress as ListInnerProps['onPress']}
    />
  );
}

/** Seconds, both ends included. */
const LENGTHS = [
  ['180-360', 'discover.duration.options.3to6'],
  ['360-720', 'discover.duration.options.6to12'],
  ['720-1080', 'discover.duration.options.12to18'],
  ['1081', 'discover.duration.options.18plus'],
] as const;

/**
 * The values are ranges in seconds: "180-360" is three to six minutes. A talk of exactly 360
 * seconds fits both the first range and the second. The last value has no upper end and begins one
 * second past the 1080 at which the third one stops.
 */
function Duration({ activeFilters, onPress }: ListProps) {
  return (
    <CheckList
      data={useRows(LENGTHS)}
      activeItems={useActiveValues(activeFilters, 'duration')}
      onPress={onPress as ListInnerProps['onPress']}
      selectionMode="multiple"
    />
  );
}

/**
 * A sort order without a label here is a compile error.
 */
const SORT_ORDERS = {
  newest: 'discover.sortOrder.options.newest',
  oldest: 'discover.sortOrder.options.oldest',
} as const satisfies Record<SortOrder, TextKey>;
/**
 * The entries keep the order in which the keys are written, so the newest stands first in the
 * list.
 */
const SORT_ROWS = Object.entries(SORT_ORDERS);

/**
 * An order is in force at any time, so the list gets a single value in place of a set of active
 * items.
 */
function Sort({ activeSortOrder, onPress }: Pick<ListProps, 'onPress'> & { readonly activeSortOrder: SortOrder }) {
  return <CheckList data={useRows(SORT_ROWS)} value={activeSortOrder} onPress={onPress as ListInnerProps['onPress']} />;
}

/**
 * Labels are translated at each render and follow a change of language, while the values stay
 * fixed. The price is a new array each time.
 */
function useRows(rows: typeof LENGTHS | typeof SORT_ROWS): readonly FilterRow[] {
  const t = useTranslate();
  return rows.map(([value, label]) => ({ value, label: t(label) }));
}

/**
 * Gives the same array for as long as the filters and the type are the same, so the lists see a
 * new one only after a change. Filtering by type comes first, because ids are not unique across
 * types.
 */
const useActiveValues = (filters: readonly ActiveFilter[], type: FilterType) =>
  useMemo(() => pluckValues(filterByType(filters, type)), [filters, type]);

function SectionTitle({ title, isFurther = false }: { readonly title: string; readonly isFurther?: boolean }) {
  const borderColor = useRouteAppTheme() === 'light' ? colors.white3 : colors.black3;
  return (
    <View style={[styles.section, { borderColor }, isFurther && styles.further]}>
      <Typography type="h4" weight="semibold" accessibilityRole="header">
        {title}
      </Typography>
    </View>
  );
}

/**
 * Without a sort order the newest is taken as active, and without a callback for sorting such taps
 * do nothing.
 */
function FilterSheet({
  headerTitle,
  filterType,
  activeFilters,
  activeSortOrder = 'newest',
  visible,
  onPressDone,
  onPressItemFilter,
  onPressItemSort = () => {},
  languages,
  popularTopics,
  topicTags,
}: Props) {
  const t = useTranslate();
  const shared = { activeFilters, onPress: onPressItemFilter };
  // The title goes both to the sheet itself and to the visible header. At most one of the four
  // conditions holds, and without a type the sheet has its header alone.
  return (
    <Sheet isOpen={visible} title={t(headerTitle)} isSideways slideMs={250} isKept style={styles.inFront}>
      <ScreenTemplate testID="FilterList" background forceSafeAreaTop>
        <SheetHeader
          title={t(headerTitle)}
          titleLook={{ quiet: true }}
          done={t('common.done')}
          doneLook={{ weight: 'semibold' }}
          onPressDone={onPressDone}
          gutter={GUTTER_HORIZONTAL}
          style={styles.header}
          doneTestID="FilterList_Done"
        />
        {filterType === 'topics' && <Topics {...shared} popularTopics={popularTopics} topicTags={topicTags} />}
        {filterType === 'languages' && <Languages {...shared} languages={languages} />}
        {filterType === 'duration' && <Duration {...shared} />}
        {filterType === 'sortOrder' && <Sort activeSortOrder={activeSortOrder} onPress={onPressItemSort} />}
      </ScreenTemplate>
    </Sheet>
  );
}

/** The sheet in which talks are narrowed down and put in order. It reports taps; what they mean is its screen's matter. */
export const FilterList = Object.assign(memo(withTopicsObservable(withAppLanguages(FilterSheet))), {
  Topics,
  Languages,
  Duration,
  Sort,
});

const styles = StyleSheet.create({
  inFront: { zIndex: 1 },
  header: { height: 56 },
  section: { paddingHorizontal: GUTTER_HORIZONTAL, paddingVertical: 14, borderBottomWidth: 1 },
  further: { marginTop: 30 },
});
