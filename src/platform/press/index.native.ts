import type { Press } from './types';

/** The gesture library takes the touch away from the button by itself. */
export const press: Press = { cancel: () => {} };
