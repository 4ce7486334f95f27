/*
 * Each test drives a whole home preparation through its public calls and checks two results side
 * by side: the state that a page would read, and the text that lies in the device's storage.
 * Content travels from `home.catalogue` through a sync round to the candidate, and reaches the
 * page and the storage by a refresh, or directly where nothing was stored yet. The clock is faked
 * and moves only by `pass`, so deadlines are checked just before and just after they fall. Tests
 * share one `keyValue`, which is emptied before each of them.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { keyValue } from '@/platform/keyValue';
import { homeData, homeSnapshot, talk } from './testHome';
import { after, anotherDevice, pass, startHome } from './testStart';

const KEY = '@home_snapshot_v3:anonymous:en';
const DAY_MS = 86_400_000;
/**
 * Differs from the default home by the title of talk 1, which a reader can see. That makes it
 * worth offering, unlike a change of `updatedAt` alone.
 */
const newer = homeData({ videosFromNewest: [talk('1', { title: 'Told anew' }), talk('2')] });
const stored = async () => JSON.parse((await keyValue.get(KEY)) ?? 'null');
/**
 * Writes past the preparation, as an earlier start would have left it. It has to come before
 * `ensureHomeIdentity`, which reads the storage.
 */
const keep = (more = {}) => keyValue.set(KEY, JSON.stringify(homeSnapshot(more)));
const ANONYMOUS = { identity: 'anonymous', locale: 'en' };

beforeEach(async () => {
  // Promises and microtasks stay real, so an `await` goes on without the clock being moved. Day
  // 100 leaves room for snapshots that were applied days ago, and makes `appliedAt: 0` a hundred
  // days old.
  vi.useFakeTimers({ now: 100 * DAY_MS, toFake: ['setTimeout', 'clearTimeout', 'Date'] });
  await keyValue.remove(...(await keyValue.keys()));
});
afterEach(() => void vi.useRealTimers());

it('shows the shipped talks at first, keeps the first good ones and shows them at once without a network', async () => {
  const home = startHome();
  await home.ensureHomeIdentity('anonymous', { locale: 'en' });
  await pass();
  expect(home.state()).toMatchObject({ displayed: home.catalogue, snapshot: null, candidate: null });
  // Talks that no sync has confirmed are shown but not stored; the absent entry becomes null
  // through the 'null' fallback in `stored`.
  expect(await stored()).toBe(null);

  home.catalogue = newer;
  await home.refreshHomeEnrichmentAfterSync();
  // There was no snapshot that a reader could have chosen to keep, so the first synced content
  // goes straight onto the page, without an offer.
  expect(home.state()).toMatchObject({ displayed: newer, promptReady: false, newContentAvailable: false });
  expect(await stored()).toMatchObject({ schemaVersion: 3, ...ANONYMOUS, maxAgeKind: 'normal', data: newer });

  const next = startHome({ isConnected: false });
  // Without a resolver the catalogue cannot be read, so what is displayed can only have come from
  // the storage.
  next.registerHomeDataResolver(null);
  await next.ensureHomeIdentity('anonymous', { locale: 'en' });
  expect(next.state().displayed?.videosFromNewest).toEqual(newer.videosFromNewest);
});

it('offers what a sync brought where it shows, and puts it onto the page when asked', async () => {
  await keep({ appliedAt: Date.now() - 3 * DAY_MS, maxAgeKind: 'short' });
  const home = startHome();
  await home.ensureHomeIdentity('anonymous', { locale: 'en' });
  await home.refreshHomeEnrichmentAfterSync();
  const { displayed } = home.state();
  expect(home.state()).toMatchObject({ promptReady: false, newContentAvailable: false });

  // Only `updatedAt` differs here. No reader would see that, so the round must end without an
  // offer.
  home.catalogue = homeData({ videosFromNewest: [talk('1', { updatedAt: 5 }), talk('2')] });
  await home.refreshHomeEnrichmentAfterSync();
  expect(home.state().promptReady).toBe(false);

  home.catalogue = newer;
  await home.refreshHomeEnrichmentAfterSync();
  expect(home.state()).toMatchObject({ promptReady: true, newContentAvailable: true, updateId: expect.any(Number) });
  // Compared by identity: while the offer stands, the page keeps the very same object, not merely
  // an equal one.
  expect(home.state().displayed).toBe(displayed);

  const refresh = home.refreshHome();
  // A second call during a refresh joins the first one and gets its promise, so two pulls cannot
  // adopt twice.
  expect(home.refreshHome()).toBe(refresh);
  expect(await refresh).toEqual({ success: true, contentUpdated: true });
  // The candidate was already there from the round, so the refresh adopts it without asking for
  // another sync.
  expect(home.sync).not.toHaveBeenCalled();
  expect(home.state()).toMatchObject({ displayed: newer, promptReady: false, updateId: null, refreshing: false });
  // The clock has not moved since the refresh, which is why `appliedAt` can be compared exactly.
  expect(await stored()).toMatchObject({ appliedAt: Date.now(), maxAgeKind: 'short', data: newer });
});

