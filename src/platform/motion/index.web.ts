import { page } from '../page';
import type { Motion } from './types';

/** "reduced" keeps the pages still for tests, which look at where they lead and not at the way there. */
const TEST_KEY = 'platform.motion';

export const motion: Motion = {
  isReduced: () =>
    page?.localStorage.getItem(TEST_KEY) === 'reduced' ||
    page?.matchMedia('(prefers-reduced-motion: reduce)').matches === true,
};
