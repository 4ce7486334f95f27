import VersionCheck from 'react-native-version-check';
import { pageAddress } from './pageAddress';
import type { StoreVersion } from './types';

export const storeVersion = {
  async isUpdateNeeded(packageName) {
    const answer = await VersionCheck.needUpdate({ provider: 'playStore', packageName });
    return answer?.isNeeded ?? false;
  },
  pageAddress,
} satisfies StoreVersion;
