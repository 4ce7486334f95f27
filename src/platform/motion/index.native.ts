import type { Motion } from './types';

/** A device shortens all movements by itself. */
export const motion: Motion = { isReduced: () => false };
