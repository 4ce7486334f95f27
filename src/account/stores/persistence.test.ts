/*
 * Runs the account stores on a simulated device, whose key-value and secure stores can be made to
 * fail or hang and whose app can be killed part-way. The usual course is to prepare a device,
 * start an app on it, act, let the work settle, then start a second app on the same device and
 * compare. What outlives the first app does so through the device, so the second start shows what
 * was really stored. The three groups cover the move from the earlier release, restarts with a
 * session, and damaged or unreadable records.
 */
import { describe, expect, it, vi } from 'vitest';
import { createTestDevice, settle } from './testDevice';

vi.mock('@/core/errorTracker/ErrorTracker', () => ({ ErrorTracker: { logError: vi.fn() } }));

/**
 * Slices are encoded twice, as strings inside an encoded entry, because the carry-over parses the
 * entry first and then each slice by itself.
 */
const slice = (state: unknown) => JSON.stringify(state);
/**
 * Builds a fresh device at each call, with awkward values on purpose: ids as numbers and strings,
 * a null in a list, a progress that is text, and an id with leading zeros.
 */
const earlierRelease = () =>
  createTestDevice({
    'persist:primary': JSON.stringify({
      user: slice({
        isAuthenticated: true,
        accessToken: 'secret-token',
        cookie: 'secret-cookie',
        profile: { id: 7, token: 'secret-token' },
        likedList: [12, '34'],
        activity: { favorited: [{ op: 'add', id: '12' }] },
        preferredSubtitle: 'fr',
      }),
      userSettings: slice({ appTheme: 'light', notifications: { allTalks: 'Weekly' } }),
      podcastInfo: slice({ progress: { e1: 0.5 }, history: [null] }),
      videosProgress: slice({ 7: 0.25, 8: 0, 9: 'x', '0042': 0.5 }),
      _persist: slice({ version: 3 }),
    }),
  });

type App = Awaited<ReturnType<ReturnType<typeof createTestDevice>['start']>>;

async function runCarryOver(app: App): Promise<void> {
  // Not awaited, so a carry-over that never ends in a killed app can't hold up the test.
  void app.carryOverLegacyUser();
  await settle();
}

/**
 * Also checks what the old data lacked: `autoplay`, `speakerUpdates` and the empty activity lists
 * have to come from the stores themselves.
 */
function expectEverythingThere(app: App): void {
  expect(app.useUserStore.getState()).toMatchObject({
    isAuthenticated: true,
    accessToken: 'secret-token',
    cookie: 'secret-cookie',
    profile: { id: 7 },
    likedList: ['12', '34'],
    activity: { favorited: [{ op: 'add', id: '12' }], watched: [], queued: [] },
  });
  expect(app.useUserSettingsStore.getState()).toMatchObject({
    appTheme: 'light',
    autoplay: true,
    notifications: { newRecommendations: true, allTalks: 'Weekly', speakerUpdates: null },
  });
  expect(app.usePodcastInfoStore.getState()).toMatchObject({ progress: { e1: 0.5 }, history: [], activity: {} });
  // An exact comparison: 8 with no progress and 9 with text are dropped, and '0042' becomes 42.
  expect(app.useVideosProgressStore.getState().progress).toEqual({ 7: 0.25, 42: 0.5 });
}

