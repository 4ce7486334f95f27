/*
 * Exercises the marketing client against a test database, with the SDK and the devices service
 * replaced by spies where an answer matters. Fake timers let the time limits run out without real
 * waiting. The tests share module state, such as the stored keys, the build facts and the user
 * last registered, so a test that changes the facts puts them back.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { getOptinDate } from '@/account/flows/topics';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import * as databaseFront from '@/data/database/front';
import { videosFromSync } from '@/data/database/schema';
import { openTestDatabase, talk } from '@/data/database/testDatabase';
import { devicesApi } from '@/data/services/devicesApi';
import { facts } from '@/platform/facts';
import { keyValue } from '@/platform/keyValue';
import { marketing } from '@/platform/marketing';
import { getVykRecommendsVarsFromAcceptance, resolveRecommendations, SailthruClient } from './sailthru';

vi.mock('@/data/database/front');

const logError = vi.spyOn(ErrorTracker, 'logError').mockReturnValue();
const getVideoById = vi.spyOn(devicesApi, 'getVideoById');
for (const level of ['info', 'warn'] as const) vi.spyOn(console, level).mockReturnValue();
/**
 * Stands for a call that gets no answer, so that only a time limit can end the wait.
 */
const never = () => new Promise<never>(() => {});
const url = (slug: string) => `https://www.vyk.example/talks/${slug}`;

beforeEach(async () => {
  // Only these two are faked; other timers stay real for whatever the database relies on.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const database = await openTestDatabase();
  // The one talk that is found locally, so 'tides' is never asked of the devices service.
  await database.insert(videosFromSync).values(talk('7', { slug: 'tides', title: 'Tides' }));
  vi.mocked(databaseFront.getLiveStoreDatabase).mockResolvedValue(database);
});
afterEach(() => {
  vi.useRealTimers();
  // Clears the recorded calls but keeps the silent replacement.
  logError.mockClear();
});

// A 404 becomes null and is dropped. The 503 and the missing answer both stay undefined, which
// makes the count of two.
it('a deleted talk is left out, one without an answer in time is counted; the newest comes first', async () => {
  getVideoById.mockImplementation((slug) => {
    if (slug === 'gone') return Promise.resolve({ ok: false, status: 404, problem: 'CLIENT_ERROR' });
    if (slug === 'slow') return never();
    if (slug === 'busy') return Promise.resolve({ ok: false, status: 503, problem: 'SERVER_ERROR' });
    return Promise.resolve({ ok: true, status: 200, data: { id: '9', slug } as never });
  });
  // Dates come in both units: 1_700_000_001 has ten digits and is multiplied to 1700000001000, so
  // 'new' at 1700000002000 is one second newer and comes first. The item without a url is dropped
  // before any lookup.
  const resolving = resolveRecommendations([
    { url: url('gone'), date: 1_700_000_009 },
    { url: url('slow'), date: 1_700_000_008 },
    { url: url('busy'), date: 1_700_000_008 },
    { url: url('tides'), date: 1_700_000_001, recommendationToken: 'a' },
    { url: url('new'), date: '1700000002000' },
    { url: undefined, date: 5 },
  ]);
  await vi.advanceTimersByTimeAsync(0);
  // The overall limit starts only once the fetches have begun, after the local lookup. Moving the
  // clock earlier would miss it. Four calls are the five usable items less 'tides'.
  await vi.waitFor(() => expect(getVideoById).toHaveBeenCalledTimes(4));
  // The mock ignores the limit for a single talk, so 'slow' is ended by the limit for all of them
  // together.
  await vi.advanceTimersByTimeAsync(4_000);
  const { talks, unanswered } = await resolving;
  expect(talks).toMatchObject([{ id: '9' }, { id: 7, title: 'Tides', recommendationToken: 'a' }]);
  expect(unanswered).toBe(2);
});

