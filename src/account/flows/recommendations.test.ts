/*
 * Runs the recommendation requests against a test database, with the service answers replaced by
 * mocks. Each test starts with home belonging to 412, and a requester remembers the home it was
 * created under. An answer passes through registration, cookie, talk lookup and storage, with a
 * check of that home between the waits. The last two tests cover registration and the reading of
 * topics.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import * as client from '@/account/sailthru';
import * as databaseFront from '@/data/database/front';
import { type LiveStoreDatabase, videosFromSync } from '@/data/database/schema';
import { openTestDatabase, talk } from '@/data/database/testDatabase';
import * as fetching from '@/data/queries/fetchAndPersistVideo';
import { getUserListVideos, USER_RECOMMENDATIONS_LIST_ID } from '@/data/queries/userLists';
import { devicesApi } from '@/data/services/devicesApi';
import { ensureHomeIdentity } from '@/homeContent/homePreparation';
import { keyValue } from '@/platform/keyValue';
import {
  createHomeRecommendationsRequester,
  createSailthruIdentityRegistration,
  getSailthruMotopicatorSettings,
  requestHomeRecommendations,
} from './recommendations';

vi.mock('@/data/database/front');
vi.mock('@/data/queries/fetchAndPersistVideo');
// Spying keeps the real implementations unless a test replaces them; the topics test relies on the
// real filtering of profile variables.
vi.mock('@/account/sailthru', { spy: true });

const getContent = vi.spyOn(devicesApi, 'getPersonalizedContent');
const getVars = vi.spyOn(devicesApi, 'getVars');
const resolve = vi.mocked(client.resolveRecommendations);
for (const level of ['info', 'warn'] as const) vi.spyOn(console, level).mockReturnValue();
let database: LiveStoreDatabase;
const stored = () => getUserListVideos(database, USER_RECOMMENDATIONS_LIST_ID);

beforeEach(async () => {
  database = await openTestDatabase();
  await database.insert(videosFromSync).values(talk('7', { slug: 'tides', title: 'Tides' }));
  vi.mocked(databaseFront.getLiveStoreDatabase).mockResolvedValue(database);
  getContent.mockResolvedValue({ ok: true, status: 200, data: [] });
  getVars.mockResolvedValue({ ok: true, status: 200, data: { keys: { cookie: 'ada' } } });
  resolve.mockResolvedValue({ talks: [{ id: 9 }, { id: 7 }, { id: 8 }], unanswered: 0 });
  // Of the recommended 9, 7 and 8, the catalogue holds 7 and only 9 can be fetched; null for 8
  // leaves it out.
  vi.mocked(fetching.fetchAndPersistVideoFromApi).mockImplementation(async (_, id) =>
    id === '9' ? ({ id } as never) : null,
  );
  await ensureHomeIdentity('412', { locale: 'en' });
});
afterEach(() => {
  vi.useRealTimers();
  vi.clearAllMocks();
});

it('keeps the talks that the catalogue has or gets, in their order, and the cookie for later', async () => {
  const request = createHomeRecommendationsRequester({ identity: '412', email: 'ada@vyk.example' });
  expect(await request('412')).toEqual([{ id: 9 }, { id: 7 }]);
  expect(await stored()).toEqual(['9', '7']);
  expect(await keyValue.get('sailthru_cookie')).toBe('ada');

  // One unanswered talk rejects the request before anything is written, so the list stored by the
  // first request survives.
  resolve.mockResolvedValue({ talks: [{ id: 7 }], unanswered: 1 });
  await expect(request('412')).rejects.toThrow('incomplete');
  expect(await stored()).toEqual(['9', '7']);
});

it('serves the user whom it was made for, and nobody after them', async () => {
  const request = createHomeRecommendationsRequester({ identity: '412', email: 'ada@vyk.example' });
  await expect(request('77')).rejects.toThrow('Home identity changed');
  // The request passes its first check synchronously and is waiting when home moves to 77; a later
  // check then rejects it.
  const running = expect(request('412')).rejects.toThrow('Home identity changed');
  await ensureHomeIdentity('77', { locale: 'en' });
  await running;
  // The identity matches again, but its generation is no longer the one taken when the requester
  // was created, so the old requester stays refused.
  await ensureHomeIdentity('412', { locale: 'en' });
  await expect(request('412')).rejects.toThrow('Home identity changed');
  expect(await stored()).toEqual([]);
});

// The booleans are ownsHomeEnrichment. Any request raises latestRequest, but only one for home
// raises latestOwningRequest. Counting from 0, a home request followed by a plain one leaves
// latestOwningRequest at 1, so the first goes on; two plain ones move latestRequest from 1 to 2,
// which overtakes the first.
it.each([
  ['one for home', 'another for home', [true, true], 'rejected'],
  ['a plain one', 'one for home', [false, true], 'rejected'],
  ['a plain one', 'another plain one', [false, false], 'rejected'],
  ['one for home', 'a plain one', [true, false], 'fulfilled'],
])('%s, then %s: the first is overtaken or not', async (_first, _second, requests, outcome) => {
  const outcomes = await Promise.allSettled(
    requests.map((ownsHomeEnrichment) => requestHomeRecommendations('412', 'c', { ownsHomeEnrichment })),
  );
  expect(outcomes.map(({ status }) => status)).toEqual([outcome, 'fulfilled']);
});

it('registers once, and again after a failure', async () => {
  const register = vi
    .spyOn(client.SailthruClient, 'setUserLoggedIn')
    .mockResolvedValueOnce(false)
    .mockResolvedValue(true);
  const prepare = createSailthruIdentityRegistration('ada@vyk.example');
  // Both calls share one held promise, so a single failed registration answers both. The failure
  // clears it, the next call registers anew, and that success is held for the last: two
  // registrations for four calls.
  expect(await Promise.all([prepare(), prepare()])).toEqual([false, false]);
  expect([await prepare(), await prepare()]).toEqual([true, true]);
  expect(register).toHaveBeenCalledTimes(2);
});

it('gives the service two seconds to know the topics of who has just signed in', async () => {
  // Date is faked along with the timeouts because the loop measures its deadline by Date.now().
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
  const read = vi.spyOn(client.SailthruClient, 'getLoggedInUserData').mockResolvedValue({ supertopic_science: 0 });
  expect(await getSailthruMotopicatorSettings('')).toEqual([]);
  expect(read).toHaveBeenCalledTimes(1);
  const waiting = getSailthruMotopicatorSettings('', true);
  await vi.advanceTimersByTimeAsync(700);
  // Reads fall at 0, 500 and 1000 ms. The change at 700 ms is seen by the third, within the 1200
  // ms that the clock advances in all.
  read.mockResolvedValue({ supertopic_science: '1', topics_design: true, other: 1 });
  await vi.advanceTimersByTimeAsync(500);
  expect(await waiting).toEqual(['supertopic_science', 'topics_design']);
});
