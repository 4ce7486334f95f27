/*
 * Runs the list reader against a test database while canned answers stand in for the GraphQL
 * service. Each test fills `answers` and calls `read`, which boils one call down to three lists:
 * talks shown, ids that failed, ids asked for. Database, answers, recorded reports and clock are
 * renewed before each test, but the sets of ids already reported live in the module under test and
 * last from one test to the next.
 */
import { ApolloError } from '@apollo/client';
import { beforeEach, expect, test, vi } from 'vitest';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { getLiveStoreDatabase } from '@/data/database/front';
import type { LiveStoreDatabase } from '@/data/database/schema';
import { openTestDatabase, talk } from '@/data/database/testDatabase';
import { client } from '../services/graphql';
import { fetchVideosByIdsWithFallback } from './fetchVideosByIdsWithFallback';

// Vitest hoists this above the imports, so the code under test gets the mocked front too;
// `beforeEach` decides which database it resolves to.
vi.mock('@/data/database/front');

const DAY = 24 * 3_600_000;
const report = vi.spyOn(ErrorTracker, 'logError').mockReturnValue();
const clock = vi.spyOn(Date, 'now');
/** What the service has to say of each talk; it knows no other. */
const answers = new Map<string, { readonly video: object | null; readonly errors?: readonly { message: string }[] }>();
/**
 * An id without an entry gets a null video and no errors, which reads as "no such talk" and not as
 * a failure. Any other video gets an id and a stream address by default, so a title is enough to
 * make a partial answer usable.
 */
const answer = (async ({ variables }: { variables: { videoId: string } }) => {
  const { video, errors } = answers.get(variables.videoId) ?? { video: null };
  return { data: { video: video && { id: variables.videoId, hlsUrl: 'https://a/manifest.m3u8', ...video } }, errors };
}) as never;
const query = vi.spyOn(client, 'query').mockImplementation(answer);
/**
 * Errors without a talk make the fetch throw a plain `Error`, which doesn't count towards the run
 * of network failures that stops a long list.
 */
const failure = { video: null, errors: [{ message: 'busy' }] };

let database: LiveStoreDatabase;
const store = (...ids: string[]) => database.insert(database.tables.videosFromSync).values(ids.map((id) => talk(id)));
/** The talks that came, those for which no answer came, and those that the service was asked for. */
async function read(...ids: (string | number)[]) {
  // Forgets earlier calls but keeps the implementation, so `asked` covers this read alone.
  query.mockClear();
  const { videos, failedIds } = await fetchVideosByIdsWithFallback(ids, 'Test');
  // A set, because a talk that is null in English is asked for a second time without a language:
  // 404 makes two queries but one entry.
  const asked = new Set(query.mock.calls.map(([{ variables }]) => variables?.videoId));
  return [videos.map(({ id }) => id), failedIds, [...asked]];
}

beforeEach(async () => {
  database = await openTestDatabase();
  vi.mocked(getLiveStoreDatabase).mockResolvedValue(database);
  answers.clear();
  report.mockClear();
  clock.mockReset();
});

test('talks come in the order asked for, fetched where they are missing; what nobody knows is reported once', async () => {
  const unresolved = () => report.mock.calls.filter(([tag]) => String(tag).endsWith('.unresolved'));
  await store('2', '3');
  answers.set('1', { video: { title: 'One' } }).set('4', failure);
  expect(await read(3, '1', 2)).toEqual([['3', '1', '2'], [], ['1']]);
  expect(unresolved()).toHaveLength(0);
  // Talk 4 failed and may come later, so it is listed as failed; 404 was answered with "none", so
  // it appears in neither of the first two lists.
  expect(await read(3, 4, 404, 2)).toEqual([['3', '2'], ['4'], ['4', '404']]);
  await read(404);
  expect(unresolved().map(([, error]) => String(error))).toEqual(['Error: 2 of 4 unresolved from Test: 4, 404']);
  vi.mocked(getLiveStoreDatabase).mockResolvedValue(null);
  expect(await read(3)).toEqual([[], ['3'], []]);
});

test('a talk that the service does not know is not asked for again for a day; one without an answer is', async () => {
  const now = Date.now();
  answers.set('4', failure);
  expect(await read('404', '4')).toEqual([[], ['4'], ['404', '4']]);
  expect(await read('404', '4')).toEqual([[], ['4'], ['4']]);
  // The tenth of a day on top leaves room for the notes having been written slightly after `now`
  // was read.
  clock.mockReturnValue(now + 1.1 * DAY);
  answers.set('404', { video: { title: 'Here after all' } });
  expect(await read('404')).toEqual([['404'], [], ['404']]);
  expect(await read('404')).toEqual([['404'], [], []]);
});

test('a service that nobody reaches is not asked for each talk of a long list', async () => {
  const ids = Array.from({ length: 80 }, (_, index) => `${index}`);
  query.mockRejectedValue(new ApolloError({ networkError: new Error('no network') }));
  const [, failed, asked] = await read(...ids);
  expect(failed).toEqual(ids);
  // Five requests start together. The first two failures each let one more go out, the third stops
  // the rest: seven in all.
  expect(asked?.length).toBeLessThan(10);
  query.mockImplementation(answer);
  // The count of failures belongs to one call, so the next read asks for all 80 again.
  expect(await read(...ids)).toEqual([[], [], ids]);
});

test('half a talk is shown, and asked for until it is whole or gone', async () => {
  const errors = [{ message: 'no speakers' }];
  const titleOf = async (id: string) => (await fetchVideosByIdsWithFallback([id], 'Test')).videos[0];
  answers.set('1', { video: { title: 'One', duration: 60 }, errors }).set('2', { video: { title: 'Two' }, errors });
  expect(await read('1', '2')).toEqual([['1', '2'], [], ['1', '2']]);
  // This half has no duration, which becomes 0 and is dropped from the update, so the stored 60
  // stays.
  answers.set('1', { video: { title: 'One', presenterDisplayName: 'Ada' }, errors });
  expect(await titleOf('1')).toMatchObject({ duration: 60, speakerName: 'Ada' }); // neither half takes from the other
  answers.set('1', failure).set('2', { video: null });
  // Talk 1 failed, so its stored half is still shown although the id counts as failed. Talk 2 is
  // now answered with "none", and its half is no longer shown.
  expect(await read('1', '2')).toEqual([['1'], ['1'], ['1', '2']]);
  answers.set('1', { video: { title: 'One', duration: 61 } });
  // A whole answer overwrites with its empty values too, so the speaker's name goes.
  expect(await titleOf('1')).toMatchObject({ duration: 61, speakerName: '' });
  expect(await read('1', '2')).toEqual([['1'], [], []]);
});