it('offers what a sync brought also when home was just being looked through', async () => {
  for (let steps = 0; steps < 10; steps++) {
    await keep();
    const home = startHome();
    await home.ensureHomeIdentity('anonymous', { locale: 'en' });
    home.catalogue = newer;
    home.setHomeSyncStatus('success');
    await pass();
    home.setHomeSyncStatus('error');
    // Each turn yields to the microtask queue once. The resolution that the 'error' status has
    // just started is thus met by the sync at ten different points, from 0 to 9 steps in, and none
    // of them may swallow the offer.
    for (let step = 0; step < steps; step++) await undefined;
    await home.refreshHomeEnrichmentAfterSync();
    expect(home.state().promptReady, `after ${steps} steps`).toBe(true);
  }
});

it('begins with the newer content that an earlier start prepared, unless it belongs to another snapshot', async () => {
  const old = homeSnapshot({ appliedAt: Date.now() - 8 * DAY_MS });
  // The prepared content carries the same `appliedAt` as the snapshot that it is to replace; this
  // ties the two together. Adopting it at the start leaves that time as it was, so the content
  // does not count as freshly applied.
  await keyValue.setMany({ [KEY]: JSON.stringify(old), [`${KEY}:pending`]: JSON.stringify({ ...old, data: newer }) });
  const home = startHome({ isConnected: false });
  await home.ensureHomeIdentity('anonymous', { locale: 'en' });
  expect(home.state()).toMatchObject({ displayed: newer, snapshot: { appliedAt: old.appliedAt } });

  // One millisecond more makes it another snapshot, and the prepared content no longer fits it.
  await keep({ appliedAt: old.appliedAt + 1 });
  const next = startHome({ isConnected: false });
  await next.ensureHomeIdentity('anonymous', { locale: 'en' });
  expect(next.state()).toMatchObject({ displayed: old.data, candidate: null, newContentAvailable: false });
});

it('at a start with old content waits five seconds for newer', async () => {
  const old = { appliedAt: Date.now() - 8 * DAY_MS };
  await keep(old);
  const home = startHome();
  Object.assign(home, { catalogue: newer, sync: after(2_000, true) });
  const heard = vi.fn();
  home.subscribeForcedHomeRefresh(heard);
  home.markHomeStartupIdentityReady({ identity: 'anonymous', locale: 'en' });
  await home.ensureHomeIdentity('anonymous', { locale: 'en' });
  const waiting = { displayed: null, homeLoaderVisibility: { pullAtom: false, dueLoader: true } };
  expect(home.state()).toMatchObject(waiting);
  // A snapshot was found, but while it is being renewed it does not count as usable, so nobody is
  // led onto a page that shows only its loader.
  expect(home.hasUsableHomeSnapshot('anonymous')).toBe(false);
  await pass(1_900);
  expect(home.state()).toMatchObject(waiting);
  await pass(100);
  expect(home.state()).toMatchObject({
    displayed: newer,
    promptReady: false,
    homeLoaderVisibility: { dueLoader: false },
  });
  expect(await stored()).toMatchObject({ maxAgeKind: 'normal', data: newer });
  // Listeners hear the outcome and how long it took: 1,900 + 100 = 2,000 ms.
  expect(heard).toHaveBeenCalledExactlyOnceWith({ success: true, contentUpdated: true }, 2_000);

  await keep(old);
  const text = await keyValue.get(KEY);
  const slow = startHome();
  Object.assign(slow, { catalogue: newer, sync: after(8_000, true) });
  // Here the identity is ensured before the start claims it, the reverse of above; the wait must
  // begin in either order.
  await slow.ensureHomeIdentity('anonymous', { locale: 'en' });
  slow.markHomeStartupIdentityReady({ identity: 'anonymous', locale: 'en' });
  // The 9,000 ms are longer than the five seconds, so this promise ends with the failed renewal
  // and not by its own timer.
  const wait = slow.waitForPersonalizedHome('anonymous', 9_000);
  await pass(4_900);
  expect(slow.state()).toMatchObject(waiting);
  await pass(200);
  expect(slow.state()).toMatchObject({ displayed: homeData(), refreshing: false, promptReady: false });
  expect(await wait).toBe(false);
  // Now 9,100 ms have passed and the sync has ended at 8,000. The old content is on the page by
  // then, so what came late is only offered, and the stored text stays the same.
  await pass(4_000);
  expect(slow.state()).toMatchObject({ displayed: homeData(), promptReady: true });
  expect(await keyValue.get(KEY)).toBe(text);
});

