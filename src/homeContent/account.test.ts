/*
 * Checks how home's preparation treats an account: its recommendations, its stored snapshots, and
 * what happens at sign-in, change of language and sign-out. Each test starts a home with
 * `startHome`, sets the catalogue and recommendations it will find, calls the preparation's
 * methods and lets time go by with `pass`. What is shown (`displayed`) and what is merely offered
 * (`candidate`, `promptReady`) are checked apart, since an offer mustn't change the page. Storage
 * is shared by the tests and emptied before each.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { keyValue } from '@/platform/keyValue';
import { homeData, homeSnapshot, talk } from './testHome';
import { pass, startHome } from './testStart';

/**
 * Snapshots are stored by identity and language, so this is the home of account 412 in English.
 */
const KEY = '@home_snapshot_v3:412:en';
const personal = homeData({ userRecommendedVideos: [talk('7'), talk('9')] });
/**
 * `more` is spread last, so a test can replace single fields, the identity among them.
 */
const snapshotOf = (identity: string, more = {}) => JSON.stringify(homeSnapshot({ identity, ...more }));
const recommended = (data: { readonly userRecommendedVideos: readonly { readonly id: string }[] } | null) =>
  data?.userRecommendedVideos.map(({ id }) => id);

beforeEach(async () => {
  // Only timeouts and the date are faked. The clock stands at 10,000,000,000 ms, so an `appliedAt`
  // of 0 is long past.
  vi.useFakeTimers({ now: 10_000_000_000, toFake: ['setTimeout', 'clearTimeout', 'Date'] });
  await keyValue.remove(...(await keyValue.keys()));
});
afterEach(() => void vi.useRealTimers());

/** Signed in since long, with a home that was stored before. */
async function startSignedIn() {
  // Must be stored before the identity is set, or there would be no earlier home to show.
  await keyValue.set(KEY, snapshotOf('412'));
  const home = startHome();
  home.catalogue = personal;
  await home.ensureHomeIdentity('412', { locale: 'en' });
  home.registerHomeEnrichmentRequester(home.enrich);
  await pass();
  return home;
}

it('after a sync fetches the recommendations once and offers them when all their talks are there', async () => {
  const home = await startSignedIn();
  // The catalogue has talks 7 and 9 but not 11, so for now there must be no offer, not even a
  // partial one.
  home.recommendations = [7, 9, 11];
  void home.refreshHomeEnrichmentAfterSync();
  await pass(100);
  expect(home.state()).toMatchObject({ candidate: null, promptReady: false });
  // The talks stand here in reverse, and the offer is still expected as 7, 9, 11: the order is
  // that of the recommendations, not of the catalogue.
  home.catalogue = homeData({ userRecommendedVideos: [talk('11'), talk('9'), talk('7')] });
  home.setHomeSyncStatus('success'); // as any other reason to look again
  await pass();
  expect(recommended(home.state().candidate)).toEqual(['7', '9', '11']);
  expect(home.state()).toMatchObject({ promptReady: true, displayed: homeData() });
  // The second look at the catalogue uses the recommendations already fetched. The count runs from
  // the start, so the start with a stored home asked for none either.
  expect(home.enrich).toHaveBeenCalledTimes(1);

  // Without recommendations there is nothing new to offer; what was offered goes, what is shown stays.
  home.recommendations = null;
  void home.refreshHomeEnrichmentAfterSync();
  await pass(100);
  expect(home.state()).toMatchObject({ candidate: null, promptReady: false, updateId: null, displayed: homeData() });
});

it('a pull brings new recommendations, or where there are none today’s other talks beside those shown so far', async () => {
  const home = await startSignedIn();
  home.recommendations = [9];
  // Not awaited yet: the refresh needs the faked time to go on, and an `await` here would wait for
  // ever.
  const refresh = home.refreshHome();
  await pass(100);
  expect(await refresh).toEqual({ success: true, contentUpdated: true });
  // Unlike the offer after a sync, a pull goes straight to the page and leaves no prompt behind.
  expect(recommended(home.state().displayed)).toEqual(['9']);
  expect(home.state()).toMatchObject({ promptReady: false, refreshing: false });

  home.recommendations = null;
  home.catalogue = { ...personal, videosFromNewest: [talk('10'), talk('1')] };
  const general = home.refreshHome();
  await pass(100);
  expect(await general).toEqual({ success: true, contentUpdated: true });
  expect(home.state()).toMatchObject({
    displayed: { videosFromNewest: [{ id: '10' }, { id: '1' }] },
    promptReady: false,
  });
  // The newest talks were replaced by 10 and 1, while the recommendation from the first pull
  // stays.
  expect(recommended(home.state().displayed)).toEqual(['9']);
});

