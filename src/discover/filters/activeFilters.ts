import { t } from '@/i18n/t';

export const FILTER_TYPES = ['topics', 'languages', 'duration'] as const;
export type FilterType = (typeof FILTER_TYPES)[number];

/** One choice that narrows the archive. Type and value name it together: ids of topics and languages can be equal. */
export interface ActiveFilter {
  readonly type: FilterType;
  /** The id of a topic or a language, or a range of seconds. */
  readonly value: string;
  /** In the language of the interface at the moment of reading, where that can be known. */
  readonly label: string;
  /** Languages only, like the next. */
  readonly originalCode?: string;
  /** As it stood in the list when it was chosen. */
  readonly originalLabel?: string;
}

/** A row of one of the lists. */
export interface FilterRow {
  readonly value: string;
  readonly label: string;
  readonly code?: string;
}

export const filterByType = <F extends { readonly type: string }>(filters: readonly F[], type: string): F[] =>
  filters.filter((filter) => filter.type === type);

export const pluckValues = <V>(entries: readonly { readonly value: V }[]): V[] => entries.map(({ value }) => value);

type Identity = Pick<ActiveFilter, 'type' | 'value'>;

export const isSameFilter = (a: Identity, b: Identity): boolean => a.type === b.type && a.value === b.value;

export const withoutFilter = (filters: readonly ActiveFilter[], filter: Identity): readonly ActiveFilter[] =>
  filters.filter((other) => !isSameFilter(other, filter));

/** A press on a row: takes the filter away where it was chosen, else adds it. There is one language at most. */
export function toggleFilter(filters: readonly ActiveFilter[], type: FilterType, row: FilterRow) {
  const isChosen = filters.some((filter) => isSameFilter(filter, { type, value: row.value }));
  const others = type === 'languages' ? filters.filter((filter) => filter.type !== type) : filters;
  return {
    isAdded: !isChosen,
    filters: isChosen ? withoutFilter(others, { type, value: row.value }) : [...others, toActiveFilter(type, row)],
  };
}

function toActiveFilter(type: FilterType, { value, label, code }: FilterRow): ActiveFilter {
  if (type !== 'languages') return { type, value, label };
  return {
    type,
    value,
    originalCode: code,
    originalLabel: label,
    get label() {
      return t(`appLanguage.${code}`, undefined, label);
    },
  };
}
