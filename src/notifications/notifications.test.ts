/*
 * Checks what an answer to the permission question leaves behind and whose profile it ends up in.
 * Answers go in through clevertap and changes of account through followAccount; the results are
 * read back from the CleverTap profile, the stored flags, the toast queue and the recorded events.
 * Every test starts as a user not seen before, with an undetermined permission, the banner showing
 * and no toasts, because these stores outlive a single test.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { requireMixpanel } from '@/analytics/mixpanelSlot';
import { cleverTap } from '@/platform/cleverTap';
import { keyValue } from '@/platform/keyValue';
import { useToastStore } from '@/ui/toast/useToastStore';
import { followAccount } from './pushProfile';
import { useCleverTapState } from './state';
import { clevertap } from './useClevertap';

const NEWS = 'notification_news_updates';
const RECOMMENDATIONS = 'notification_personalized_recommendations';

/**
 * The order is fixed, and the expectations below rely on it: push as a whole, news,
 * recommendations, global state. A property that was never written reads as null.
 */
const profile = async () => {
  const names = ['MSG-push', NEWS, RECOMMENDATIONS, 'notification_global_state'];
  return Promise.all(names.map((name) => cleverTap.getProfileProperty(name)));
};
const flags = () => {
  const { hasDeviceNotificationPermission, showNotificationBanner } = useCleverTapState.getState();
  return { hasDeviceNotificationPermission, showNotificationBanner };
};

let users = 0;
beforeEach(() => {
  // A new identity each time gives an empty profile, so choices from an earlier test can't show
  // through.
  users += 1;
  cleverTap.signIn({ Identity: users });
  useCleverTapState.setState({ hasDeviceNotificationPermission: null, showNotificationBanner: true });
  useToastStore.getState().clear();
});
// Also ends the fake clock and the throwing SDK calls of a test that failed halfway.
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

// One kind switched off earlier stays off, and the global state becomes soft_on. If both were off,
// both are turned on, since otherwise the permission would bring no notification at all.
it.each([
  { stored: [], expected: [true, true, 'on'] },
  { stored: [[NEWS, false]], expected: [false, true, 'soft_on'] },
  {
    stored: [
      [NEWS, false],
      [RECOMMENDATIONS, false],
    ],
    expected: [true, true, 'on'],
  },
] as const)('whoever allows notifications hears of something: $stored becomes $expected', async (row) => {
  const union = vi.spyOn(requireMixpanel().people, 'union');
  for (const [name, value] of row.stored) cleverTap.setProfileProperty(name, value);
  await clevertap.handleNotificationPermission(true, true);
  expect(await profile()).toEqual([true, ...row.expected]);
  expect(flags()).toEqual({ hasDeviceNotificationPermission: true, showNotificationBanner: false });
  expect(union).toHaveBeenCalledWith('reachable_by', ['mobile push']);
  expect(useToastStore.getState().queue).toEqual(['notification-banner-enabled']);
});

it('a refusal is recorded at once, so that what the caller stores after it stands', async () => {
  cleverTap.setProfileProperty(NEWS, true);
  // Taken off the object on purpose: both must work without their this.
  const { handleNotificationPermission, setDeviceNotificationPermission } = clevertap;
  // Not awaited yet. The permission flag has to be written before the call returns; written later,
  // it would replace the null that the next line stores.
  const isRecorded = handleNotificationPermission(false);
  setDeviceNotificationPermission(null);
  await isRecorded;
  // The refusal also turns off the news that had been chosen before.
  expect(await profile()).toEqual([false, false, false, 'off']);
  expect(flags()).toEqual({ hasDeviceNotificationPermission: null, showNotificationBanner: false });
  expect(useToastStore.getState().queue).toEqual([]);
});