it('only the latest attempt counts, and only for its reader', async () => {
  const home = await startSignedIn();
  home.setHomeSyncStatus('success');
  const state = home.state();
  // Account 77 isn't the present reader: it gets -1 in place of an attempt number, and the state
  // stays the very same object.
  expect(home.beginHomeEnrichment('77')).toBe(-1);
  expect(home.state()).toBe(state);
  const early = home.beginHomeEnrichment('412');
  const late = home.beginHomeEnrichment('412');
  // The second `beginHomeEnrichment` has outdated this attempt, so its result is dropped.
  home.completeHomeEnrichment('412', early, [9]);
  await pass();
  expect(home.state().candidate).toBe(null);
  // The number 7 and the text '7' name the same talk, and it comes out once.
  home.completeHomeEnrichment('412', late, [7, '7', 9], { 7: 'token' });
  await pass();
  expect(recommended(home.state().candidate)).toEqual(['7', '9']);
  expect(home.state().candidate?.recommendationTokens).toEqual({ 7: 'token' });
  // A failure is matched to its attempt as well: the early one leaves the offer, the late one
  // takes it away but not what is displayed.
  home.failHomeEnrichment('412', early);
  expect(home.state().candidate).not.toBe(null);
  home.failHomeEnrichment('412', late);
  expect(home.state()).toMatchObject({ candidate: null, displayed: homeData() });
});

it('old content of an account waits at the start for its recommendations too', async () => {
  // Applied at 0, this snapshot is too old to be shown at once, unlike the one in `startSignedIn`.
  await keyValue.set(KEY, snapshotOf('412', { appliedAt: 0 }));
  const home = startHome();
  Object.assign(home, { catalogue: personal, recommendations: [7, 9] });
  home.markHomeStartupIdentityReady({ identity: '412', locale: 'en' });
  await home.ensureHomeIdentity('412', { locale: 'en' });
  const isReady = home.waitForPersonalizedHome('412');
  await pass(2_000);
  // Two seconds on, nothing is displayed, because nobody can be asked for recommendations until
  // the requester is registered below.
  expect(home.state().displayed).toBe(null);
  home.registerHomeEnrichmentRequester(home.enrich);
  await pass(200);
  expect(await isReady).toBe(true);
  expect(recommended(home.state().displayed)).toEqual(['7', '9']);
});

it('a first sign-in starts with what was on the screen and is offered its own content once', async () => {
  // The anonymous home is stored with recommendations 7 and 9, to show that they don't pass to the
  // account: its own snapshot is expected below with an empty list.
  await keyValue.set('@home_snapshot_v3:anonymous:en', snapshotOf('anonymous', { data: personal }));
  const home = startHome();
  home.catalogue = personal;
  await home.ensureHomeIdentity('anonymous', { locale: 'en' });
  const signIn = () => home.ensureHomeIdentity('412', { isFirstLogin: true });
  await signIn();
  expect(home.state()).toMatchObject({ displayed: homeData(), identityGeneration: 2 });
  expect(await home.waitForGenericHome('412')).toBe(true);
  // A repeated call returns the same promise, and the generation stays at 2, so nothing is begun
  // anew.
  expect(signIn()).toBe(signIn());
  expect(home.state().generation).toBe(2);
  await pass();
  const stored = JSON.parse((await keyValue.get(KEY)) ?? 'null');
  expect(stored).toMatchObject({ identity: '412', maxAgeKind: 'short', data: { userRecommendedVideos: [] } });

  home.setHomeSyncStatus('success');
  const enrich = async () => {
    // The inner call runs first and gives the number of the attempt that is then completed with
    // talks 7 and 9.
    home.completeHomeEnrichment('412', home.beginHomeEnrichment('412'), [7, 9]);
    await pass();
    return home.state();
  };
  const first = await enrich();
  expect(first).toMatchObject({ promptReady: true, displayed: homeData() });
  // Nobody has seen the offer yet, so the next attempt makes it again.
  expect(await enrich()).toMatchObject({ promptReady: true, updateId: first.updateId });
  // From here the offer counts as seen. The same recommendations then raise no second prompt,
  // though the new content stays available.
  home.setHomeVisible(true);
  expect(await enrich()).toMatchObject({ promptReady: false, newContentAvailable: true });
});

