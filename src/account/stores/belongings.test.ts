import { expect, it, vi } from 'vitest';
import { createTestDevice, settle } from './testDevice';

vi.mock('@/core/errorTracker/ErrorTracker', () => ({ ErrorTracker: { logError: vi.fn() } }));

type Device = ReturnType<typeof createTestDevice>;
type App = Awaited<ReturnType<Device['start']>>;

const MARA = { id: 7, email: 'mara@vyk.example' };
const NOOR = { id: 8, email: 'noor@vyk.example' };
const DAY = 24 * 3_600_000;

/** A sign-in's first turn; a guest who signs in is told to the podcasts, too. */
function signIn(app: App, profile: typeof MARA): void {
  const user = app.useUserStore.getState();
  if (user.owner === null) app.usePodcastInfoStore.getState().joinAccount();
  user.receiveAccount(profile);
  user.setTokens(`token-${profile.id}`, 'cookie');
  app.useUserStore.getState().setProfile(profile);
}

/** Likes, watches and listens, and none of it has reached the service. */
function use(app: App): void {
  const user = app.useUserStore.getState();
  user.setTopics(['supertopic_health']);
  void user.handleEngagement('1', 'like');
  void user.handleEngagement('2', 'watch');
  app.useVideosProgressStore.getState().videoProgressSet(2, 0.4);
  app.usePodcastInfoStore.getState().progressSet('e', 0.5);
  app.usePodcastInfoStore.getState().historySet('e');
}

function seen(app: App) {
  const { owner, topics, likedList, historyList, activity } = app.useUserStore.getState();
  const podcasts = app.usePodcastInfoStore.getState();
  return {
    owner,
    topics,
    likedList,
    historyList,
    unsent: [...activity.favorited, ...activity.watched].map(({ id }) => id),
    talks: app.useVideosProgressStore.getState().progress,
    episodes: podcasts.progress,
    heard: podcasts.history.map(({ id }) => id),
    unsentEpisodes: podcasts.activity,
  };
}

const NOTHING = {
  owner: null as string | null,
  topics: [] as string[],
  likedList: [] as string[],
  historyList: [] as string[],
  unsent: [] as string[],
  talks: {},
  episodes: {},
  heard: [] as string[],
  unsentEpisodes: {},
};
const ALL = {
  owner: '7',
  topics: ['supertopic_health'],
  likedList: ['1'],
  historyList: ['2'],
  unsent: ['1', '2'],
  talks: { 2: 0.4 },
  episodes: { e: 0.5 },
  heard: ['e'],
  unsentEpisodes: { e: 0.5 },
};
/** What of it an account finds again that had left the phone. */
const LEFT = { ...ALL, topics: [], likedList: [] };

async function start(device: Device): Promise<App> {
  const app = await device.start();
  await settle();
  return app;
}

async function usedByMara() {
  const device = createTestDevice();
  const app = await start(device);
  signIn(app, MARA);
  use(app);
  await settle();
  return { device, app };
}

it('the same account finds all as it was, whenever the app was killed while it signed in again', async () => {
  for (let operations = 0; ; operations += 1) {
    const { device, app } = await usedByMara();
    app.dieAfter(operations);
    signIn(app, MARA);
    expect(seen(app)).toEqual(ALL);
    await settle();
    const next = await start(device);
    expect(seen(next)).toEqual(ALL);
    signIn(next, MARA);
    expect(seen(next)).toEqual(ALL);
    if (!app.isDead()) break;
  }
});

it('no start finds a session without its profile, whenever the app was killed while it signed in', async () => {
  for (let operations = 0; ; operations += 1) {
    const device = createTestDevice();
    const app = await start(device);
    use(app);
    await settle();
    app.dieAfter(operations);
    app.useUserStore.getState().receiveAccount(MARA);
    app.useUserStore.getState().setTokens('token-7', 'cookie');
    await settle();
    const next = await start(device);
    const { accessToken, profile } = next.useUserStore.getState();
    expect(profile).toEqual(accessToken ? MARA : null);
    expect(seen(next).talks).toEqual({ 2: 0.4 });
    if (!app.isDead()) break;
  }
});

