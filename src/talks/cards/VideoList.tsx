/**
 * Talks in a list or in a sideways ribbon. The cards of this folder read the catalogue and the user's stores, so they
 * stand above the rest of the kit: screens use them, no other part of the kit does.
 */
import {
  type ComponentType,
  memo,
  type ReactElement,
  type Ref,
  useCallback,
  useEffect,
  useMemo,
  useState,
} from 'react';
import { FlatList, type FlatListProps, StyleSheet, View, type ViewStyle } from 'react-native';
import type { VideoRecord } from '@/data/queries/videos';
import { toAppUpperCase } from '@/i18n/upperCase';
import { RefreshControl } from '@/platform/refreshControl';
import { ribbon } from '@/platform/ribbon';
import { ErrorBoundary } from '@/ui/ErrorBoundary';
import { LoadingIndicator } from '@/ui/form/LoadingIndicator';
import {
  APP_HEIGHT,
  APP_WIDTH,
  GUTTER_HORIZONTAL,
  GUTTER_HORIZONTAL_SMALL,
  GUTTER_VERTICAL,
  GUTTER_VERTICAL_SMALL,
  SNAP_INTERVAL,
  SNAP_INTERVAL_SMALL_THUMB,
  THUMB_WIDTH,
} from '@/ui/metrics';
import { Typography } from '@/ui/Typography';
import type { AppTheme } from '@/ui/theme';
import { ContentListThumbItemVideo } from './ContentListThumbItemVideo';
import { idOf, itemKey } from './card';
import type { ListName } from './filters';
import { ListSeparator } from './ListSeparator';
import { useCardsAhead } from './useCardsAhead';
import { VideoListEmpty, type VideoListEmptyProps } from './VideoListEmpty';

export { FILTERS_ENUM } from './filters';

/** What the list gives the component that draws an item; `renderingItemProps` come on top. */
export interface VideoListItemProps<T = unknown> {
  readonly id: string;
  readonly item: T;
  readonly appTheme: AppTheme | '';
  /** Drawn as in a ribbon: the picture above the text. */
  readonly sideBySide: boolean;
  readonly index: number;
  readonly onPress?: unknown;
  readonly wrapperStyle?: ViewStyle;
  readonly listName?: ListName;
  readonly showVocariBadge: boolean;
}

type ListProps<T> = Omit<
  FlatListProps<T>,
  | 'data'
  | 'ListHeaderComponent'
  | 'renderItem'
  | 'keyExtractor'
  | 'getItemLayout'
  | 'onRefresh'
  | 'refreshing'
  | 'horizontal'
  | 'style'
>;

type Talks = readonly (VideoRecord | string)[] | null | undefined;

export interface VideoListProps<T> extends ListProps<T>, VideoListEmptyProps {
  /** Talks, ids of talks, or whatever `renderingComponent` draws. */
  readonly data?: readonly T[] | null;
  /** In place of the title: above a ribbon, as the first row of a list. */
  readonly ListHeaderComponent?: ReactElement | null;
  readonly horizontal?: boolean;
  /** A component that takes `VideoListItemProps`; the card of a talk unless given. */
  readonly renderingComponent?: ComponentType<never>;
  readonly renderingItemProps?: Readonly<Record<string, unknown>>;
  /** Handed to each item; a talk's card calls it with the talk, its index and its source. */
  // A method, so that a handler may name the type of the items that it knows.
  onPress?(item: never, index: number, source: string): void;
  readonly listName?: ListName;
  readonly showVocariBadge?: boolean;
  readonly appTheme?: AppTheme | '';
  readonly listTitle?: string;
  /** Vertical lists only, as the next two. */
  readonly separators?: boolean;
  readonly leadingSeparator?: boolean;
  readonly SeparatorComponent?: ComponentType;
  /** About how high a row is. Rows are measured; this says how many fill the first screen. */
  readonly estimatedItemSize?: number;
  /** How high every row is, its line counted in, where all are equally high: any row can be scrolled to at once. */
  readonly itemLength?: number;
  /** How high the header above such rows is. */
  readonly headerLength?: number;
  readonly onPullToRefresh?: () => void;
  readonly refreshing?: boolean;
  readonly loading?: boolean;
  readonly listEmptyComponent?: ReactElement | null;
  /** A narrow column of ribbon cards. */
  readonly verticalThumbs?: boolean;
  /**
   * What comes in above the rows in sight leaves them where they are, but at the very top. Each item may stand in the list
   * only once.
   */
  readonly keepsPlace?: boolean;
  /** Scrolls inside another scrolling view. */
  readonly nested?: boolean;
  readonly ref?: Ref<FlatList<T>>;
}

