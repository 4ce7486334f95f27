import type { Press } from './types';

export const press: Press = {
  /** The gesture library takes the touch away from the button by itself. */
  cancel: () => {},
  reach: (hitSlop) => ({ hitSlop }),
};
