import { isValidElement, type ReactElement, type Ref, useCallback, useMemo, useRef } from 'react';
import { FlatList, type FlatListProps, StyleSheet, View } from 'react-native';
import { GUTTER_HORIZONTAL } from '../metrics';
import { globalStyles } from '../styles';
import { ListItemRow, type ListItemRowProps } from './ListItemRow';
import { isItemChecked, type ListChoice, type ListEntry, type ListItemData, listItemKeyExtractor } from './listItem';

export { type ListEntry, type ListItemData, listItemKeyExtractor, listItemValueExtractor } from './listItem';
export { ToggleAnimated } from './ToggleAnimated';

type RowProps<T extends ListItemData> = Partial<Omit<ListItemRowProps<T>, 'item' | 'index'>>;
type ListProps<T extends ListItemData> = Partial<Omit<FlatListProps<ListEntry<T>>, 'data' | 'testID' | 'renderItem'>>;

export interface ListInnerProps<T extends ListItemData = ListItemData>
  extends ListChoice,
    ListProps<T>,
    Pick<RowProps<T>, 'onPress' | 'onValueChange' | 'appTheme'> {
  readonly data?: readonly ListEntry<T>[];
  /** For every row, over what the list itself was given. */
  readonly itemProps?: RowProps<T>;
  readonly listFooter?: ReactElement;
  readonly listTestID?: string;
  /** For every row that has none of its own. */
  readonly testID?: string;
  /** Whether rows that can be checked exclude each other. */
  readonly selectionMode?: 'single' | 'multiple';
  readonly ref?: Ref<FlatList<ListEntry<T>>>;
}

function areEqual(a: object, b: object): boolean {
  const keys = Object.keys(a);
  return (
    keys.length === Object.keys(b).length &&
    keys.every((key) => key in b && Object.is(Reflect.get(a, key), Reflect.get(b, key)))
  );
}

/** The record of an earlier drawing while nothing in it differs, so that rows are not built anew. */
function useKept<R extends object>(record: R): R {
  const kept = useRef(record);
  if (!areEqual(kept.current, record)) kept.current = record;
  return kept.current;
}

/** The list of a settings page: rows with a label and, at their end, a switch, a note, a check mark or a chevron. */
export function ListInner<T extends ListItemData = ListItemData>({
  data,
  isCheck = false,
  itemProps,
  listFooter,
  activeItems,
  value,
  defaultValue,
  listTestID,
  testID,
  selectionMode = 'single',
  ref,
  ...others
}: ListInnerProps<T>) {
  const shared = useKept(others);
  const extraData = useMemo(() => ({ activeItems }), [activeItems]);

  const renderItem = useCallback(
    ({ item, index }: { readonly item: ListEntry<T>; readonly index: number }) => {
      if (isValidElement(item)) return item;
      const entry = item as T;
      const { style: _listStyle, ...rowProps } = shared;
      return (
        <ListItemRow
          {...rowProps}
          {...itemProps}
          testID={entry.testID || itemProps?.testID || testID}
          item={entry}
          index={index}
          isCheck={isCheck || entry.isCheck}
          isChecked={isItemChecked(entry, { isCheck, activeItems, value, defaultValue })}
          selectionMode={selectionMode}
        />
      );
    },
    [isCheck, activeItems, value, defaultValue, itemProps, testID, selectionMode, shared],
  );

  return (
    <FlatList
      ref={ref}
      scrollEnabled
      keyExtractor={keyOf}
      style={globalStyles.screen}
      data={data}
      extraData={extraData}
      initialNumToRender={30}
      renderItem={renderItem}
      ListFooterComponent={listFooter && <View style={styles.footer}>{listFooter}</View>}
      testID={listTestID}
      {...shared}
    />
  );
}

function keyOf(item: ListEntry, index: number): string {
  return isValidElement(item) ? `element_${index}` : String(listItemKeyExtractor(item as ListItemData));
}

const styles = StyleSheet.create({
  footer: { marginHorizontal: GUTTER_HORIZONTAL, marginVertical: GUTTER_HORIZONTAL + 6 },
});
