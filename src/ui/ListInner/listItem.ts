import type { ComponentType, ReactElement, ReactNode } from 'react';
import type { ImageSourcePropType } from 'react-native';
import { decodeHtmlEntities } from '../decodeHtmlEntities';

/** One entry of a list. Screens add fields of their own and get the entry back when it is pressed. */
export interface ListItemData {
  readonly label?: string;
  readonly title?: string;
  readonly text?: string;
  readonly value?: unknown;
  readonly id?: unknown;
  readonly key?: unknown;
  readonly listKey?: unknown;
  readonly testID?: string;
  /** A row that is there for its switch alone. */
  readonly isToggle?: boolean;
  /** A switch in a row that can be pressed as well. */
  readonly isToggleItem?: boolean;
  readonly isEnabled?: boolean;
  readonly isCheck?: boolean;
  readonly isChecked?: boolean;
  readonly listItemDouble?: boolean;
  readonly listItemNewSection?: boolean;
  readonly icon?: ImageSourcePropType;
  readonly iconComponent?: ComponentType<{ readonly color?: string; readonly isListItem?: boolean }>;
  readonly note?: ReactNode;
  readonly showArrow?: boolean;
  readonly path?: string;
  readonly externalPath?: string;
}

/** An entry, or something ready to be drawn between the rows. */
export type ListEntry<T extends ListItemData = ListItemData> = T | ReactElement;

export interface ListChoice {
  /** Every entry can be checked. */
  readonly isCheck?: boolean;
  /** Keys or values of the checked entries. */
  readonly activeItems?: readonly unknown[];
  readonly value?: unknown;
  /** Matches an entry's key as well as its value. */
  readonly defaultValue?: unknown;
}

export function listItemKeyExtractor({ listKey, id, key, label, value }: ListItemData): unknown {
  return listKey || id || key || label || value || '';
}

export function listItemValueExtractor({ value, id, key }: ListItemData): unknown {
  return value || id || key || '';
}

const isGiven = (value: unknown) => value !== undefined && value !== null;

export function isItemChecked(item: ListItemData, { isCheck, activeItems, value, defaultValue }: ListChoice): boolean {
  if (!isCheck && !item.isCheck) return false;
  if (item.isChecked) return true;
  const itemKey = listItemKeyExtractor(item);
  const itemValue = listItemValueExtractor(item);
  if (activeItems?.includes(itemKey) || activeItems?.includes(itemValue)) return true;
  if (isGiven(value) && String(value) === String(itemValue)) return true;
  return isGiven(defaultValue) && [itemValue, itemKey].some((own) => String(own) === String(defaultValue));
}

/** The label before, in and after the first place where it holds the searched text, whatever the case. */
export function splitHighlight(source: string, highlight: string): readonly [string, string, string] | undefined {
  if (!highlight) return undefined;
  const label = decodeHtmlEntities(source);
  const match = new RegExp(highlight.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&'), 'i').exec(label);
  if (!match) return undefined;
  const end = match.index + match[0].length;
  return [label.slice(0, match.index), match[0], label.slice(end)];
}
