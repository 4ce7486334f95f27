/*
 * Runs the search store against a fake service on fake time, so that pauses and late answers fall
 * on exact milliseconds. Each test queues its answers, types through the store, moves the clock
 * and then looks at what is shown. The store and the spies are shared by all tests, so they are
 * put back before each one.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { useRuntimeStore } from '@/core/stores/runtimeStore';
import { devicesApi } from '@/data/services/devicesApi';
import { useSearchStore } from './search';

vi.mock('@/data/database/front', () => ({ getLiveStoreDatabase: async () => null }));
const logError = vi.spyOn(ErrorTracker, 'logError').mockReturnValue();
const search = vi.spyOn(devicesApi, 'search');

const found = (...ids: string[]) => ({
  data: ids.map((id) => ({
    id,
    attributes: { title: id },
    relationships: { media: { data: { type: 'media', id: 'm' } } },
  })),
  included: [{ type: 'media', id: 'm', attributes: { hls: { url: 'https://hls.example' } } }],
});
/** The service answers so in turn, each time after a second. */
const answers = (...list: { readonly status: number; readonly data?: object }[]) => {
  for (const { status, data } of list) {
    const answer = { ok: status >= 200 && status < 300, status, data };
    // The second starts to count when the request is made, not when the answer is queued.
    search.mockImplementationOnce(() => new Promise((resolve) => setTimeout(() => resolve(answer as never), 1_000)));
  }
};

const store = () => useSearchStore.getState();
/**
 * The finished flag comes first, then the ids, so [false] means still open with no results.
 */
const shown = () => [store().isFinished, ...store().results.map(({ id }) => id)];
const wait = (ms: number) => vi.advanceTimersByTimeAsync(ms);

beforeEach(() => {
  vi.useFakeTimers();
  search.mockReset();
  logError.mockClear();
  useRuntimeStore.setState({ isConnected: true });
  store().reset();
});
afterEach(() => void vi.useRealTimers());

it('asks once for what was typed last, and shows its answer alone', async () => {
  answers({ status: 200, data: found('old') }, { status: 200, data: found('new') });
  void store().keywordsSet('l');
  await wait(100);
  void store().keywordsSet('li');
  await wait(299);
  expect(search).not.toHaveBeenCalled();
  await wait(1);
  // "li" was asked for at 400 ms and is answered at 1400; "light" is asked for at 700 and answered
  // at 1700. The check at 1400 therefore meets the stale answer, which must not show.
  void store().keywordsSet('light');
  await wait(1_000);
  expect(shown()).toEqual([false]);
  await wait(300);
  expect(shown()).toEqual([true, 'new']);
  expect(search.mock.calls).toEqual([['li'], ['light']]);
});

it.each([
  ['a failure, then talks', [{ status: 500 }, { status: 200, data: found('1') }], [true, '1'], 2, 0],
  [
    'nothing, then talks',
    [
      { status: 200, data: found() },
      { status: 200, data: found('1') },
    ],
    [true, '1'],
    2,
    0,
  ],
  ['two failures', [{ status: 500 }, { status: 500 }], [false], 2, 0],
  ['no answer that could be read', [{ status: 200, data: {} }], [false], 1, 1],
])('%s', async (_, list, expected, requests, reports) => {
  answers(...list);
  void store().keywordsSet('light');
  // Enough for the pause of 300 ms and two answers of a second each, 2300 ms in all.
  await wait(3_000);
  expect(shown()).toEqual(expected);
  expect(search).toHaveBeenCalledTimes(requests);
  expect(logError).toHaveBeenCalledTimes(reports);
});

it('asks nobody without a network or for spaces alone', async () => {
  void store().keywordsSet('   ');
  expect([store().keywords, ...shown()]).toEqual(['   ', true]);
  // Only true counts as connected, so a state that is not known yet sends nothing either.
  useRuntimeStore.setState({ isConnected: undefined });
  void store().keywordsSet('light');
  await wait(3_000);
  expect(shown()).toEqual([false]);
  expect(search).not.toHaveBeenCalled();

  useRuntimeStore.setState({ isConnected: true });
  answers({ status: 200, data: found('1') });
  void store().searchAgain();
  await wait(3_000);
  expect([store().hasFailed, ...shown()]).toEqual([false, true, '1']);
});

it('has nothing for whoever signs in next, not even an answer that is on its way', async () => {
  answers({ status: 200, data: found('private') });
  void store().keywordsSet('light');
  // Past the pause of 300 ms, so the request is already out and the reset has to make its answer
  // stale.
  await wait(400);
  store().reset();
  await wait(3_000);
  expect([store().keywords, ...shown()]).toEqual(['', undefined]);
});