it('an SDK that never answers, or fails at every call, keeps no answer from being recorded', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  // A promise that never settles, so only a time limit in the code under test can get past it.
  vi.spyOn(cleverTap, 'getProfileProperty').mockReturnValue(new Promise(() => {}));
  for (const operation of ['setProfileProperty', 'recordEvent', 'createNotificationChannel'] as const) {
    vi.spyOn(cleverTap, operation).mockImplementation(() => {
      throw new Error('not started');
    });
  }
  vi.useFakeTimers();
  const isRecorded = clevertap.handleNotificationPermission(true);
  // One millisecond before the limit of three seconds the banner still shows; the next one lets
  // the answer be recorded without the SDK.
  await vi.advanceTimersByTimeAsync(2_999);
  expect(flags().showNotificationBanner).toBe(true);
  await vi.advanceTimersByTimeAsync(1);
  await isRecorded;
  expect(flags()).toEqual({ hasDeviceNotificationPermission: true, showNotificationBanner: false });
});

it('an answer given before the saved one is there holds', async () => {
  // Waits for writes still under way, which could otherwise overwrite the record that the test is
  // about to place.
  await useCleverTapState.persist.saved();
  const record = { hasDeviceNotificationPermission: true, showNotificationBanner: true };
  await keyValue.set('clever-tap-state', JSON.stringify({ state: record, version: 0 }));
  // Makes the next import run the module anew, with a store that loads the saved record as after a
  // restart.
  vi.resetModules();
  const { useCleverTapState: restarted } = await import('./state');
  // Both setters run before the saved record has been read, which says true for both fields.
  // Hydration must not bring the old values back.
  restarted.getState().setDeviceNotificationPermission(false);
  restarted.getState().setShowNotificationBanner(false);
  await vi.waitFor(() => expect(restarted.persist.hasHydrated()).toBe(true));
  expect(restarted.getState()).toMatchObject({ hasDeviceNotificationPermission: false, showNotificationBanner: false });
});

it('two people in turn have a profile each, and find in it what they had chosen; who stays is not signed in again', async () => {
  const signIn = vi.spyOn(cleverTap, 'signIn');
  // Mara has a second id, 501, which matters only at the end, where the stored account bears that
  // form.
  const [mara, noor] = [{ id: 71, userVykIdInt: 501 }, { id: 72 }];
  // Turned off with an earlier release, which didn't note whose profile it was.
  for (const name of ['MSG-push', NEWS, RECOMMENDATIONS]) cleverTap.setProfileProperty(name, false);
  cleverTap.setProfileProperty('Identity', mara.id);
  useCleverTapState.setState({ hasDeviceNotificationPermission: true, account: null });
  const write = vi.spyOn(cleverTap, 'setProfileProperty');
  // Signing out in between must neither sign anybody in nor make the return of the same person
  // count as a change. The identity is passed as a string, although the id is a number.
  for (const profile of [mara, null, mara]) await followAccount(profile);
  expect(signIn.mock.calls).toEqual([[{ Identity: '71' }]]);

  await followAccount(noor);
  expect(signIn).toHaveBeenLastCalledWith({ Identity: '72' });
  // Nothing of Mara's choices is carried over into the new profile.
  expect(await profile()).toEqual([null, null, null, null]);
  await followAccount(mara);
  expect(await profile()).toEqual([false, false, false, null]);
  // Changing between people only selects a profile. A write here could put one person's choices
  // into the other's.
  expect(write).not.toHaveBeenCalled();

  // Signed in by the last release, under another form of the same id.
  signIn.mockClear();
  useCleverTapState.setState({ account: '501' });
  await followAccount(mara);
  expect(signIn).not.toHaveBeenCalled();
});

it('one answer is told once, whoever hears of it', async () => {
  const record = vi.spyOn(cleverTap, 'recordEvent');
  const told = () => record.mock.calls.map(([name, { component }]) => `${name}: ${component}`);
  // Two callers report the same answer at the same moment, and a single event comes of it. The
  // different answer further down counts as a new one.
  await Promise.all([clevertap.handleNotificationPermission(true, true), clevertap.handleNotificationPermission(true)]);
  expect(told()).toEqual(['component click: push channel subscribed']);
  await clevertap.handleNotificationPermission(false);
  expect(told()).toHaveLength(2);
});
