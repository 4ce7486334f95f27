import type { Ribbon } from './types';

export const ribbon = {
  list: (interval, _gutter) => ({ snapToInterval: interval, snapToAlignment: 'start', decelerationRate: 0.995 }),
  item: {},
  row: {},
} satisfies Ribbon;
