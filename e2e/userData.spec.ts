import type { Page } from '@playwright/test';
import { expect, test } from './fixtures';

const ACTIVITY = '/v3/activity/';
const BEAT_MS = 5_000;

/** Asks the service for a session, as the sign-in screen does. */
async function openSession(app: Page): Promise<{ readonly token: string; readonly id: number }> {
  return app.evaluate(async () => {
    const answer = await fetch('https://devices.vyk.example/api/v1/users/authorize/react_native_v1.json', {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify({ email: 'noor@vyk.example', password: 'paper-boats' }),
    });
    return answer.json();
  });
}

async function signIn(app: Page): Promise<string> {
  const { token, ...profile } = await openSession(app);
  await app.evaluate(
    ([accessToken, account]) => {
      const user = window.__app.user.getState();
      user.setTokens(accessToken, 'session-cookie=7');
      user.setProfile({ ...account, lastSync: Date.now() }); // else the next start would take its lists for newer
    },
    [token, profile] as const,
  );
  return token;
}

const like = (app: Page, id: string) =>
  app.evaluate((talk) => window.__app.user.getState().handleEngagement(talk, 'like'), id);
const user = (app: Page) => app.evaluate(() => window.__app.user.getState());
/** All that the key-value store holds. */
const openRecords = async (app: Page) => JSON.stringify(await app.evaluate(() => window.__platform.keyValue()));
/** Opens the app anew, as after a kill. */
async function restart(app: Page): Promise<void> {
  await app.reload();
  await app.waitForFunction(() => window.__app?.user.persist.hasHydrated());
}

test('a like outlives the app and reaches the service once; the session is in no open record', async ({
  app,
  control,
}) => {
  await app.clock.install();
  const token = await signIn(app);
  await like(app, '1003');
  await expect.poll(() => control.log('devices', ACTIVITY)).toHaveLength(1);
  const [upload] = await control.log('devices', ACTIVITY);
  expect(upload).toMatchObject({
    headers: { 'x-access-token': token },
    body: { favorited: [{ op: 'add', id: '1003' }], podcast_activities: [] },
  });

  await expect.poll(async () => (await user(app)).activity.favorited).toEqual([]);
  await app.evaluate(() => window.__app.user.persist.saved());
  await restart(app);
  expect(await user(app)).toMatchObject({ likedList: ['1003'], accessToken: token, cookie: 'session-cookie=7' });
  const records = await openRecords(app);
  expect(records).toContain('1003');
  expect(records).not.toContain(token);
  expect(records).not.toContain('session-cookie');
  await app.clock.runFor(2 * BEAT_MS);
  expect(await control.log('devices', ACTIVITY)).toHaveLength(1);
});

test('what an earlier release has stored is taken over once', async ({ app }) => {
  const { token, ...profile } = await openSession(app);
  const slices = {
    user: {
      isAuthenticated: true,
      accessToken: token,
      cookie: 'session-cookie=7',
      profile,
    },
    userSettings: { appTheme: 'light' },
    podcastInfo: { progress: { e1: 0.5 } },
    videosProgress: { 7: 0.25 },
  };
  await app.evaluate(async (earlier) => {
    const stored = Object.entries(earlier).map(([name, state]) => [name, JSON.stringify(state)]);
    await window.__platform.setKeyValue({ 'persist:primary': JSON.stringify(Object.fromEntries(stored)) });
  }, slices);
  // Nothing is there yet of the release that takes it over.
  await app.goto('/favicon.ico');
  await app.evaluate(
    () =>
      new Promise((resolve, reject) => {
        Object.assign(indexedDB.deleteDatabase('keyValue'), { onsuccess: resolve, onerror: reject });
      }),
  );
  await app.goto('/app');
  await app.waitForFunction(() => window.__app?.user.persist.hasHydrated());
  const records = async () => {
    const pairs = await app.evaluate(() => window.__platform.keyValue());
    const names = ['user-settings-storage', 'podcast-info-storage', 'videos-progress-storage'];
    return names.map((name) => JSON.parse(pairs[name] ?? '{}').state);
  };
  await expect
    .poll(records)
    .toMatchObject([{ appTheme: 'light', autoplay: true }, { progress: { e1: 0.5 } }, { progress: { 7: 0.25 } }]);
  await expect.poll(async () => (await user(app)).accessToken).toBe(token);
  await expect.poll(() => openRecords(app)).not.toContain(token);
});

test('likes and saves made while the service is overloaded for minutes are kept, here and there', async ({
  app,
  control,
}) => {
  await app.clock.install();
  await restart(app);
  const token = await signIn(app);
  await control.fault({ host: 'devices', status: 503 });
  const [liked, saved] = ['71001', '71006'];
  await like(app, liked);
  await app.evaluate((id) => window.__app.user.getState().handleEngagement(id, 'save'), saved);
  const tries = async () => {
    await app.clock.runFor(10_000);
    return (await control.log('devices', ACTIVITY)).length;
  };
  // Three together, then three of each alone: so many refusals, and both would be given up.
  await expect.poll(tries, { intervals: [100] }).toBeGreaterThanOrEqual(9);
  await control.clearFaults();
  const refresh = () =>
    app.evaluate(() => window.__app.user.getState().fetchDataAuthenticated({ isForegroundRefresh: true }));
  const lists = async () => {
    const { likedList, savedList } = await user(app);
    return [likedList, savedList];
  };
  await refresh();
  expect(await lists()).toEqual([[liked], [saved]]);

  await expect
    .poll(async () => {
      await app.clock.runFor(BEAT_MS);
      return (await user(app)).activity;
    })
    .toEqual({ favorited: [], queued: [], watched: [] });
  const profile = await app.evaluate(async (accessToken) => {
    const address = 'https://devices.vyk.example/api/v1/profile/react_native_v1.json';
    return (await fetch(address, { headers: { 'x-access-token': accessToken } })).json();
  }, token);
  const ids = (list: readonly { readonly id: number }[]) => list.map(({ id }) => String(id));
  expect([ids(profile.favorites), ids(profile.queue)]).toEqual([[liked], [saved]]);
  await refresh();
  expect(await lists()).toEqual([[liked], [saved]]);
});

test('a refused upload is tried three times; without a network nothing is given up', async ({
  app,
  control,
  context,
}) => {
  await app.clock.install();
  await restart(app);
  await signIn(app);
  await control.fault({ host: 'devices', path: ACTIVITY, status: 422 });
  await like(app, '1003');
  const pending = async () => (await user(app)).activity.favorited.length;
  // Three beats as they come: a clock that is put forward would end the requests that a busy machine has yet to answer.
  await expect.poll(pending).toBe(0);
  expect(await control.log('devices', ACTIVITY)).toHaveLength(3);

  await control.clearFaults();
  await control.clearLog();
  await context.setOffline(true);
  await like(app, '1004');
  await app.clock.runFor(30 * BEAT_MS);
  expect(await pending()).toBe(1);
  await context.setOffline(false);
  await app.clock.runFor(BEAT_MS);
  await expect.poll(pending).toBe(0);
  expect(await control.log('devices', ACTIVITY)).toHaveLength(1);
});
