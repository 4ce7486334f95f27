/*
 * Plays whole sign-in and sign-out stories on a simulated device whose storage outlives a restart
 * of the app. usedByMara leaves the device with account 7 signed in; tests then start the app
 * again, with or without a readable secure store, or switch accounts in the running app. They
 * check the stores, the stored cookie and the calls to the marketing service for traces of the
 * wrong user. Because much of the storing goes on in the background, settle() comes before the
 * checks of what is stored.
 */
import { expect, it, vi } from 'vitest';
import { createTestDevice, settle } from '@/account/stores/testDevice';

vi.mock('@/core/errorTracker/ErrorTracker', () => ({
  ErrorTracker: { logError: vi.fn(), leaveBreadcrumb: vi.fn(), signOut: vi.fn(), setUserInfo: vi.fn() },
}));
// Without a database, the cleanup that empties the recommendations is skipped, and
// emptyRecommendations returns at once.
vi.mock('@/data/database/front', () => ({ getLiveStoreDatabase: async () => null }));
vi.mock('./fetchData', () => ({ fetchDataAuthenticated: async () => {}, abandonDataFetch: () => {} }));

const session = (id: number) => ({ id, token: `t-${id}`, cookie: 'c', favorites: [], queue: [], watched: [] });

/** An app with its flows, on a phone that Mara (7) has used. */
async function startFlows(device: ReturnType<typeof createTestDevice>) {
  // The flows are imported dynamically after the app has started. A static import would bind them
  // once for the whole file, while some tests start the app several times.
  const app = await device.start();
  const [{ signInWithCredentials }, signOut, { setPlayers }] = await Promise.all([
    import('./startSession'),
    import('./signOut'),
    import('@/account/stores/userFlows'),
  ]);
  // Signing out and forgetting a session both call closePlayers, so there must be players even
  // though nothing plays.
  setPlayers({ closePlayers: () => {}, clearMediaPlayerAfterDelay: async () => {} });
  const signIn = (id: number) =>
    signInWithCredentials({ response: session(id), signInSource: 'email_sign_in', socialNetwork: '' });
  return { ...app, ...signOut, signIn };
}

async function usedByMara() {
  const device = createTestDevice();
  const app = await startFlows(device);
  await settle();
  await app.signIn(7);
  app.useUserStore.getState().setProfile({ id: 7 });
  app.usePodcastInfoStore.getState().progressSet('e', 0.5);
  await settle();
  // Written after settle(), when the work that the sign-in left in the background is done and
  // can't change the cookie any more.
  device.keyValue.set('sailthru_cookie', 'of Mara');
  return { device, app };
}

/**
 * Starts the app while the secure store fails, and lets it work again once the progress store has
 * been read. The sign-in that follows in a test therefore meets a working store, but an app that
 * couldn't tell at its start who the user was.
 */
async function startLocked(device: ReturnType<typeof createTestDevice>) {
  device.failWhen((store) => (store === 'secureStore' ? 'error' : undefined));
  const app = await startFlows(device);
  await vi.waitFor(() => expect(app.usePodcastInfoStore.persist.hasHydrated()).toBe(true), 5_000);
  device.failWhen(() => undefined);
  return app;
}

it('whoever was hidden by a locked key chain finds all again, and somebody else nothing', async () => {
  const { device } = await usedByMara();
  const app = await startLocked(device);
  await app.signIn(7);
  expect(app.usePodcastInfoStore.getState().activity).toEqual({ e: 0.5 });
  await settle();
  expect(device.keyValue.get('sailthru_cookie')).toBe('of Mara');

  // The same device again, this time with account 8: the progress of 0.5 and the cookie that
  // account 7 has just found must both be gone.
  const next = await startLocked(device);
  await next.signIn(8);
  expect(next.usePodcastInfoStore.getState().progress).toEqual({});
  await settle();
  expect(device.keyValue.has('sailthru_cookie')).toBe(false);
});

