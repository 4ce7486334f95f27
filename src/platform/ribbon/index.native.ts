import type { Ribbon, RowsProps } from './types';

export const ribbon = {
  list: (interval, _gutter) => ({ snapToInterval: interval, snapToAlignment: 'start', decelerationRate: 0.995 }),
  item: {},
  rows: <T>(_estimatedHeight: number, _keyOf: (row: T, index: number) => string): RowsProps<T> => ({}),
  keptPlace: { maintainVisibleContentPosition: { minIndexForVisible: 0, autoscrollToTopThreshold: 0 } },
  row: {},
  column: {},
} satisfies Ribbon;