it('changes a profile that it could read, and keeps the dates of the account', async () => {
  const write = vi.spyOn(marketing, 'setProfileVariables').mockResolvedValue();
  const read = vi.spyOn(marketing, 'getProfileVariables');
  read.mockResolvedValue({ vyk_account_created_date: '2020-01-02', other: 1 });
  const update = () =>
    SailthruClient.updateProfileNewsletterTopics('ada@vyk.example', 5, 'Ada', 'Byron', { topic: true });
  await update();
  // The whole profile is written back, so `other` must survive although nothing here changes it.
  expect(write.mock.lastCall?.[0]).toMatchObject({
    vyk_account_created_date: '2020-01-02',
    other: 1,
    name: 'Ada Byron',
    extid: 5,
    topic: true,
  });
  expect(write.mock.lastCall?.[0]).not.toHaveProperty('vyk_updates_subscriber');

  write.mockClear();
  // The text matters: 'startEngine' marks an SDK that isn't started, which is expected and
  // therefore not logged.
  read.mockRejectedValueOnce(new Error('startEngine was not called'));
  await update();
  expect(logError).not.toHaveBeenCalled();
  read.mockImplementationOnce(never);
  const hanging = update();
  // As long as the client's limit for one SDK call. Unlike an SDK that isn't started, a timeout is
  // logged.
  await vi.advanceTimersByTimeAsync(3_000);
  await hanging;
  expect(write).not.toHaveBeenCalled();
  expect(logError).toHaveBeenCalledExactlyOnceWith(new Error('Marigold call timed out'), {
    context: 'updateProfileNewsletterTopics',
  });
});

it('newsletters are signed up for in released builds, once accepted, and keep the days of their first sign-up', async () => {
  const known = { vyk_updates_optin_date: '2020-01-02', vyk_recommends_newsletter_optin_date: '2020-01-03' };
  expect(await getVykRecommendsVarsFromAcceptance('here', known)).toEqual({});
  Object.assign(facts.facts, { isStaging: true });
  expect(await getVykRecommendsVarsFromAcceptance('here', known)).toEqual({});
  await keyValue.set('STORAGE_ACCEPTED_RECOMMENDATIONS', 'true');
  expect(await getVykRecommendsVarsFromAcceptance('here', known)).toMatchObject({
    ...known,
    vyk_updates_subscriber: true,
    vyk_updates_source: 'here',
  });
  // The dates are kept only as a pair: with one of them missing, even the known one is replaced by
  // today's.
  const halfKnown = await getVykRecommendsVarsFromAcceptance('here', { vyk_updates_optin_date: '2020-01-02' });
  expect(halfKnown.vyk_updates_optin_date).toBe(getOptinDate());
  // The acceptance stays stored, so leaving this on would add newsletter variables to later
  // profile changes.
  Object.assign(facts.facts, { isStaging: false });
});

it('without its SDK it answers, and the cookie stays what it was', async () => {
  await keyValue.set('sailthru_cookie', 'known');
  vi.spyOn(devicesApi, 'getVars').mockResolvedValue({ ok: false, status: 404, problem: 'CLIENT_ERROR' });
  vi.spyOn(marketing, 'getProfileVariables').mockRejectedValueOnce(new Error('startEngine was not called'));
  expect(await SailthruClient.setUserLoggedIn('ada@vyk.example')).toBe(false);
  expect(await SailthruClient.getLoggedInUserData()).toBe(null);
  // Without a talk there is nothing to report, so it answers true before reaching the SDK; with
  // one, the SDK's failure gives false.
  expect(await SailthruClient.setPageview()).toBe(true);
  expect(await SailthruClient.setPageview('7')).toBe(false);
  // Neither the service nor the SDK supplies a cookie here, and a failed update leaves the stored
  // one alone. Only the empty text below removes it.
  await SailthruClient.updateSailthruCookie('ada@vyk.example');
  expect(await keyValue.get('sailthru_cookie')).toBe('known');
  await SailthruClient.updateSailthruCookie('');
  expect(await keyValue.get('sailthru_cookie')).toBe(null);
});

it('a change that was under way when somebody else came is written into nobody’s profile', async () => {
  for (const call of ['logRegistrationEvent', 'setUserId', 'setUserEmail'] as const) {
    vi.spyOn(marketing, call).mockResolvedValue();
  }
  const write = vi.spyOn(marketing, 'setProfileVariables').mockClear().mockResolvedValue();
  await SailthruClient.setUserLoggedIn('mara@vyk.example');
  let answer = (_: Record<string, unknown>) => {};
  vi.spyOn(marketing, 'getProfileVariables').mockReturnValueOnce(
    new Promise((resolve) => {
      answer = resolve as typeof answer;
    }),
  );
  // The change remembers its owner, Mara, at the moment of the call. `setUserLoggedIn` replaces
  // the registered user before its first wait, so the queued change finds somebody else and
  // answers false.
  const change = SailthruClient.updateProfileTopics({ supertopics: 'of Mara' });
  await SailthruClient.setUserLoggedIn('');
  await SailthruClient.setUserLoggedIn('noor@vyk.example');
  answer({ email: 'mara@vyk.example' });
  expect(await change).toBe(false);
  expect(write).not.toHaveBeenCalled();
});
