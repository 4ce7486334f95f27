/*
 * Runs sign-out cleanups on a fake clock and checks what is done, what is abandoned and what is
 * reported. The hand-made steps write to `done` and the mocked ErrorTracker.logError to
 * `reported`, so order and messages compare as plain lists; both are emptied before each test. The
 * last test takes a real cleanup from buildSignOutCleanups and runs it against a test database and
 * the shared query client.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { openTestDatabase } from '@/data/database/testDatabase';
import { queryClient } from '@/data/queries/client';
import { SendActivityError } from './activity';
import { buildSignOutCleanups, runSignOutCleanups, type SignOutCleanup } from './signOut';

const reported: string[] = [];
let done: string[] = [];

beforeEach(() => {
  vi.useFakeTimers();
  reported.length = 0;
  done = [];
  vi.spyOn(ErrorTracker, 'logError').mockImplementation((tag: unknown, error: unknown) => {
    reported.push(`${tag}: ${(error as Error).message}`);
  });
});
afterEach(() => {
  vi.useRealTimers();
});

/**
 * `rest` is spread last, so a test can replace `run` or `onAbandon` and keep the recording of the
 * other.
 */
const step = (name: string, rest: Partial<SignOutCleanup> = {}): SignOutCleanup => ({
  name,
  run: () => void done.push(name),
  onAbandon: () => void done.push(`${name} abandoned`),
  ...rest,
});
/**
 * Gives a function, so the rejected promise is made when the step runs; made earlier, it would be
 * an unhandled rejection until its turn came.
 */
const failing = (problem: 'NETWORK_ERROR' | 'SERVER_ERROR') => () =>
  Promise.reject(new SendActivityError({ ok: false, problem }, () => {}));

/**
 * The runner isn't awaited, because its timeouts depend on the clock that is moved here. The
 * result tells whether it ended within `ms`.
 */
async function run(list: readonly SignOutCleanup[], ms: number): Promise<boolean> {
  let hasEnded = false;
  void runSignOutCleanups(list).then(() => {
    hasEnded = true;
  });
  await vi.advanceTimersByTimeAsync(ms);
  return hasEnded;
}

test('a failure keeps no other cleanup from its turn; a missing network is not worth a report', async () => {
  const list = [
    step('first', { onResult: (result) => done.push(`result ${result}`), run: () => Promise.resolve(7) }),
    step('offline', { run: failing('NETWORK_ERROR') }),
    step('broken', { run: failing('SERVER_ERROR') }),
    step('thrown', {
      run() {
        // Thrown at once and not even an Error: the runner's async wrapper makes it a rejection,
        // and toError makes the text a message.
        throw 'a text';
      },
    }),
    step('skipped', { skip: () => true }),
    step('last'),
  ];
  expect(await run(list, 0)).toBe(true);
  expect(done).toEqual(['result 7', 'offline abandoned', 'broken abandoned', 'thrown abandoned', 'last']);
  expect(reported).toEqual([
    'SignOut.cleanupFailed: broken failed: sendActivity failed: SERVER_ERROR',
    'SignOut.cleanupFailed: thrown failed: a text',
  ]);
});

test('all together have ten seconds', async () => {
  const slow = () => new Promise((resolve) => setTimeout(resolve, 6_000));
  // `slow` uses 6000 of the 10000 ms, which leaves 4000 for `hanging`. At 9999 the runner still
  // waits.
  const list = [step('slow', { run: slow }), step('hanging', { run: () => new Promise(() => {}) }), step('never')];
  expect(await run(list, 9_999)).toBe(false);
  // The empty list ends at once; its purpose is the one millisecond more, with which the first run
  // reaches 10000 and gives up. `never` is neither started nor abandoned.
  expect(await run([], 1)).toBe(true);
  expect(done).toEqual(['hanging abandoned']);
  expect(reported).toEqual([
    'SignOut.budgetExhausted: sign-out budget of 10000ms ran out while hanging was in flight; it and every cleanup after it were skipped',
  ]);
});

test('talks recommended to one person are not shown to the next', async () => {
  // Nothing moves a fake clock in this test, so a timer that the database or the query client
  // waits for would not fire.
  vi.useRealTimers();
  const shown = ['userList', 'user_recommendation_videos', 'videos'];
  queryClient.setQueryData(shown, [{ id: '1' }]);
  const list = buildSignOutCleanups({ isStartupRecovery: false, db: await openTestDatabase() });
  await list.find(({ name }) => name === 'updateUserRecommendations')?.run();
  // The reset names just ['userList'], which matches this longer key by its beginning.
  expect(queryClient.getQueryData(shown)).toBeUndefined();
  queryClient.clear();
});
