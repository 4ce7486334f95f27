/*
 * Plays home through days and weeks of fake time and checks how old the talks are that a reader
 * finds. Talks are named after the day they appeared, so "newer" is a comparison of numbers, both
 * for what is displayed and for what is stored. A test stores homes of a chosen age, starts a
 * preparation over that storage, lets time pass in steps and then compares. Storage outlives a
 * start, which is how one start can find what the one before it left.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { keyValue } from '@/platform/keyValue';
import type { HomeData, HomeSnapshot } from './snapshot';
import { homeData, homeSnapshot, talk } from './testHome';
import { after, pass, startHome } from './testStart';

const DAY_MS = 86_400_000;
const MARA = '412';

// The clock begins on day 1000, so that even a home of 200 days ago has a positive day as its
// talk's name. Timers other than the ones listed stay real. Storage is shared between tests, and a
// home left there would be found by the next one.
beforeEach(async () => {
  vi.useFakeTimers({ now: 1_000 * DAY_MS, toFake: ['setTimeout', 'clearTimeout', 'Date'] });
  await keyValue.remove(...(await keyValue.keys()));
});
afterEach(() => void vi.useRealTimers());

const STEP_MS = 500;

/** In steps, for storage to keep up. */
async function wait(ms: number): Promise<void> {
  // A remainder counts as a whole step: 5_500 ms makes eleven steps, 5_600 would make twelve.
  for (let passed = 0; passed < ms; passed += STEP_MS) await pass(STEP_MS);
}

type Home = ReturnType<typeof startHome>;

const today = () => Math.floor(Date.now() / DAY_MS);
/** The catalogue has a new talk each day, which is named after it. */
const catalogue = () =>
  homeData({
    videosFromNewest: [0, 1, 2].map((days) => talk(`${today() - days}`)),
    userRecommendedVideos: [talk('7'), talk('9')],
  });
/**
 * Nothing displayed and a home without talks both give 0, which is older than any day used here,
 * so "greater than 0" also says that there is something to see.
 */
const newestOf = (data: HomeData | null | undefined) => Number(data?.videosFromNewest[0]?.id ?? 0);
const shown = (home: Home) => newestOf(home.state().displayed);

/** The newest talk that is stored of any home of this reader. */
async function newestStored(identity: string, locale: string): Promise<number> {
  const key = `@home_snapshot_v3:${identity}:${locale}`;
  // New content waits under the pending key beside the home in force, so both are read and the
  // newer counts. A missing entry is parsed as null and gives 0.
  const texts = await Promise.all([key, `${key}:pending`].map(keyValue.get));
  return Math.max(0, ...texts.map((text) => newestOf((JSON.parse(text ?? 'null') as HomeSnapshot | null)?.data)));
}

/**
 * A `key` of ":pending" stores the home as the prepared one instead of the one in force.
 */
const keep = (home: HomeSnapshot, key = '') =>
  keyValue.set(`@home_snapshot_v3:${home.identity}:${home.locale}${key}`, JSON.stringify(home));

/** A home of that many days ago. */
const homeOf = (identity: string, days: number, more: Partial<HomeSnapshot> = {}) =>
  homeSnapshot({
    identity,
    appliedAt: Date.now() - days * DAY_MS,
    maxAgeKind: identity === MARA ? 'short' : 'normal',
    data: homeData({ videosFromNewest: [talk(`${today() - days}`)], userRecommendedVideos: [talk('9')] }),
    ...more,
  });

interface Services {
  /**
   * null stands for recommendations that can't be had; left out, the start uses talk 7.
   */
  readonly recommendations?: readonly number[] | null;
  readonly sync?: () => Promise<boolean>;
  readonly enrich?: () => Promise<void>;
}

