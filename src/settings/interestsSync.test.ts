/*
 * Drives the interests sync with fake timers and a profile update that takes 5 seconds before it
 * records its topics. That slowness makes new choices fall into a running write, which brings out
 * the pause, the single waiting place and the comparison of addresses. The user store and
 * `written` are shared by the tests; the list is emptied and the address set again before each.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { hasSkippedTopics } from '@/account/flows/skippedTopics';
import { SailthruClient } from '@/account/sailthru';
import { useUserStore } from '@/account/stores/user';
import { createInterestsSync } from './interestsSync';

const written: unknown[] = [];
vi.spyOn(SailthruClient, 'updateProfileTopics').mockImplementation(async ({ supertopics }) => {
  await new Promise((resolve) => setTimeout(resolve, 5_000));
  written.push(supertopics);
  return true;
});
const choose = (...topics: string[]) => useUserStore.setState({ topics });

beforeEach(() => {
  vi.useFakeTimers();
  written.length = 0;
  // Came through a social network: no address was ever looked up.
  useUserStore.setState({ email: null, profile: { email: 'ada@vyk.example' } });
});
afterEach(() => void vi.useRealTimers());

it('writes once after the last tap, one list at a time, and the newest of those that wait', async () => {
  const sync = createInterestsSync();
  // Each wait of 2,400 ms stops short of the 2,500 ms pause, so the next tap restarts it. The 100
  // ms after the loop complete the pause of "c" alone.
  for (const topic of ['a', 'b', 'c']) {
    choose(topic);
    sync.restart();
    await vi.advanceTimersByTimeAsync(2_400);
  }
  await vi.advanceTimersByTimeAsync(100);
  expect(SailthruClient.updateProfileTopics).toHaveBeenCalledOnce();
  // The write of "c" is still running, so "d" has to wait and "e" then takes its place.
  for (const topic of ['d', 'e']) {
    choose(topic);
    sync.restart();
    sync.flush(); // the page closes
  }
  sync.flush(); // with nothing left to tell
  await vi.advanceTimersByTimeAsync(20_000);
  expect(written).toEqual(['c', 'e']);
});

it('tells nobody of a guest, nor the next person what the last one liked', async () => {
  const sync = createInterestsSync();
  choose('a');
  sync.restart();
  sync.flush();
  choose('b');
  sync.restart();
  sync.flush();
  // "a" is already being written, while "b" waits; its address no longer matches when its turn
  // comes, so it is dropped.
  useUserStore.setState({ profile: { email: 'noor@vyk.example' }, topics: [] });
  await vi.advanceTimersByTimeAsync(20_000);
  useUserStore.setState({ profile: null });
  sync.restart();
  await vi.advanceTimersByTimeAsync(20_000);
  expect(written).toEqual(['a']);
});

it('who takes out their last topic is not asked for some again, until they choose one', async () => {
  const sync = createInterestsSync();
  useUserStore.setState({ isAuthenticated: true, profile: { id: 7, email: 'ada@vyk.example' } });
  for (const [topics, isSkipped] of [
    [[], true],
    [['a'], false],
  ] as const) {
    choose(...topics);
    sync.restart();
    // `restart` starts the note about emptied topics at once, not after the pause, so it is enough
    // to let pending promises settle.
    await vi.advanceTimersByTimeAsync(0);
    expect(await hasSkippedTopics('7')).toBe(isSkipped);
  }
});
