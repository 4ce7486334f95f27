import type { UncaughtErrors } from './types';

type Handler = (thrown: unknown, isFatal?: boolean) => void;

/** React Native's own; it has no import path. */
declare const ErrorUtils: { getGlobalHandler(): Handler; setGlobalHandler(handler: Handler): void };

const platform = ErrorUtils.getGlobalHandler();

export const uncaughtErrors: UncaughtErrors = {
  handle(handler) {
    if (__DEV__) return;
    // The handler rejects with what it has reported; only then the system ends the app.
    ErrorUtils.setGlobalHandler((thrown, isFatal = false) => {
      handler(thrown, isFatal).catch((error) => platform(error, isFatal));
    });
  },
};