export function VideoList<T>({
  data,
  horizontal = false,
  renderingComponent = ContentListThumbItemVideo as ComponentType<never>,
  renderingItemProps,
  onPress,
  listName,
  showVocariBadge = false,
  appTheme = '',
  listTitle,
  ListHeaderComponent,
  separators = false,
  leadingSeparator = true,
  SeparatorComponent = ListSeparator,
  itemLength,
  headerLength = 0,
  estimatedItemSize = itemLength ?? 118,
  onPullToRefresh,
  loading = false,
  refreshing = loading,
  listEmptyComponent,
  verticalThumbs = false,
  keepsPlace = false,
  nested = false,
  testID,
  emptyMessage,
  emptyButtonLabel,
  onPressEmptyButton,
  ref,
  ...listProps
}: VideoListProps<T>) {
  const frameID = testID || 'VideoList';
  const isEmpty = !data?.length;
  const isSmall = Boolean(renderingItemProps?.smallThumb);
  const interval = isSmall ? SNAP_INTERVAL_SMALL_THUMB : SNAP_INTERVAL;

  const readAhead = useCardsAhead(
    !horizontal && renderingComponent === ContentListThumbItemVideo ? (data as Talks) : null,
  );
  const look = useMemo<Look>(
    () => ({
      readAhead,
      renderingComponent,
      renderingItemProps,
      SeparatorComponent: separators && !horizontal ? SeparatorComponent : undefined,
      leadingSeparator,
      horizontal,
      verticalThumbs,
      isSmall,
      appTheme,
      onPress,
      listName,
      showVocariBadge,
    }),
    [
      readAhead,
      renderingComponent,
      renderingItemProps,
      separators,
      leadingSeparator,
      SeparatorComponent,
      horizontal,
      verticalThumbs,
      isSmall,
      appTheme,
      onPress,
      listName,
      showVocariBadge,
    ],
  );
  const renderItem = useCallback(
    ({ item, index }: { readonly item: T; readonly index: number }) => <Row item={item} index={index} look={look} />,
    [look],
  );

  const title = listTitle ? (
    <Typography
      type="label1"
      weight="bold"
      accessibilityRole="header"
      style={styles.title}
      testID={`${testID ?? ''}_Title`}
    >
      {toAppUpperCase(listTitle)}
    </Typography>
  ) : null;
  const header = ListHeaderComponent ?? title;

  let empty = listEmptyComponent ?? null;
  if (loading) empty = horizontal ? null : <LoadingIndicator appTheme={appTheme} />;
  else if (!empty && !horizontal)
    empty = <VideoListEmpty {...{ emptyMessage, emptyButtonLabel, onPressEmptyButton }} />;

  const keyOf = keepsPlace ? idOf : itemKey;
  const [rowProps] = useState(() => ribbon.rows<T>(estimatedItemSize, keyOf));
  const orientationProps = useMemo(
    () =>
      horizontal
        ? {
            ...SIDEWAYS_PACE,
            horizontal: true as const,
            getItemLayout: layoutOf(interval),
            ...(!isEmpty && ribbon.list(interval, GUTTER_HORIZONTAL)),
          }
        : {
            ...VERTICAL_PACE,
            initialNumToRender: Math.ceil(APP_HEIGHT / estimatedItemSize),
            ...(itemLength ? { getItemLayout: layoutOf(itemLength, headerLength) } : rowProps),
            ...(keepsPlace && ribbon.keptPlace),
          },
    [horizontal, interval, isEmpty, estimatedItemSize, itemLength, headerLength, rowProps, keepsPlace],
  );

  return (
    <View style={[!horizontal && styles.fill, !horizontal && verticalThumbs && styles.column]} testID={frameID}>
      {horizontal && header}
      <FlatList
        {...listProps}
        {...orientationProps}
        ref={ref}
        data={data}
        renderItem={renderItem}
        keyExtractor={keyOf}
        extraData={appTheme}
        ListHeaderComponent={horizontal ? null : header}
        ListEmptyComponent={empty}
        contentContainerStyle={[
          !horizontal && (isEmpty ? styles.grow : ribbon.column),
          listProps.contentContainerStyle,
        ]}
        nestedScrollEnabled={nested}
        showsHorizontalScrollIndicator={false}
        showsVerticalScrollIndicator={false}
        refreshControl={
          onPullToRefresh && <RefreshControl refreshing={refreshing ?? false} onRefresh={onPullToRefresh} />
        }
      />
    </View>
  );
}
VideoList.displayName = 'VideoList';

