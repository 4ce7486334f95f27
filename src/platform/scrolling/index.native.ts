import type { Scrolling } from './types';

export const scrolling: Scrolling = { wantDownwardDrags: () => {}, leftEnd: () => 0 };
