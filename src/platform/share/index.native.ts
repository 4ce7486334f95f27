import { Share as Device } from 'react-native';
import type { Share } from './types';

export const share: Share = {
  async share(text) {
    try {
      const result = await Device.share({ message: text });
      if (result.action === Device.dismissedAction) return { outcome: 'dismissed' };
      if (result.action !== Device.sharedAction) return { outcome: 'notShared' };
      return { outcome: 'shared', message: result.activityType ?? '' };
    } catch (error) {
      return { outcome: 'failed', message: error instanceof Error ? error.message : String(error) };
    }
  },
};
