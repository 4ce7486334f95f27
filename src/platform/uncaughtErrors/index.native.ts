import type { UncaughtErrors } from './types';

/** React Native's own; it has no import path. */
declare const ErrorUtils: {
  setGlobalHandler(handler: (thrown: unknown, isFatal?: boolean) => void): void;
};

export const uncaughtErrors: UncaughtErrors = {
  handle(handler) {
    if (__DEV__) return;
    ErrorUtils.setGlobalHandler((thrown, isFatal = false) => void handler(thrown, isFatal));
  },
};
