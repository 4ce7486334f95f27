import { I18nManager } from 'react-native';
import { restart } from '../restart';
import type { LayoutDirection } from './types';

// As in a browser, left stays left in every language: only start and end turn round.
I18nManager.swapLeftAndRightInRTL(false);

export const layoutDirection: LayoutDirection = {
  isRtl: () => I18nManager.isRTL,
  async force(direction) {
    // Both, or a device set to Arabic would stay right to left with an English app. The device keeps them itself.
    I18nManager.forceRTL(direction === 'rtl');
    I18nManager.allowRTL(direction === 'rtl');
  },
  restart: () => void restart('layout direction'),
};
