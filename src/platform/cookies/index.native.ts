/*
 * Has React Native's networking module clear the cookies and waits for its callback, whatever that
 * says about there having been some. Without the module or the method it finishes at once.
 */
import { type TurboModule, TurboModuleRegistry } from 'react-native';
import type { Cookies } from './types';

interface Networking extends TurboModule {
  clearCookies?(done: (hadCookies: boolean) => void): void;
}

export const cookies: Cookies = {
  async clear() {
    try {
      const networking = TurboModuleRegistry.get<Networking>('Networking');
      if (networking?.clearCookies) await new Promise<unknown>((resolve) => networking.clearCookies?.(resolve));
    } catch {
      // A device without such an operation keeps its cookies.
    }
  },
};