/** The app as its start leaves it, with home in front. */
async function start(identity: string, services: Services = {}): Promise<Home> {
  const home = startHome();
  // The services come last, so that they replace the defaults, and all are in place before the
  // identity is, because preparing home may use them at once.
  Object.assign(home, { catalogue: catalogue(), recommendations: [7], ...services });
  // Must come before the identity is ensured: this word from start-up lets a home that is too old
  // be held back for newer content.
  home.markHomeStartupIdentityReady({ identity, locale: 'en' });
  await home.ensureHomeIdentity(identity, { locale: 'en' });
  // A guest has no recommendations to fetch, so the requester is registered for the account alone.
  if (identity === MARA) home.registerHomeEnrichmentRequester(home.enrich);
  home.setHomeVisible(true);
  return home;
}

it.each([
  ['can’t be had', false],
  ['are late', true],
])('recommendations that %s hold back no other talk, at a start and by a pull', async (_, isLate) => {
  await keep(homeOf(MARA, 3));
  const home = await start(MARA, { recommendations: null });
  // Begins an attempt and then neither completes nor fails it, so whoever waits for it without a
  // deadline would wait for good.
  const neverEnds = (identity: string) => {
    home.beginHomeEnrichment(identity);
    return new Promise(() => {});
  };
  // Replaces the requester that `start` registered, since the latest registration counts.
  if (isLate) home.registerHomeEnrichmentRequester(neverEnds);
  await wait(5_000);
  expect(shown(home)).toBe(today());
  // Talk 9 alone is what the stored home recommended; the catalogue's own list would be 7 and 9.
  // So the new talks were joined to the old recommendations.
  expect(home.state()).toMatchObject({
    displayed: { userRecommendedVideos: [{ id: '9' }] },
    snapshot: { maxAgeKind: 'short', appliedAt: expect.any(Number) },
    promptReady: false,
  });

  vi.setSystemTime(Date.now() + DAY_MS);
  // The catalogue is fixed when it is built and doesn't follow the clock, so it is built again
  // after each jump in time.
  home.catalogue = catalogue();
  const pull = home.refreshHome();
  // Time has to pass before the pull is awaited: its timers are fake, and awaiting it first could
  // hang the test.
  await wait(10_000);
  expect(await pull).toEqual({ success: true, contentUpdated: true });
  expect(shown(home)).toBe(today());
});

it('on a slow line a start shows what the one before it has prepared, and that stays due', async () => {
  for (const recommendations of [[7], null]) {
    await keep(homeOf(MARA, 30));
    for (let starts = 0; starts < 3; starts++) {
      // The sync takes 8 seconds, longer than the 5 that old content may hold back home, so each
      // start gives up waiting before it ends.
      const home = await start(MARA, { recommendations, sync: after(8_000, true) });
      await pass(4_900);
      expect(home.state().displayed).toBe(null);
      await pass(100);
      // The first start has just the home of 30 days ago. It then prepares that day's talks, and
      // the clock moves on by a day, so the next start shows talks that are 1 day old.
      expect(shown(home), `start ${starts}`).toBe(today() - (starts === 0 ? 30 : 1));
      await wait(10_000);
      // Showing prepared talks doesn't renew the date of the home, which is why the following
      // start waits for newer content again.
      expect(home.state().snapshot?.appliedAt).toBeLessThan(Date.now() - 29 * DAY_MS);
      vi.setSystemTime(Date.now() + DAY_MS);
    }
  }
});

it('a service that fails at once holds up no start, however long recommendations take', async () => {
  await keep(homeOf(MARA, 30));
  const home = await start(MARA, { sync: after(100, false), enrich: () => new Promise(() => {}) });
  // The sync has failed after 100 ms, so home must be there long before the deadline of 5 seconds,
  // although the recommendations are still awaited.
  await pass(200);
  expect(shown(home)).toBe(today() - 30);
});

