import { page } from '../page';
import type { UncaughtErrorHandler, UncaughtErrors } from './types';

let current: UncaughtErrorHandler | undefined;

// Not "unhandledrejection": a handler that rejects would be called for its own failure, for ever.
function listen({ error, message }: ErrorEvent): void {
  // The browser's own complaints come as a message without a thrown value.
  const isThrown = (error ?? null) !== null || /^uncaught/i.test(message);
  void current?.(isThrown ? error : new Error(message), false);
}

export const uncaughtErrors: UncaughtErrors = {
  handle(handler) {
    if (!current) page?.addEventListener('error', listen);
    current = handler;
  },
};