it('another account finds nothing, and what the first had not sent and where they were waits for them, whenever the app was killed', async () => {
  for (let operations = 0; ; operations += 1) {
    const { device, app } = await usedByMara();
    app.dieAfter(operations);
    signIn(app, NOOR);
    expect(seen(app)).toEqual({ ...NOTHING, owner: '8' });
    await settle();
    const isKilled = app.isDead();

    const next = await start(device);
    const { accessToken, owner } = next.useUserStore.getState();
    expect([null, `token-${owner}`]).toContain(accessToken);
    signIn(next, NOOR);
    expect(seen(next)).toEqual({ ...NOTHING, owner: '8' });
    signIn(next, MARA);
    expect(seen(next)).toEqual(LEFT);
    if (!isKilled) break;
  }
});

it.each([0, 1, 2, 3, 4, 6, 8, 60])(
  'a guest who takes a sign-in back after %i turns has their topics, history and places, whenever the app was killed',
  async (turns) => {
    for (let operations = 0; ; operations += 1) {
      const device = createTestDevice();
      const app = await start(device);
      const { rememberBeforeSignIn, restoreBeforeSignIn } = await import('@/account/flows/beforeSignIn');
      use(app);
      await settle();
      rememberBeforeSignIn();
      signIn(app, MARA);
      await settle(turns);
      app.dieAfter(operations);
      restoreBeforeSignIn();
      await settle();
      const isKilled = app.isDead();
      expect(seen(await start(device))).toMatchObject({
        topics: ['supertopic_health'],
        historyList: ['2'],
        talks: { 2: 0.4 },
        episodes: { e: 0.5 },
        heard: ['e'],
      });
      if (!isKilled) break;
    }
  },
);

it('after a sign-out what was not sent and every place wait a month for their account, and are nowhere else', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  for (const [days, found] of [
    [29, LEFT],
    [31, { ...NOTHING, owner: '7' }],
  ] as const) {
    const { device, app } = await usedByMara();
    app.useUserStore.getState().clearUserData();
    expect(seen(app)).toEqual(NOTHING);
    await settle();
    vi.setSystemTime(Date.now() + days * DAY);
    const next = await start(device);
    expect(seen(next)).toEqual(NOTHING);
    signIn(next, NOOR);
    next.useUserStore.getState().clearUserData();
    signIn(next, MARA);
    expect(seen(next)).toEqual(found);
    await settle();
    const waiting = [
      device.record('user-storage').unsent,
      device.record('videos-progress-storage').left,
      device.record('podcast-info-storage').left,
    ];
    expect(waiting.map(Object.keys)).toEqual([['8'], ['8'], ['8']]);
  }
  vi.useRealTimers();
});

it('places come back to their account, and where a talk was watched since, the further one holds', async () => {
  const device = createTestDevice();
  const watch = (app: App, ids: readonly string[], fraction: number) => {
    for (const id of ids) {
      void app.useUserStore.getState().handleEngagement(id, 'watch');
      app.useVideosProgressStore.getState().videoProgressSet(id, fraction);
    }
  };
  const places = (app: App) => [
    app.useUserStore.getState().historyList,
    app.useVideosProgressStore.getState().progress,
  ];
  let app = await start(device);
  for (const [who, before] of [
    [MARA, [[], {}]],
    [NOOR, [[], {}]],
  ] as const) {
    signIn(app, who);
    expect(places(app)).toEqual(before);
    if (who === MARA) watch(app, ['3', '2', '1'], 0.4);
    app.useUserStore.getState().clearUserData();
    app.useVideosProgressStore.getState().reset();
    await settle();
    app = await start(device);
  }
  watch(app, ['3'], 0.6);
  watch(app, ['2'], 0.1);
  signIn(app, MARA);
  expect(places(app)).toEqual([['2', '3', '1'], { 1: 0.4, 2: 0.4, 3: 0.6 }]);
  // The account has heard of each of them.
  app.useUserStore.getState().clearPendingActivity();
  void app.useUserStore.getState().handleEngagement('3', 'watch');
  expect(seen(app).unsent).toEqual([]);
});

