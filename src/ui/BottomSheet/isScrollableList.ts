import { isValidElement } from 'react';
import { FlatList, SectionList, VirtualizedList } from 'react-native';

const LIST_TYPES: readonly unknown[] = [FlatList, SectionList, VirtualizedList];
const LIST_NAMES = ['FlatList', 'SectionList', 'VirtualizedList'];

/** Whether an element scrolls by itself as a list. Wrapped lists are known by name, which a minified build may lack. */
export function isScrollableList(element: unknown): boolean {
  if (!isValidElement(element)) return false;
  if (LIST_TYPES.includes(element.type)) return true;
  if (typeof element.type === 'string') return false;
  const type = element.type as { readonly displayName?: string; readonly name?: string };
  const name = type.displayName || type.name || '';
  return LIST_NAMES.some((listName) => name.includes(listName));
}
