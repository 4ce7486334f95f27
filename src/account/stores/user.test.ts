/*
 * Drives the user store through its actions and compares the state they leave, the activity they
 * queue for upload and the calls that reach listeners, flows and the error log. The cases share
 * one store, so its state is put back before each of them. Listeners live outside that state, so a
 * case that registers some has to remove them itself.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { createInitialUserData, registerEngagementListener, useUserStore, withoutSent } from './user';
import { setUserFlows } from './userFlows';

/**
 * The store reports failures through this method, so the stub keeps the real logger quiet and its
 * calls show what was reported.
 */
const logError = vi.spyOn(ErrorTracker, 'logError').mockReturnValue();
const user = () => useUserStore.getState();

beforeEach(() => {
  // `true` replaces the state rather than merging into it; the initial state includes the actions,
  // so they survive.
  useUserStore.setState(useUserStore.getInitialState(), true);
  logError.mockClear();
});

describe('engagement', () => {
  it('toggles likes and saves, and tells the service of each tap', () => {
    // Needs no await, as the lists change before the promise is returned. The likes go ['1'],
    // ['2', '1'], ['2'], while the activity keeps all three taps instead of cancelling a pair.
    for (const id of ['1', '2', '1']) void user().handleEngagement(id, 'like');
    void user().handleEngagement('3', 'save');
    expect(user()).toMatchObject({ likedList: ['2'], savedList: ['3'] });
    expect(user().activity).toEqual({
      favorited: [
        { op: 'add', id: '1' },
        { op: 'add', id: '2' },
        { op: 'remove', id: '1' },
      ],
      queued: [{ op: 'add', id: '3' }],
      watched: [],
    });
  });

  it('moves a watched talk to the front and reports it only the first time', () => {
    // The third watch finds '1' in the history and not among the guest's, so it only reorders.
    for (const id of ['1', '2', '1']) void user().handleEngagement(id, 'watch');
    expect(user().historyList).toEqual(['1', '2']);
    expect(user().activity.watched.map(({ id }) => id)).toEqual(['1', '2']);
  });

  it('reaches its listeners in turn after the change; a failing one ends that event alone', async () => {
    const seen: string[] = [];
    const removers = [
      registerEngagementListener(async ({ action }) => {
        // Finishing late proves that listeners are awaited in turn: otherwise "third share" would
        // come before "first share 1".
        await Promise.resolve();
        seen.push(`first ${action} ${user().likedList}`);
      }),
      registerEngagementListener(({ action }) => {
        if (action === 'like') throw 'no';
      }),
      registerEngagementListener(({ action }) => seen.push(`third ${action}`)),
    ];
    await user().handleEngagement('1', 'like');
    await user().handleEngagement('1', 'share', { sourceContext: 'home' });
    for (const remove of removers) remove();
    await user().handleEngagement('1', 'share');
    expect(seen).toEqual(['first like 1', 'first share 1', 'third share']);
    expect(logError.mock.calls).toEqual([[new Error('no')]]);
  });
});

it.each([
  ['all delivered, one came since', 'abc', 'ab', 'c'],
  ['an overlapping upload was faster', 'bc', 'ab', 'c'],
  ['all of it is gone already', 'c', 'ab', 'c'],
  ['it stood in the middle', 'abc', 'b', 'ac'],
  ['nothing is pending', '', 'ab', ''],
])('forgets what was sent when %s', (_case, pending, sent, rest) => {
  // Equal in content but separate objects, so only a comparison by identity can tell them apart.
  const entries = { a: { op: 'add', id: '1' }, b: { op: 'add', id: '1' }, c: { op: 'add', id: '1' } } as const;
  const list = (names: string) => [...names].map((name) => entries[name as keyof typeof entries]);
  const kept = withoutSent(list(pending), list(sent));
  expect(kept).toHaveLength(rest.length);
  kept.forEach((entry, index) => void expect(entry).toBe(list(rest)[index]));
});

it('forgets the user whole and counts it', () => {
  user().setLookup({ email: 'a@b.c', hasAccount: true, hasGoogle: true, hasPassword: false });
  user().setTokens('token', 'cookie');
  user().clearUserData();
  expect(user()).toMatchObject({ ...createInitialUserData(), hasAccount: undefined, clearUserDataEpoch: 1 });
});

it('goes on as a guest with what a guest has chosen, and with nothing of an account', () => {
  const forgetSession = vi.fn();
  setUserFlows({ forgetSession, fetchDataUnauthenticated: async () => {} });
  user().setTopics(['design']);
  user().useAppUnauthenticated();
  expect([user().topics, forgetSession.mock.calls.length]).toEqual([['design'], 0]);
  // A profile without a token is enough to make the next call forget the session.
  user().setProfile({ id: 1, email: 'a@b.c' });
  user().useAppUnauthenticated();
  expect(forgetSession).toHaveBeenCalledOnce();
});

it('goes on without an account even when the entry fails', async () => {
  const fetchDataUnauthenticated = vi.fn().mockRejectedValue(new Error('offline'));
  setUserFlows({ fetchDataUnauthenticated });
  user().setTokens('token', 'cookie');
  user().useAppUnauthenticated();
  // The action returns without waiting for the fetch, so its rejection is logged in a later turn.
  await vi.waitFor(() => expect(logError).toHaveBeenCalled());
  expect(fetchDataUnauthenticated).toHaveBeenCalledWith({ goingInside: true });
  expect(user()).toMatchObject({ isAnonymous: true, isAuthenticated: false, accessToken: null, cookie: null });
});