const layoutOf =
  (length: number, start = 0) =>
  (_data: unknown, index: number) => ({ length, offset: start + length * index, index });

/** The cards in sight first: home has many ribbons, and most are never moved. */
const SIDEWAYS_PACE = {
  initialNumToRender: Math.ceil(APP_WIDTH / SNAP_INTERVAL),
  maxToRenderPerBatch: 2,
  windowSize: 5, // screens, as below
};

/** Few at a time and not far ahead: the list stays under the finger on a slow phone too. */
const VERTICAL_PACE = {
  windowSize: 4, // screens, the visible one in the middle
  maxToRenderPerBatch: 1,
  updateCellsBatchingPeriod: 16,
};

/** What the rows of a list have in common. */
interface Look {
  readonly readAhead: (index: number) => void;
  readonly renderingComponent: ComponentType<never>;
  readonly renderingItemProps?: Readonly<Record<string, unknown>>;
  readonly SeparatorComponent?: ComponentType;
  readonly leadingSeparator: boolean;
  readonly horizontal: boolean;
  readonly verticalThumbs: boolean;
  readonly isSmall: boolean;
  readonly appTheme: AppTheme | '';
  readonly onPress?: unknown;
  readonly listName?: ListName;
  readonly showVocariBadge: boolean;
}

interface RowProps {
  readonly item: unknown;
  readonly index: number;
  readonly look: Look;
}

/** The list draws all its rows anew whenever one comes or goes; those that stay cost nothing here. */
const Row = memo(function Row({ item, index, look }: RowProps) {
  const { readAhead, renderingComponent, SeparatorComponent, horizontal, verticalThumbs } = look;
  useEffect(() => readAhead(index), [readAhead, index]);
  if (!isComponent(renderingComponent)) {
    console.error('[VideoList] renderingComponent is invalid:', typeof renderingComponent, renderingComponent);
    return null;
  }
  if (item === null || item === undefined) return null;
  const Item = renderingComponent as unknown as ComponentType<VideoListItemProps>;
  return (
    <ErrorBoundary>
      {SeparatorComponent && look.leadingSeparator && index === 0 && <SeparatorComponent />}
      <Item
        id={idOf(item)}
        item={item}
        appTheme={look.appTheme}
        sideBySide={horizontal || verticalThumbs}
        index={index}
        onPress={look.onPress}
        wrapperStyle={spacing(index, look)}
        listName={look.listName}
        showVocariBadge={look.showVocariBadge}
        {...look.renderingItemProps}
      />
      {SeparatorComponent && <SeparatorComponent />}
    </ErrorBoundary>
  );
});

/** A function, a class, or what `memo` and the like make of one. */
const isComponent = (value: unknown) =>
  typeof value === 'function' || (typeof value === 'object' && value !== null && '$$typeof' in value);

function spacing(index: number, list: Pick<Look, 'horizontal' | 'verticalThumbs' | 'isSmall'>): ViewStyle | undefined {
  if (list.verticalThumbs) return list.horizontal ? undefined : styles.columnItem;
  if (!list.horizontal) return ribbon.row;
  if (index === 0) return list.isSmall ? styles.firstSmall : styles.first;
  return list.isSmall ? styles.small : styles.ribbonItem;
}

const ribbonItem: ViewStyle = {
  ...ribbon.item,
  marginBottom: GUTTER_VERTICAL_SMALL * 1.3,
  marginEnd: GUTTER_HORIZONTAL_SMALL,
};
/** What is left of an interval between the gaps, so that small cards too stand where the ribbon expects them. */
const SMALL_ITEM_WIDTH = SNAP_INTERVAL_SMALL_THUMB - 2 * GUTTER_HORIZONTAL_SMALL;

const styles = StyleSheet.create({
  fill: { flex: 1 },
  grow: { flexGrow: 1 },
  column: { width: THUMB_WIDTH },
  title: { marginStart: GUTTER_HORIZONTAL, marginBottom: GUTTER_VERTICAL_SMALL },
  ribbonItem,
  first: { ...ribbonItem, marginStart: GUTTER_HORIZONTAL },
  small: { ...ribbonItem, marginStart: GUTTER_HORIZONTAL_SMALL, width: SMALL_ITEM_WIDTH },
  firstSmall: { ...ribbonItem, marginStart: GUTTER_HORIZONTAL, width: SMALL_ITEM_WIDTH + GUTTER_HORIZONTAL_SMALL },
  columnItem: { marginBottom: GUTTER_VERTICAL, marginStart: GUTTER_HORIZONTAL },
});