it('a sign-out that was finished too late takes nothing from the next user', async () => {
  const { device, app } = await usedByMara();
  // Stands for an app that was closed in the middle of a sign-out: the mark is stored, but no
  // cleanup has run.
  app.useUserStore.setState({ leaving: 'signOut' });
  await settle();
  const next = await startFlows(device);
  const { marketing } = await import('@/platform/marketing');
  let answer = () => {};
  // Holds the first registration call open, so that finishSignOut stands still in the middle of
  // its cleanups while account 8 signs in.
  const asked = vi.spyOn(marketing, 'logRegistrationEvent').mockReturnValueOnce(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  const finished = next.finishSignOut();
  await vi.waitFor(() => expect(asked).toHaveBeenCalled());
  await next.signIn(8);
  device.keyValue.set('sailthru_cookie', 'of Noor');
  // The held cleanup may end now. Those after it, among them the one that empties the cookie, find
  // a signed-in user and are skipped.
  answer();
  await finished;
  expect(device.keyValue.get('sailthru_cookie')).toBe('of Noor');
});

it('whoever goes on as a guest past a locked key chain has a home, and nothing of who was here', async () => {
  const { device } = await usedByMara();
  const app = await startLocked(device);
  const { setUserFlows } = await import('@/account/stores/userFlows');
  const { ensureHomeIdentity, getHomePreparationState } = await import('@/homeContent/homePreparation');
  // The store reaches the flows through setUserFlows. The real forgetSession is under test; the
  // loading of a guest's data is left out.
  setUserFlows({ forgetSession: app.forgetSession, fetchDataUnauthenticated: async () => {} });
  await ensureHomeIdentity('anonymous');
  app.useUserStore.getState().useAppUnauthenticated();
  await settle();
  expect(getHomePreparationState().identity).toBe('anonymous');
  expect(device.keyValue.has('sailthru_cookie')).toBe(false);
});

it('whoever turns back before the account is complete is the guest they were, and what waited for it waits on', async () => {
  const { device, app } = await usedByMara();
  const places = () => app.useVideosProgressStore.getState().progress;
  const watch = (id: number, fraction: number) => {
    void app.useUserStore.getState().handleEngagement(String(id), 'watch');
    app.useVideosProgressStore.getState().videoProgressSet(id, fraction);
  };
  // Video 1 is watched as account 7, video 2 as a guest after the user's data was cleared. Signing
  // in to 7 shows both places, turning back leaves just the guest's 0.6, and a second sign-in must
  // bring both again.
  watch(1, 0.4);
  app.useUserStore.getState().clearUserData();
  app.useUserStore.getState().setTopics(['supertopic_health']);
  watch(2, 0.6);
  await app.signIn(7);
  expect(places()).toEqual({ 1: 0.4, 2: 0.6 });

  // A link has led away from the page while the name was being sent.
  const { useAppAvailabilityStore: availability } = await import('@/core/stores/appAvailabilityStore');
  availability.getState().globalGatheringShow();
  app.takeBackSignIn();
  expect(availability.getState().isGathering).toBe(false);
  expect(places()).toEqual({ 2: 0.6 });
  const guest = {
    owner: null,
    isAuthenticated: false,
    profile: null,
    topics: ['supertopic_health'],
    historyList: ['2'],
  };
  expect(app.useUserStore.getState()).toMatchObject(guest);
  await settle();
  // The session of the account that was turned away from must not stay in the secure store, or the
  // next start could find it.
  expect(device.secrets.size).toBe(0);
  await app.signIn(7);
  expect(places()).toEqual({ 1: 0.4, 2: 0.6 });
});

it('whoever turns back from a second account is the first again, for the marketing service, too', async () => {
  const { app } = await usedByMara();
  app.useUserStore.getState().setProfile({ id: 7, email: 'mara@vyk.example' });
  const { marketing } = await import('@/platform/marketing');
  const { SailthruClient } = await import('@/account/sailthru');
  let answer = () => {};
  vi.spyOn(marketing, 'setUserId').mockResolvedValue();
  const addresses = vi.spyOn(marketing, 'setUserEmail').mockResolvedValue();
  await app.signIn(8);
  // Set up after account 8 has signed in, so that a call during that sign-in can't use up the one
  // held answer. It goes to the registration below; later calls are answered at once.
  vi.spyOn(marketing, 'logRegistrationEvent')
    .mockResolvedValue()
    .mockReturnValueOnce(
      new Promise((resolve) => {
        answer = resolve;
      }),
    );
  const registration = SailthruClient.setUserLoggedIn('noor@vyk.example');
  app.takeBackSignIn();
  // The answer for the second address comes after the user has turned back. That registration is
  // out of date by then and must not set its address over the first account's, so exactly one
  // address is expected.
  answer();
  await registration;
  await settle();
  expect(app.useUserStore.getState().owner).toBe('7');
  expect(addresses.mock.calls).toEqual([['mara@vyk.example']]);
});
