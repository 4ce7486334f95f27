import type { Scrolling } from './types';

export const scrolling: Scrolling = { wantDownwardDrags: () => {}, wantSidewaysDrags: () => {}, leftEnd: () => 0 };