describe('the earlier release', () => {
  it('is taken over once, its secrets into the secure store', async () => {
    const device = earlierRelease();
    const app = await device.start();
    await runCarryOver(app);
    expectEverythingThere(app);
    // The `\W` limits the match to the old field's full name, so a longer name that begins the
    // same way would pass.
    expect([...device.keyValue.values()].join()).not.toMatch(/secret-|preferredSubtitle\W/);
    // Each slice is cut out of the entry on its own, so what no store asked for, here `_persist`,
    // has to survive.
    expect(JSON.parse(device.keyValue.get('persist:primary') ?? '')).toEqual({ _persist: slice({ version: 3 }) });

    app.useUserSettingsStore.getState().appThemeSet('dark');
    // Puts an old slice back after the move. The marker, and the store's own record, must keep its
    // 'light' from replacing the newer 'dark'.
    device.keyValue.set('persist:primary', JSON.stringify({ userSettings: slice({ appTheme: 'light' }) }));
    await settle();
    const next = await device.start();
    await runCarryOver(next);
    expect(next.useUserSettingsStore.getState().appTheme).toBe('dark');
    expect(next.useUserStore.getState().accessToken).toBe('secret-token');
  });

  it('loses nothing by a kill before any single read or write', async () => {
    // Each round lets the app do one operation more before it dies. The loop ends with the first
    // round that the app survives, after that round has been checked too.
    for (let operations = 0; ; operations += 1) {
      const device = earlierRelease();
      const killed = await device.start(operations);
      await runCarryOver(killed);
      // Something is changed by a user who sees the app before it dies.
      killed.useUserStore.getState().setTopics(['supertopic_health']);
      await settle(20);
      const isKilled = killed.isDead();
      const app = await device.start();
      await runCarryOver(app);
      expectEverythingThere(app);
      if (!isKilled) break;
    }
  });

  it('loses nothing on a full device, and is taken over when there is room', async () => {
    const device = earlierRelease();
    // Only writing fails. The carry-over still returns the data that it has read, so the app shows
    // everything while the old slices stay unmarked for the next start.
    device.failWhen((_store, operation) => (operation === 'set' ? 'error' : undefined));
    const full = await device.start();
    await runCarryOver(full);
    expectEverythingThere(full);
    device.failWhen(() => undefined);
    const app = await device.start();
    await runCarryOver(app);
    expectEverythingThere(app);
  });

  it.each(['system', null])(
    'whose theme was %s leaves a dark app, also where it is stored already',
    async (appTheme) => {
      const settings = { appTheme, autoplay: false, notifications: { newRecommendations: null, allTalks: null } };
      // The same settings arrive once as an old slice and once as the store's own record, since
      // the two take different ways into the store.
      for (const [key, record] of [
        ['persist:primary', { userSettings: slice(settings) }],
        ['user-settings-storage', { state: settings, version: 0 }],
      ] as const) {
        const device = createTestDevice({ [key]: JSON.stringify(record) });
        const app = await device.start();
        await settle();
        expect(app.useUserSettingsStore.getState()).toMatchObject({ ...settings, appTheme: 'dark' });
        // Nobody changed a setting here: loading a record triggers a write by itself, which brings
        // the converted theme to the device.
        expect(device.record('user-settings-storage').appTheme).toBe('dark');
      }
    },
  );

  it('drops slices that no store takes, and refuses to read one for nobody', async () => {
    // The slice 'broken{' can't be parsed, so it seeds nothing, yet it is removed like the
    // unwanted one and leaves '{}'.
    const device = createTestDevice({ 'persist:primary': JSON.stringify({ videos: slice({}), user: 'broken{' }) });
    const app = await device.start();
    await app.evictLegacyPersistedSlice('videos');
    await app.carryOverLegacyUser();
    expect(device.keyValue.get('persist:primary')).toBe('{}');
    expect(app.useUserStore.getState()).toMatchObject(app.createInitialUserData());
    await expect(app.readLegacyPersistedSlice('user', { storeKey: '' })).rejects.toThrow('"user"');
  });
});