it('nothing waits for a deleted account, whenever the app was killed', async () => {
  for (let operations = 0; ; operations += 1) {
    const { device, app } = await usedByMara();
    app.useUserStore.setState({ leaving: 'deletion' });
    await settle();
    app.dieAfter(operations);
    app.useUserStore.getState().clearUserData();
    await settle();
    const next = await start(device);
    expect([...device.keyValue.values()].join()).not.toMatch(/0\.[45]/);
    signIn(next, MARA);
    expect(seen(next)).toEqual({ ...NOTHING, owner: '7' });
    if (!app.isDead()) break;
  }
});

it('a guest who signs in stays the same person, and what they did is told to no service', async () => {
  const app = await start(createTestDevice());
  use(app);
  signIn(app, MARA);
  expect(seen(app)).toEqual({ ...ALL, likedList: [], unsent: [], unsentEpisodes: {} });
  // The account has never heard of the talk, so its next watching counts.
  for (const id of ['2', '2']) void app.useUserStore.getState().handleEngagement(id, 'watch');
  expect(seen(app).unsent).toEqual(['2']);
});

it('a phone restored from a backup shows nobody, and gives back what was not sent', async () => {
  const { device } = await usedByMara();
  device.secrets.clear();
  const app = await start(device);
  expect(seen(app)).toEqual(NOTHING);
  signIn(app, MARA);
  expect(seen(app).unsent).toEqual(['1', '2']);
});

it('records of an earlier version belong to the profile beside them', async () => {
  for (const isSessionThere of [true, false]) {
    const { device } = await usedByMara();
    for (const key of ['user-storage', 'podcast-info-storage', 'videos-progress-storage']) {
      const { owner: _, guestHistory, unsent, leaving, ...state } = device.record(key);
      device.keyValue.set(key, JSON.stringify({ state, version: 0 }));
    }
    if (!isSessionThere) device.secrets.clear();
    expect(seen(await start(device))).toEqual(isSessionThere ? ALL : NOTHING);
  }
});

it.each([
  ['the same account', MARA, { ...ALL, owner: '7' }],
  ['somebody else', NOOR, { ...NOTHING, owner: '8' }],
])('a record that is read only after %s has signed in', async (_case, who, expected) => {
  const { device } = await usedByMara();
  device.failWhen((store, operation) => (store === 'keyValue' && operation === 'get' ? 'error' : undefined));
  const app = await device.start();
  await settle();
  signIn(app, who);
  device.failWhen(() => undefined);
  await vi.waitFor(() => expect(app.usePodcastInfoStore.persist.hasHydrated()).toBe(true), 5_000);
  await vi.waitFor(() => expect(app.useVideosProgressStore.persist.hasHydrated()).toBe(true), 5_000);
  expect(seen(app)).toEqual(expected);
});

it('a record that is read only after somebody has signed in takes none of their lists, and keeps what others left', async () => {
  const { device, app: before } = await usedByMara();
  before.useUserStore.getState().clearUserData();
  await settle();
  device.failWhen((store, operation) => (store === 'keyValue' && operation === 'get' ? 'error' : undefined));
  const app = await device.start();
  await settle();
  signIn(app, NOOR);
  app.useUserStore.getState().favoriteListSet(['5']);
  device.failWhen(() => undefined);
  await vi.waitFor(() => expect(app.useUserStore.persist.hasHydrated()).toBe(true), 5_000);
  expect(app.useUserStore.getState().likedList).toEqual(['5']);
  signIn(app, MARA);
  expect(seen(app).unsent).toEqual(['1', '2']);
});

it('who signs in again after a sign-out that was cut short stays signed in', async () => {
  const { device, app } = await usedByMara();
  app.useUserStore.setState({ leaving: 'signOut' });
  await settle();
  device.failWhen((store) => (store === 'secureStore' ? 'error' : undefined));
  const locked = await device.start();
  await vi.waitFor(() => expect(locked.useUserStore.persist.hasHydrated()).toBe(true), 5_000);
  device.failWhen(() => undefined);
  signIn(locked, MARA);
  await settle();
  expect((await start(device)).useUserStore.getState().isAuthenticated).toBe(true);
});