// The numbers are ages in days: of the account's home, of the guest's, and of the newest talk
// expected. With 20 and 2, the account's is due and older than a guest's that isn't, so the
// guest's is taken over; with 200 and 100 both are due, and the catalogue has to provide.
it.each([
  ['the home that they left', 1, 0, 1],
  ['what a guest saw since, where their own is old', 20, 2, 2],
  ['today’s talks, where both are old', 200, 100, 0],
  ['today’s talks, where the only one is a guest’s old one', null, 100, 0],
])('whoever signs in again finds %s', async (_, own, guest, expected) => {
  if (own !== null) await keep(homeOf(MARA, own));
  await keep(homeOf('anonymous', guest));
  const home = startHome();
  Object.assign(home, { catalogue: catalogue(), recommendations: [7] });
  home.registerHomeEnrichmentRequester(home.enrich);
  await home.ensureHomeIdentity(MARA, { locale: 'en', isFirstLogin: true });
  home.setHomeSyncStatus('success');
  await pass(200);
  expect(shown(home)).toBe(today() - expected);
});

it('an account’s first home from the catalogue that came with the app is made anew once that is synced', async () => {
  const old = homeData({ videosFromNewest: [talk('1')] });
  const home = startHome();
  Object.assign(home, { catalogue: old, recommendations: [7] });
  await home.ensureHomeIdentity(MARA, { locale: 'en', isFirstLogin: true });
  await pass();
  expect(shown(home)).toBe(1);
  expect(home.state().snapshot?.appliedAt).toBe(0); // due, should the sync never end
  // Replaced before the sync is reported, because that report makes home resolve its content
  // again.
  home.catalogue = catalogue();
  home.setHomeSyncStatus('success');
  await pass();
  expect(shown(home)).toBe(today());
  expect(home.state().snapshot).toMatchObject({ appliedAt: Date.now(), maxAgeKind: 'short' });
});

describe.each(['anonymous', MARA])('on the very first start of %s', (identity) => {
  it.each([false, true])(
    'today’s talks come at once, or once home was touched, by the pill and when it is left: %s',
    async (isTouched) => {
      const home = startHome();
      home.catalogue = homeData({ videosFromNewest: [talk('1')] });
      await home.ensureHomeIdentity(identity, { locale: 'en', isFirstLogin: identity === MARA });
      await pass();
      home.setHomeVisible(true);
      if (identity === MARA) home.registerHomeEnrichmentRequester(home.enrich);
      // From here on the reader is using home, so new talks may be offered but must not replace
      // what is displayed.
      if (isTouched) home.noteHomeTouched();
      home.catalogue = catalogue();
      home.setHomeSyncStatus('success');
      // The second sync brings nothing newer and must neither withdraw the offer nor make one
      // where the talks are already shown.
      for (let syncs = 1; syncs <= 2; syncs++) {
        void home.refreshHomeEnrichmentAfterSync();
        await pass(200);
        expect(shown(home)).toBe(isTouched ? 1 : today());
        expect(await newestStored(identity, 'en')).toBe(today());
        const offer = { promptReady: isTouched, newContentAvailable: isTouched };
        expect(home.state(), `after sync ${syncs}`).toMatchObject(offer);
      }
      // Leaving home applies what was offered, and with that the offer is gone.
      home.setHomeVisible(false);
      expect(shown(home)).toBe(today());
      expect(home.state()).toMatchObject({ promptReady: false, newContentAvailable: false });
    },
  );
});