it('a first sign-in on an empty device shows the first talks that there are', async () => {
  const home = startHome();
  // Without a resolver there are no talks to be had, so the wait below stays open for its first
  // second.
  home.registerHomeDataResolver(null);
  await home.ensureHomeIdentity('412', { locale: 'en', isFirstLogin: true });
  const isReady = home.waitForGenericHome('412');
  await pass(1_000);
  expect(home.state().displayed).toBe(null);
  home.registerHomeDataResolver(async () => homeData());
  // A status of `pending` is enough: the first talks are shown before the sync has succeeded.
  home.setHomeSyncStatus('pending');
  expect(await isReady).toBe(true);
  await pass();
  expect(await keyValue.get(KEY)).toContain('"maxAgeKind":"short"');
});

it('waits end when the reader changes or the time is over', async () => {
  const home = startHome();
  home.registerHomeDataResolver(null);
  await home.ensureHomeIdentity('412', { locale: 'en' });
  const left = home.waitForGenericHome('412');
  // Clearing ends an open wait with false; otherwise its caller would hang until the time limit.
  void home.clearHomePreparation();
  expect(await left).toBe(false);
  await home.ensureHomeIdentity('412', { locale: 'en' });
  const late = home.waitForPersonalizedHome('412', 3_000);
  await pass(3_000);
  expect(await late).toBe(false);
  // Neither the wait that was broken off nor the one that ran out may leave a timer behind.
  expect(vi.getTimerCount()).toBe(0);
});

it('another language keeps the account, shows what is stored in it and fetches the recommendations again', async () => {
  const home = await startSignedIn();
  const { identityGeneration, generation } = home.state();
  home.recommendations = [7];
  await home.ensureHomeIdentity('412', { locale: 'pt_BR' });
  // `pt_BR` is kept as `pt-br`. The generation goes up by one for the new page, while
  // `identityGeneration` stays because the account is the same.
  expect(home.state()).toMatchObject({ identityGeneration, generation: generation + 1, locale: 'pt-br' });
  await pass(100);
  expect(home.enrich).toHaveBeenCalledExactlyOnceWith('412');
});

it('a sign-out keeps an account’s home on the device, a deletion and another account don’t', async () => {
  const keysOf = async () => (await keyValue.keys()).sort();
  // Account 4120 begins with the same digits as 412, so a removal by too short a prefix would take
  // its home too.
  const kept = ['@home_snapshot_v3:anonymous:en', KEY, `${KEY}:pending`, '@home_snapshot_v3:4120:en', 'other'];
  const start = async () => {
    const home = startHome();
    home.registerHomeDataResolver(null);
    await home.ensureHomeIdentity('412', { locale: 'en' });
    await pass();
    // Written after the start, so each case begins with the full set of keys whatever the one
    // before has removed.
    await keyValue.setMany(Object.fromEntries(kept.map((key) => [key, '{"identity":"412"}'])));
    return home;
  };
  // With `preserveSnapshot` only the pending entry goes, and the account's home stays for the next
  // sign-in.
  await (await start()).clearHomePreparation({ identity: '412', preserveSnapshot: true });
  expect(await keysOf()).toEqual(kept.filter((key) => !key.endsWith('pending')).sort());
  // Without options both entries of 412 go, and those of 4120 and of the anonymous reader stay.
  await (await start()).clearHomePreparation();
  expect(await keysOf()).toEqual(kept.filter((key) => !key.startsWith(KEY)).sort());
  const home = await start();
  // Account 77 isn't the one that home was started for, so nothing is removed. Confirming 412
  // removes the home of 4120 and keeps its own entries, the anonymous home and the foreign key.
  await home.confirmHomeAccount('77');
  expect(await keysOf()).toEqual([...kept].sort());
  await home.confirmHomeAccount('412');
  expect(await keysOf()).toEqual(kept.filter((key) => !key.includes('4120')).sort());
});
