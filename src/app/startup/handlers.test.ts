/*
 * Runs the start-up handlers against the app's stores, with the database, the sync and the user
 * carry-over mocked, the clock faked and NavigationService.reset replaced by a spy. A run is
 * judged by what it leaves behind: the screen it reset to, the overlay flag and the times in the
 * availability store. The fetch is a mock handed in through setUserFlows, so a test can make it
 * hang, fail or begin a sign-in.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { claimLoginGathering } from '@/account/flows/loginOverlay';
import { useUserStore } from '@/account/stores/user';
import { setUserFlows } from '@/account/stores/userFlows';
import { NavigationService } from '@/core/navigation/NavigationService';
import { useAppAvailabilityStore } from '@/core/stores/appAvailabilityStore';
import { useRuntimeStore } from '@/core/stores/runtimeStore';
import { getLiveStoreDatabase } from '@/data/database/front';
import type { LiveStoreDatabase } from '@/data/database/schema';
import { queryClient } from '@/data/queries/client';
import { databaseQueryOptions } from '@/data/queries/useDatabaseQuery';
import { syncTranslations } from '@/data/sync/runs';
import { startup, subscribeAppStateTransitions, syncTranslationsInBackground } from './handlers';

vi.mock('@/data/database/front');
vi.mock('@/data/sync/runs');
vi.mock('./userCarryOver', () => ({ waitForStartupUserCarryOver: () => Promise.resolve() }));

const reset = vi.spyOn(NavigationService, 'reset').mockImplementation(() => {});
const fetchDataAuthenticated = vi.fn();
const availability = () => useAppAvailabilityStore.getState();

beforeEach(() => {
  vi.useFakeTimers();
  reset.mockClear();
  fetchDataAuthenticated.mockReset().mockResolvedValue(undefined);
  setUserFlows({ fetchDataAuthenticated, fetchDataUnauthenticated: async () => {} });
  // The stores outlive a single test, so these fields are put back before each one.
  useAppAvailabilityStore.setState({ hasRehydrated: true, hasStartedUp: 0, isGathering: true, isInside: 0 });
  useUserStore.setState({ isAuthenticated: false, isAnonymous: false });
});
afterEach(() => void vi.useRealTimers());

it.each([
  ['a new user', {}, 'WelcomeScreen'],
  ['someone without an account', { isAnonymous: true }, 'HomeScreen'],
])('brings %s to the right screen and takes the overlay away', async (_who, user, screen) => {
  useUserStore.setState(user);
  await startup();
  expect(reset).toHaveBeenCalledExactlyOnceWith(screen);
  expect(availability()).toMatchObject({ isGathering: false, hasStartedUp: expect.any(Number) });
  expect(availability().hasStartedUp).toBeGreaterThan(0);
});

it('goes on without a fetch that is late, which may no longer act', async () => {
  useUserStore.setState({ isAuthenticated: true });
  // This fetch never settles, so only the limit of 12,000 ms can end the wait.
  fetchDataAuthenticated.mockReturnValue(new Promise(() => {}));
  const run = startup();
  await vi.advanceTimersByTimeAsync(12_000);
  await run;
  expect(reset).toHaveBeenCalledExactlyOnceWith('HomeScreen');
  const [, token] = fetchDataAuthenticated.mock.calls[0] ?? [];
  // The token handed to the fetch was invalidated by the time-out; a late answer that asks it
  // learns that it must not act.
  expect(token.isCurrent()).toBe(false);
  expect(availability().isGathering).toBe(false);
  expect(availability().isInside).toBeGreaterThan(0);
});

it('leaves the launching screen also when the fetch fails', async () => {
  useUserStore.setState({ isAuthenticated: true });
  fetchDataAuthenticated.mockRejectedValue(new Error('no answer'));
  await expect(startup()).rejects.toThrow('no answer');
  expect(reset).toHaveBeenCalledExactlyOnceWith('HomeScreen');
  // hasStartedUp stays 0 because the error skips appStartedUp, while the finally block still takes
  // the overlay away.
  expect(availability()).toMatchObject({ isGathering: false, hasStartedUp: 0 });
});

it('leaves the overlay to a sign-in that has begun meanwhile', async () => {
  useUserStore.setState({ isAuthenticated: true });
  // Claiming during the fetch takes the overlay from the start-up, whose finally block then leaves
  // it alone.
  fetchDataAuthenticated.mockImplementation(async () => void claimLoginGathering());
  await startup();
  expect(availability().isGathering).toBe(true);
});

it('of two runs only the later one counts as the start', async () => {
  // Without the flag both runs wait the full 5,000 ms. The second has claimed the overlay by then,
  // so the first skips its fetch and only one reset is seen.
  useAppAvailabilityStore.setState({ hasRehydrated: false });
  const runs = [startup(), startup()];
  await vi.advanceTimersByTimeAsync(5_000);
  await Promise.all(runs);
  expect(reset).toHaveBeenCalledExactlyOnceWith('WelcomeScreen');
  expect(availability().isGathering).toBe(false);
});

it('refreshes a signed-in user who comes back, and nobody else', async () => {
  const stop = subscribeAppStateTransitions();
  const { setAppState } = useRuntimeStore.getState();
  const comeBack = async () => {
    setAppState('background');
    setAppState('active');
    // Advancing by 0 ms lets pending promises go on without moving the clock.
    await vi.advanceTimersByTimeAsync(0);
  };
  await comeBack();
  // Signed in but leaving: this return to the app must not fetch either.
  useUserStore.setState({ isAuthenticated: true, leaving: 'signOut' });
  await comeBack();
  expect(fetchDataAuthenticated).not.toHaveBeenCalled();
  useUserStore.setState({ leaving: null });
  await comeBack();
  expect(fetchDataAuthenticated).toHaveBeenCalledExactlyOnceWith({ isForegroundRefresh: true }, expect.anything());
  stop();
});

it('texts that a start brings reach the cards that were drawn before', async () => {
  const database = {} as LiveStoreDatabase;
  vi.mocked(getLiveStoreDatabase).mockResolvedValue(database);
  vi.mocked(syncTranslations).mockResolvedValue('synced');
  const queryKey = ['video', '1', 'translation', 'fr'];
  // Puts the query into the cache with the answer null, like a card drawn before its translation
  // was there.
  await queryClient.fetchQuery(databaseQueryOptions(database, queryKey, async () => null));
  await syncTranslationsInBackground('fr');
  expect(queryClient.getQueryState(queryKey)?.isInvalidated).toBe(true);
  queryClient.clear();
});
