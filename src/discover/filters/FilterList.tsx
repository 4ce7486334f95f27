import { memo, useLayoutEffect, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Reanimated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import type { LanguageRecord } from '@/data/queries/languages';
import type { TopicTagRecord } from '@/data/queries/topics';
import { useTranslate } from '@/i18n/LocaleProvider';
import type { TextKey } from '@/i18n/textKeys';
import { colors } from '@/ui/colors';
import { fillParent } from '@/ui/fillParent';
import { ListInner, type ListInnerProps } from '@/ui/ListInner/ListInner';
import { APP_HEIGHT, APP_WIDTH, GUTTER_HORIZONTAL } from '@/ui/metrics';
import { ScreenTemplate } from '@/ui/ScreenTemplate';
import { Touchable } from '@/ui/Touchable';
import { Typography } from '@/ui/Typography';
import { useRouteAppTheme } from '@/ui/theme';
import { type ActiveFilter, type FilterRow, type FilterType, filterByType, pluckValues } from './activeFilters';
import { type AppLanguagesProps, withAppLanguages } from './withAppLanguages';
import { type TopicsProps, withTopicsObservable } from './withTopicsObservable';

export type SortOrder = 'newest' | 'oldest';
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

const SLIDE_MS = 250;
const WAY_OUT = Math.max(APP_HEIGHT, APP_WIDTH);
const HEADER_HEIGHT = 56;
const LARGEST_TEXT = 1.4; // title and "Done" share the width of a small phone

const itemProps = { insetHorizontal: GUTTER_HORIZONTAL };
const CheckList = (props: ListInnerProps) => <ListInner isCheck itemProps={itemProps} {...props} />;

function Topics({
  activeFilters,
  onPress,
  popularTopics,
  topicTags,
}: ListProps & { readonly popularTopics: readonly TopicTagRecord[]; readonly topicTags: readonly TopicTagRecord[] }) {
  const t = useTranslate();
  const [popularTitle, allTitle] = [t('discover.popularTopics'), t('discover.allTopics')];
  const data = useMemo(
    () => [
      <SectionTitle key="popular" title={popularTitle} />,
      ...popularTopics,
      <SectionTitle key="all" title={allTitle} isFurther />,
      ...topicTags,
    ],
    [popularTopics, topicTags, popularTitle, allTitle],
  );
  return (
    <CheckList
      data={data}
      activeItems={useActiveValues(activeFilters, 'topics')}
      onPress={onPress as ListInnerProps['onPress']}
      selectionMode="multiple"
    />
  );
}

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

const SORT_ORDERS = [
  ['newest', 'discover.sortOrder.options.newest'],
  ['oldest', 'discover.sortOrder.options.oldest'],
] as const;

function Sort({ activeSortOrder, onPress }: Pick<ListProps, 'onPress'> & { readonly activeSortOrder: SortOrder }) {
  return (
    <CheckList data={useRows(SORT_ORDERS)} value={activeSortOrder} onPress={onPress as ListInnerProps['onPress']} />
  );
}

function useRows(rows: typeof LENGTHS | typeof SORT_ORDERS): readonly FilterRow[] {
  const t = useTranslate();
  return rows.map(([value, label]) => ({ value, label: t(label) }));
}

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

/** Slides in from the side and out again. Out of sight it takes no room, no focus and no reader's attention. */
function useSlide(visible: boolean) {
  const away = useSharedValue(1);
  const [isShown, setShown] = useState(visible);
  if (visible && !isShown) setShown(true);
  useLayoutEffect(() => {
    away.value = withTiming(visible ? 0 : 1, { duration: SLIDE_MS }, (isFinished) => {
      'worklet';
      if (isFinished && !visible) scheduleOnRN(setShown, false);
    });
  }, [visible, away]);
  const place = useAnimatedStyle(() => ({ transform: [{ translateX: away.value * WAY_OUT }] }));
  return { place, isShown };
}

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
  const { place, isShown } = useSlide(visible);
  const shared = { activeFilters, onPress: onPressItemFilter };
  return (
    <Reanimated.View style={[styles.sheet, place, !isShown && styles.gone]} pointerEvents={visible ? 'auto' : 'none'}>
      <ScreenTemplate testID="FilterList" background forceSafeAreaTop>
        <View style={styles.header}>
          <Typography type="body1" quiet maxFontSizeMultiplier={LARGEST_TEXT} accessibilityRole="header">
            {t(headerTitle)}
          </Typography>
          <Touchable onPress={onPressDone} hitSlop={10} style={styles.done} testID="FilterList_Done">
            <Typography type="body1" weight="semibold" maxFontSizeMultiplier={LARGEST_TEXT}>
              {t('common.done')}
            </Typography>
          </Touchable>
        </View>
        {filterType === 'topics' && <Topics {...shared} popularTopics={popularTopics} topicTags={topicTags} />}
        {filterType === 'languages' && <Languages {...shared} languages={languages} />}
        {filterType === 'duration' && <Duration {...shared} />}
        {filterType === 'sortOrder' && <Sort activeSortOrder={activeSortOrder} onPress={onPressItemSort} />}
      </ScreenTemplate>
    </Reanimated.View>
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
  sheet: { ...fillParent, zIndex: 1 },
  gone: { display: 'none' },
  header: { height: HEADER_HEIGHT, alignItems: 'center', justifyContent: 'center' },
  done: { position: 'absolute', end: GUTTER_HORIZONTAL },
  section: { paddingHorizontal: GUTTER_HORIZONTAL, paddingVertical: 14, borderBottomWidth: 1 },
  further: { marginTop: 30 },
});
