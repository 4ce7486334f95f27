/*
 * Puts a FlatList into the shape shared by the Library's pages: cards with lines between them, a
 * pull to refresh and optional header, footer and empty content. Each item is drawn by a memoised
 * Row, which calls the caller's renderCard inside an error boundary. The refreshing state and its
 * handler both come from the refresh prop.
 */
import { memo, type ReactElement, type ReactNode, useCallback } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { useLocaleVersion } from '@/i18n/LocaleProvider';
import { RefreshControl } from '@/platform/refreshControl';
import { scrolling } from '@/platform/scrolling';
import { ErrorBoundary } from '@/ui/ErrorBoundary';
import { Hr } from './Hr';
import type { LibraryRefresh } from './useLibraryRefresh';

interface Props<T> {
  readonly data: readonly T[];
  /**
   * Has to be unique within the list; it gets the index for data that may hold the same item
   * twice.
   */
  readonly keyOf: (item: T, index: number) => string;
  /** Keep it the same from drawing to drawing: rows whose item stays are then left alone. */
  readonly renderCard: (item: T, index: number) => ReactNode;
  readonly refresh: LibraryRefresh;
  readonly header?: ReactElement | null;
  readonly footer?: ReactElement | null;
  readonly empty?: ReactElement | null;
  /** Above and below the line between two rows. */
  readonly gap?: number;
  readonly onEndReached?: () => void;
  readonly testID: string;
}

/** A list of cards in the Library, which a pull refreshes. */
export function LibraryList<T>({
  data,
  keyOf,
  renderCard,
  refresh,
  header,
  footer,
  empty,
  gap = 8,
  onEndReached,
  testID,
}: Props<T>) {
  const localeVersion = useLocaleVersion();
  // Minus one for an empty list, which matches no row.
  const last = data.length - 1;
  // Growing from 10 rows to 12 moves last from 9 to 11 and renews this function. Row is memoised,
  // so of the old rows just row 9 is drawn again, to swap its end space for a line.
  const renderItem = useCallback(
    ({ item, index }: { readonly item: T; readonly index: number }) => (
      <Row item={item} index={index} isLast={index === last} gap={gap} renderCard={renderCard as never} />
    ),
    [last, gap, renderCard],
  );
  // An empty list lets its content grow to the full height. The end counts as reached a fifth of a
  // visible length before it.
  return (
    <View style={styles.frame}>
      <FlatList
        {...PACE}
        ref={scrolling.wantSidewaysDrags}
        testID={testID}
        data={data}
        keyExtractor={keyOf}
        renderItem={renderItem}
        extraData={localeVersion}
        ListHeaderComponent={header}
        ListFooterComponent={footer}
        ListEmptyComponent={empty}
        contentContainerStyle={data.length === 0 && styles.grow}
        showsVerticalScrollIndicator={false}
        refreshControl={<RefreshControl refreshing={refresh.refreshing} onRefresh={refresh.onRefresh} />}
        onEndReached={onEndReached}
        onEndReachedThreshold={0.2}
      />
    </View>
  );
}

/** Few at a time and not far ahead: the list stays under the finger on a slow phone too. */
const PACE = { initialNumToRender: 6, windowSize: 5, maxToRenderPerBatch: 1, updateCellsBatchingPeriod: 16 };

interface RowProps {
  readonly item: unknown;
  readonly index: number;
  readonly isLast: boolean;
  readonly gap: number;
  readonly renderCard: (item: unknown, index: number) => ReactNode;
}

/**
 * Props are compared shallowly, so an item changed in place would not be redrawn. The boundary
 * stands around each row: a card that throws takes down its own row and leaves the rest of the
 * list.
 */
const Row = memo(function Row({ item, index, isLast, gap, renderCard }: RowProps) {
  return (
    <ErrorBoundary>
      {renderCard(item, index)}
      {isLast ? <View style={styles.end} /> : <Hr style={{ marginVertical: gap }} />}
    </ErrorBoundary>
  );
});

const styles = StyleSheet.create({
  frame: { flex: 1, marginTop: 12 },
  grow: { flexGrow: 1 },
  end: { height: 48 },
});
