/*
 * Catches the handler that ExceptionHandler registers with the platform and calls it with thrown
 * values of several kinds. Each must lead to one fatal report and then to a rejection.
 */
import { beforeEach, expect, test, vi } from 'vitest';

/**
 * This placeholder resolves, so the test fails unless `init` has put a real handler in its place.
 */
const platform = vi.hoisted(() => ({ handler: async (_thrown: unknown, _isFatal: boolean) => {} }));
vi.mock('@/platform/uncaughtErrors', () => ({
  uncaughtErrors: {
    handle: (handler: typeof platform.handler) => {
      platform.handler = handler;
    },
  },
}));

import { ErrorTracker } from './errorTracker/ErrorTracker';
import { ExceptionHandler } from './exceptionHandler';

/**
 * The spy keeps reports from reaching the real tracker.
 */
const logError = vi.spyOn(ErrorTracker, 'logError').mockReturnValue();
beforeEach(() => logError.mockClear());

test.each([
  ['a text', 'oh', { errorType: 'string', errorMessage: '"oh"', errorAsString: '"oh"' }],
  [
    'a response',
    { status: 401, headers: { Cookie: 'c' } },
    { errorKeys: ['status', 'headers'], errorMessage: '{"status":401,"headers":"[redacted]"}' },
  ],
  [
    'nothing',
    undefined,
    {
      errorKeys: ['noKeys'],
      errorAsString: '',
      errorMessage: expect.stringMatching(/^Error is undefined! \(isFatal=true/),
    },
  ],
  ['an error', new TypeError('broken'), { errorMessage: 'broken', errorType: 'object' }],
])('%s that nobody caught is reported and goes on', async (_, thrown, context) => {
  ExceptionHandler.init();
  // Even a thrown text or undefined has to come out as an Error.
  await expect(platform.handler(thrown, true)).rejects.toBeInstanceOf(Error);
  expect(logError).toHaveBeenCalledExactlyOnceWith(expect.any(Error), {
    context: expect.objectContaining({ severity: 'fatal', ...context }),
  });
});