it('a talk that was withdrawn stays for as long as home is looked at, and no longer', async () => {
  const data = homeData({ videosFromNewest: [talk('1'), talk('2')] });
  const snapshot = homeOf('anonymous', 8, { data });
  await keep(snapshot);
  // The withdrawn talk is in both stored copies, so cleaning one of them wouldn't be enough.
  await keep(snapshot, ':pending');
  const home = await start('anonymous', { sync: after(60_000, true) });
  await wait(5_000);
  home.withdrawn.add('1').add('3');
  void home.refreshHomeEnrichmentAfterSync();
  await pass();
  expect(home.state().displayed).toEqual(data);
  home.setHomeVisible(false);
  const rest = { videosFromNewest: [talk('2')], ribbonContents: { 60: [] } };
  expect(home.state().displayed).toMatchObject(rest);
  // Without a connection, this start has to show what is stored, which proves that the talk has
  // left storage as well.
  const next = startHome({ isConnected: false });
  await next.ensureHomeIdentity('anonymous', { locale: 'en' });
  expect(next.state().displayed?.videosFromNewest.map(({ id }) => id)).not.toContain('1');
});

const DAYS = [1, 7, 90];
const WAYS: Readonly<Record<string, Services>> = {
  'all is well': {},
  'there are no recommendations': { recommendations: null },
  'the line is slow': { sync: after(8_000, true) },
  'no sync succeeds': { sync: after(100, false) },
};
it.each(DAYS.flatMap((days) => Object.entries(WAYS).map(([title, way]) => [days, title, way] as const)))(
  '%i days apart, and %s: nobody finds older talks than the phone has for them',
  async (days, _, way) => {
    const restart = (identity: string) => start(identity, way);
    const look = async (home: Home, identity: string, locale: string, change: () => Promise<unknown>) => {
      vi.setSystemTime(Date.now() + days * DAY_MS);
      home.catalogue = catalogue();
      home.setHomeVisible(false);
      // Read before the change, which may itself write to storage and so move the mark to compare
      // with.
      const stored = await newestStored(identity, locale);
      await change();
      home.setHomeVisible(true);
      // Just past the 5 seconds for which old content may hold back home, so something must be
      // displayed by now.
      await wait(5_500);
      expect(shown(home), `${identity} ${locale}`).toBeGreaterThanOrEqual(stored);
      expect(shown(home)).toBeGreaterThan(0);
      if (way === WAYS['all is well']) expect(shown(home)).toBeGreaterThan(today() - 7);
      // Together with the wait before, this outlasts the slow sync of 8 seconds, so its content
      // can be stored.
      await wait(9_000);
      // So that the next start begins with it, whatever the services gave.
      if (way !== WAYS['no sync succeeds']) expect(await newestStored(identity, locale)).toBeGreaterThan(0);
    };
    let home = await restart('anonymous');
    home.setHomeSyncStatus('pending');
    await wait(9_000);
    // In the second round the account comes back to homes that it left in the first, in both
    // languages.
    for (let rounds = 0; rounds < 2; rounds++) {
      const signIn = async () => {
        await home.ensureHomeIdentity(MARA, { isFirstLogin: true });
        home.registerHomeEnrichmentRequester(home.enrich);
        // Not awaited, as in the app's own flow the sync runs on while `look` moves the time that
        // it needs.
        void home.requestHomeEntrySync(MARA);
      };
      const signOut = async () => {
        // The account's stored homes are kept for the next sign-in; the guest's home is begun
        // without waiting for this to settle.
        void home.clearHomePreparation({ identity: MARA, preserveSnapshot: true });
        home.registerHomeEnrichmentRequester(null);
        await home.ensureHomeIdentity('anonymous', { locale: 'en' });
      };
      await look(home, MARA, 'en', signIn);
      await look(home, MARA, 'fr', () => home.ensureHomeIdentity(MARA, { locale: 'fr' }));
      await look(home, MARA, 'en', () => home.ensureHomeIdentity(MARA, { locale: 'en' }));
      await look(home, 'anonymous', 'en', signOut);
      vi.setSystemTime(Date.now() + days * DAY_MS);
      const stored = await newestStored('anonymous', 'en');
      // A new preparation over the same storage: what the running one held in memory is gone, and
      // just the stored homes carry over.
      home = await restart('anonymous');
      await wait(5_500);
      expect(shown(home), 'after a restart').toBeGreaterThanOrEqual(stored);
    }
  },
);