it.each([
  ['the device is offline', false, 0],
  ['the reader came too late', true, 5_100],
])('shows old content at once where %s', async (_, isConnected, lateMs) => {
  await keep({ appliedAt: 0 });
  const home = startHome({ isConnected });
  home.markHomeStartupIdentityReady({ identity: 'anonymous', locale: 'en' });
  home.setHomeVisible(true); // with its loader
  await pass(lateMs);
  await home.ensureHomeIdentity('anonymous', { locale: 'en' });
  expect(home.state()).toMatchObject({ displayed: homeData(), homeLoaderVisibility: { dueLoader: false } });
  // A repeated claim must not empty a page that already shows something.
  home.markHomeStartupIdentityReady({ identity: 'anonymous', locale: 'en' });
  expect(home.state().displayed).not.toBe(null);
});

it('leaves home as it is when a refresh fails or takes too long', async () => {
  await keep();
  const text = await keyValue.get(KEY);
  const home = startHome();
  await home.ensureHomeIdentity('anonymous', { locale: 'en' });
  await pass();
  home.catalogue = newer;
  const broken = async () => {
    throw new Error('broken');
  };
  // A sync can answer false, throw, or outlast the ten seconds; all three must look alike to the
  // caller.
  for (const sync of [after(0, false), broken, after(11_000, true)]) {
    Object.assign(home, { sync });
    const refresh = home.refreshHome();
    expect(home.state().refreshing).toBe(true);
    await pass(10_000);
    expect(await refresh).toEqual({ success: false, contentUpdated: false });
    expect(home.state()).toMatchObject({ refreshing: false, displayed: homeData() });
  }
  home.setHomeOnline(false);
  // Awaited without moving the clock: offline, the refresh has to end by itself and not at a
  // deadline.
  expect(await home.refreshHome()).toEqual({ success: false, contentUpdated: false });
  // The third sync still had 1,000 ms to run. Its late end must not touch the storage either.
  await pass(2_000);
  expect(await keyValue.get(KEY)).toBe(text);
});

it('a page that shows something is never replaced by a sync, and a pull during a forced refresh makes it the reader’s', async () => {
  await keep({ appliedAt: Date.now() - 8 * DAY_MS, maxAgeKind: 'short' });
  const home = startHome();
  Object.assign(home, { catalogue: newer, sync: after(1_000, true) });
  home.markHomeStartupIdentityReady({ identity: 'anonymous', locale: 'en' });
  await home.ensureHomeIdentity('anonymous', { locale: 'en' });
  // The forced refresh is already running from `ensureHomeIdentity`, so the manual one meets it
  // halfway.
  const refresh = home.refreshHome('manual');
  await pass(1_100);
  expect(await refresh).toMatchObject({ success: true });
  // The forced refresh in the five-second test stores 'normal'; with the reader's pull joined to
  // it, the result is kept as 'short'.
  expect((await stored()).maxAgeKind).toBe('short');
});

it('shows the talks also where the device has no room to keep them', async () => {
  const home = startHome();
  home.setHomeSyncStatus('success');
  vi.spyOn(keyValue, 'set').mockRejectedValueOnce(new Error('full'));
  await home.ensureHomeIdentity('anonymous', { locale: 'en' });
  await pass();
  // The snapshot stays null because the write failed: it stands for what is really stored, while
  // `displayed` does not depend on that.
  expect(home.state()).toMatchObject({ displayed: homeData(), snapshot: null, newContentAvailable: false });
});

