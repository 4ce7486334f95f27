import type { ScrollSnap } from './types';

export const scrollSnap = {
  list: (interval, _gutter) => ({ snapToInterval: interval, snapToAlignment: 'start', decelerationRate: 0.995 }),
  item: {},
} satisfies ScrollSnap;
