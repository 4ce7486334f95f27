import { overrideOf, recordCall } from '../testConsole';
import { pageAddress } from './pageAddress';
import type { StoreVersion } from './types';

/** A page has no store: `?storeUpdate=true` in its address says that there is something newer. */
export const storeVersion = {
  async isUpdateNeeded(applicationId) {
    recordCall('storeVersion', 'isUpdateNeeded', [applicationId]);
    return overrideOf('storeUpdate') === 'true';
  },
  pageAddress,
} satisfies StoreVersion;