it('puts the stored text back when the reader changes during the write', async () => {
  await keep();
  const text = await keyValue.get(KEY);
  const home = startHome();
  home.catalogue = newer;
  await home.ensureHomeIdentity('anonymous', { locale: 'en' });
  await home.refreshHomeEnrichmentAfterSync();
  vi.spyOn(keyValue, 'set').mockImplementationOnce(async (key, value) => {
    void home.ensureHomeIdentity('anonymous', { locale: 'fr' });
    // The write still lands, under the old reader's key and after the language has changed. It
    // goes through `setMany` to get past the spy, and it is this text that has to be taken back.
    await keyValue.setMany({ [key]: value });
  });
  expect(await home.refreshHome()).toEqual({ success: false, contentUpdated: false });
  await pass();
  expect(await keyValue.get(KEY)).toBe(text);
});

it('syncs for content that has grown old, when the app returns and when the network does behind another screen', async () => {
  await keep({ appliedAt: Date.now() - 3 * DAY_MS, maxAgeKind: 'short' });
  const home = startHome();
  await home.ensureHomeIdentity('anonymous', { locale: 'en' });
  await home.refreshHomeIfDue();
  expect(home.sync).toHaveBeenCalledTimes(1);
  // `setHomeOnline` acts only on a change to true, so false has to come first. The index that
  // `forEach` also passes is ignored.
  const reconnect = () => [false, true].forEach(home.setHomeOnline);
  reconnect();
  // Nothing is awaited in between: the sync is requested within the call that reports the
  // connection.
  expect(home.sync).toHaveBeenCalledTimes(2);
  home.setHomeVisible(true);
  reconnect();
  expect(home.sync).toHaveBeenCalledTimes(2);

  // The same three days without the 'short' kind: the content is not due yet.
  await keep({ appliedAt: Date.now() - 3 * DAY_MS });
  const next = startHome();
  await next.ensureHomeIdentity('anonymous', { locale: 'en' });
  await next.refreshHomeIfDue();
  expect(next.sync).not.toHaveBeenCalled();
});

it('syncs for whoever is led onto home, as soon as a sync is possible', async () => {
  const home = startHome();
  await home.ensureHomeIdentity('anonymous', { locale: 'en' });
  expect(await home.requestHomeEntrySync('412')).toBe(false);
  home.registerHomeSyncRequester(null);
  const late = home.requestHomeEntrySync('anonymous');
  await pass(3_000);
  // Registering wakes whoever waits for a requester; 3,000 ms are still within the deadline.
  home.registerHomeSyncRequester(home.sync);
  expect(await late).toBe(true);

  home.registerHomeSyncRequester(null);
  const never = home.requestHomeEntrySync('anonymous');
  await pass(5_000);
  expect(await never).toBe(false);
  // Running out of time is an ordinary end and is not logged; only a sync that throws is.
  expect(home.logError).not.toHaveBeenCalled();
  home.registerHomeSyncRequester(() => Promise.reject(new Error('broken')));
  expect(await home.requestHomeEntrySync('anonymous')).toBe(false);
  expect(home.logError).toHaveBeenCalledWith('HomePreparation.entrySync', expect.any(Error));
});

it('two preparations side by side know nothing of each other', async () => {
  const device = anotherDevice();
  const [reader, guest] = [startHome(), startHome({ keyValue: device, isConnected: false })];
  await Promise.all([reader.ensureHomeIdentity('412', { locale: 'fr' }), guest.ensureHomeIdentity('anonymous')]);
  await pass();
  const before = guest.state();
  expect(before).toMatchObject({ identity: 'anonymous', locale: 'en', displayed: homeData(), generation: 1 });

  Object.assign(reader, { catalogue: newer, sync: after(1_000, true) });
  // A signed-in reader's refresh needs recommendations, and while none are known and no attempt
  // runs, they can only be asked for through this requester.
  reader.registerHomeEnrichmentRequester(reader.enrich);
  const refresh = reader.refreshHome();
  await pass(2_000);
  expect(await refresh).toEqual({ success: true, contentUpdated: true });
  expect(reader.state().displayed).toMatchObject(newer);
  await reader.clearHomePreparation({ preserveSnapshot: true });
  // The same object as before: the other preparation has not even published a state here.
  expect(guest.state()).toBe(before);
  expect(await device.keys()).toEqual([]);
  expect(await keyValue.keys()).toEqual(['@home_snapshot_v3:412:fr']);
});