describe('a restart', () => {
  const signedIn = async () => {
    const device = createTestDevice();
    const app = await device.start();
    await settle();
    app.useUserStore.getState().setTokens('secret-token', 'secret-cookie');
    // The profile repeats the session's secrets, so that a copy of them slipping into the ordinary
    // record would be noticed.
    app.useUserStore.getState().setProfile({ id: 7, token: 'secret-token', cookie: 'secret-cookie' });
    void app.useUserStore.getState().handleEngagement('12', 'like');
    await settle();
    return { device, app };
  };

  it('keeps the user, with the session in the secure store alone', async () => {
    const { device } = await signedIn();
    expect([...device.keyValue.values()].join()).not.toContain('secret-');
    const next = await device.start();
    await settle();
    expect(next.useUserStore.getState()).toMatchObject({
      isAuthenticated: true,
      accessToken: 'secret-token',
      cookie: 'secret-cookie',
      profile: { id: 7 },
      likedList: ['12'],
    });
  });

  it('after a sign-out never revives the session, whenever the app was killed', async () => {
    let isKilled = true;
    for (let operations = 0; isKilled; operations += 1) {
      const { device } = await signedIn();
      const app = await device.start();
      await settle();
      // Set only after the start has settled, so the count covers the sign-out's own operations
      // and not those of loading.
      app.dieAfter(operations);
      app.useUserStore.getState().clearUserData();
      await settle();
      isKilled = app.isDead();
      const next = await device.start();
      await settle();
      const { isAuthenticated, likedList } = next.useUserStore.getState();
      // Killed before anything was written, the user is simply still there.
      expect([isAuthenticated, likedList]).toEqual(operations === 0 ? [true, ['12']] : [false, []]);
    }
  });

  it('after a sign-out that could not remove the session does not sign in again', async () => {
    const { device, app } = await signedIn();
    // The secrets stay behind in the secure store, so being signed out must not depend on their
    // removal.
    device.failWhen((store, operation) => (store === 'secureStore' && operation === 'remove' ? 'error' : undefined));
    app.useUserStore.getState().clearUserData();
    await settle();
    device.failWhen(() => undefined);
    const next = await device.start();
    await settle();
    expect(next.useUserStore.getState()).toMatchObject({ isAuthenticated: false, accessToken: null, likedList: [] });
    // A change to the user store leads to another write, after which the left-over secrets must be
    // gone.
    next.useUserStore.getState().setTopics([]);
    await settle();
    expect(device.secrets.size).toBe(0);
  });

  it.each(['error', 'hang'] as const)('survives a secure store that answers with: %s', async (trouble) => {
    const { device, app } = await signedIn();
    app.useVideosProgressStore.getState().videoProgressSet(1, 0.5);
    await settle();
    const startLocked = async () => {
      device.failWhen((store) => (store === 'secureStore' ? trouble : undefined));
      const locked = await device.start();
      // Polls for up to five seconds instead of settling, as loading may take longer while the
      // secure store gives no answer.
      await vi.waitFor(() => expect(locked.useVideosProgressStore.persist.hasHydrated()).toBe(true), 5_000);
      expect(locked.useUserStore.getState()).toMatchObject({
        isAuthenticated: false,
        accessToken: null,
        likedList: [],
      });
      // Progress belongs to the account, so it stays out of sight as long as its user can't be
      // shown.
      expect(locked.useVideosProgressStore.getState().progress).toEqual({});
      // Done by somebody who appears as a guest; it must neither overwrite the stored user nor end
      // up in her data.
      locked.useUserStore.getState().setTopics(['supertopic_health']);
      await settle();
      device.failWhen(() => undefined);
      return locked;
    };
    // The empty `topics` prove that the guest's choice did not reach her.
    const hers = { accessToken: 'secret-token', profile: { id: 7 }, likedList: ['12'], topics: [] };
    await startLocked();
    const next = await device.start();
    await settle();
    expect(next.useUserStore.getState()).toMatchObject(hers);
    expect(next.useVideosProgressStore.getState().progress).toEqual({ 1: 0.5 });

    // She needn't wait for another start.
    const locked = await startLocked();
    locked.useUserStore.getState().receiveAccount({ id: 7 });
    locked.useUserStore.getState().setTokens('secret-token', 'secret-cookie');
    // Checked without settling: signing in to the same account has to bring her data back at once,
    // within these calls.
    expect(locked.useUserStore.getState()).toMatchObject(hers);
    expect(locked.useVideosProgressStore.getState().progress).toEqual({ 1: 0.5 });
    await settle();
    expect(device.record('videos-progress-storage').progress).toEqual({ 1: 0.5 });
  });
});

describe('a record', () => {
  it('that is damaged is kept aside, and the store starts anew', async () => {
    const device = createTestDevice({ 'user-settings-storage': '{"state":{"appTheme":"li' });
    const app = await device.start();
    await settle();
    expect(app.useUserSettingsStore.getState().appTheme).toBe('dark');
    // The text is kept exactly as it was, under a key of its own, so the fresh record can't
    // destroy it.
    expect(device.keyValue.get('user-settings-storage:unreadable')).toBe('{"state":{"appTheme":"li');
    app.useUserSettingsStore.getState().autoplaySet(false);
    await settle();
    expect(device.record('user-settings-storage')).toMatchObject({ autoplay: false });
  });

  it('that can not be read yet is never written over, and joins what was done meanwhile', async () => {
    const device = createTestDevice({
      'user-storage': JSON.stringify({ state: { likedList: ['1'], savedList: null, topics: ['a'] }, version: 0 }),
      'videos-progress-storage': JSON.stringify({ state: { progress: { 1: 0.5, 2: 0.5 } }, version: 0 }),
    });
    // Reading is retried with growing pauses, and until it succeeds the store writes nothing; the
    // next check of the device relies on that.
    device.failWhen((store, operation) => (store === 'keyValue' && operation === 'get' ? 'error' : undefined));
    const app = await device.start();
    void app.useUserStore.getState().handleEngagement('2', 'like');
    app.useVideosProgressStore.getState().videoProgressSet(2, 0.75);
    await settle();
    expect(device.record('user-storage').likedList).toEqual(['1']);
    device.failWhen(() => undefined);
    await vi.waitFor(() => expect(app.useUserStore.persist.hasHydrated()).toBe(true));
    await settle();
    // The early like comes before the stored one, the null `savedList` gives way to the initial
    // empty list, and the untouched `topics` come from the record.
    expect(app.useUserStore.getState()).toMatchObject({ likedList: ['2', '1'], savedList: [], topics: ['a'] });
    expect(device.record('user-storage').likedList).toEqual(['2', '1']);
    // Joined by talk: 2 was changed before loading, so 0.75 wins over the stored 0.5, while 1
    // keeps its stored value.
    expect(device.record('videos-progress-storage').progress).toEqual({ 1: 0.5, 2: 0.75 });
  });
});
