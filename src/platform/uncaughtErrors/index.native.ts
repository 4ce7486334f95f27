import type { UncaughtErrors } from './types';

/** React Native's own; it has no import path. */
declare const ErrorUtils: { setGlobalHandler(handler: (thrown: unknown, isFatal?: boolean) => void): void };

export const uncaughtErrors: UncaughtErrors = {
  handle(handler) {
    if (__DEV__) return;
    // In place of React Native's own, which would end the app, and what plays with it.
    ErrorUtils.setGlobalHandler((thrown, isFatal = false) => {
      handler(thrown, isFatal).catch(() => {}); // rejects with what it has reported
    });
  },
};
