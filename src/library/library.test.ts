/*
 * Tests the tab bar sums, list keys, cookie check, ring path and topic counts with plain inputs,
 * then the learning hub's history with `client.query` replaced by a spy. The error tracker is
 * stubbed for the whole file, so a test can count what was logged. In the last group a faked
 * request parks its resolver in a map by time frame, and the test decides when and in what order
 * the answers arrive. That is how late, overtaken and failed answers are played through against
 * the shared store.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { openTestDatabase } from '@/data/database/testDatabase';
import { client } from '@/data/services/graphql';
import { slicePath } from '@/ui/slicePath';
import { repeatSafeKeyExtractor } from './kit/repeatSafeKeyExtractor';
import { findTopicEntries } from './kit/useTopicsFromVideoIds';
import {
  fetchAllTime,
  fetchPeriod,
  isIncomplete,
  isPeriodFresh,
  startForAccount,
  summaryOf,
} from './learningHub/figures';
import { type TimeFrame, useLearningHubStore } from './learningHub/store';
import { aggregateWatchHistorySummary, fetchAllWatchedVideos, getTimeFrameDates } from './learningHub/watchHistory';
import { isSessionCookieComplete } from './notAuthedTrayStore';
import { clampedTabBarOffset, nextTabBarOffset } from './tabBar';

const logError = vi.spyOn(ErrorTracker, 'logError').mockReturnValue();
// `void` matters here: Vitest runs a function returned from `beforeEach` as cleanup, and
// `mockClear` returns the mock itself. Clearing forgets the calls but keeps the stub.
beforeEach(() => void logError.mockClear());
afterEach(() => void vi.useRealTimers());

// The first pill has its middle at 350, so the bar goes to 350 - 180 = 170; standing there already
// gives null. The third would need 60 - 180 = -120 and stops at 0, the fourth 545 - 180 = 365 and
// stops at the last offset, 600 - 360 = 240. A pill not yet measured moves nothing.
it.each([
  [{ x: 300, width: 100 }, 0, 170],
  [{ x: 300, width: 100 }, 170, null],
  [{ x: 20, width: 80 }, 100, 0],
  [{ x: 500, width: 90 }, 0, 240],
  [undefined, 0, null],
])('the pill %o moves the bar from %s to %s', (tab, offset, to) => {
  expect(nextTabBarOffset({ tab, viewportWidth: 360, contentWidth: 600, offset })).toBe(to);
});

it('a bar that has become shorter is pulled back into its row', () => {
  // The last offset is 500 - 360 = 140: 300 lies beyond it and comes back to 140, while 100 is
  // still within the row and gives null.
  expect(clampedTabBarOffset({ offset: 300, contentWidth: 500, viewportWidth: 360 })).toBe(140);
  expect(clampedTabBarOffset({ offset: 100, contentWidth: 500, viewportWidth: 360 })).toBeNull();
});

it('a repeated id has keys of its own', () => {
  // The first 5 keeps its bare id, and later ones get the number of 5s before them. Index 1 of
  // this list holds 7, so asking there for 9 shows that an item which doesn't match its place
  // still gets its plain id.
  const key = repeatSafeKeyExtractor([5, 7, 5, 5]);
  expect([5, 7, 5, 5].map(key)).toEqual(['5', '7', '5-1', '5-2']);
  expect(key(9, 1)).toBe('9');
});

// The name must begin the cookie or follow a semicolon. As the tail of a longer name, or as the
// value of another cookie, it doesn't count.
it.each([
  ['_zqw_iemp_hri=1; a=b', true],
  ['a=b;_zqw_iemp_hri=1', true],
  ['a=b; x_zqw_iemp_hri=1', false],
  ['a=_zqw_iemp_hri=1', false],
  ['', false],
  [null, false],
])('the cookie %s is complete: %s', (cookie, isComplete) => {
  expect(isSessionCookieComplete(cookie)).toBe(isComplete);
});

it('one topic alone is a whole ring, with an end beside its beginning', () => {
  // Picks the first point of the path and the last one before its first straight line. SVG draws
  // no arc whose two ends coincide, so a full ring needs ends that differ. A path of another shape
  // leaves both undefined, and the test fails then too.
  const [, start, end] = /^M(\S+ \S+)A.* (\S+ \S+)L/.exec(slicePath(0, 1, 100, 50)) ?? [];
  expect(start).not.toBe(end);
});

it('a talk counts for the topic that its card shows', async () => {
  const database = await openTestDatabase();
  const times = { createdAt: 1, updatedAt: 1 };
  const { topicTags, videoTopicTagsFromSync } = database.tables;
  await database.insert(topicTags).values(['art', 'music'].map((name, index) => ({ id: name, name, index, ...times })));
  await database.insert(videoTopicTagsFromSync).values(
    ['1 music', '1 art', '2 music'].map((link, index) => {
      // A link reads "talk topic", and its place in the list becomes its index.
      const [videoId = '', topicTagId = ''] = link.split(' ');
      return { id: link, index, videoId, topicTagId, ...times };
    }),
  );
  const entries = await findTopicEntries(database, ['1', '2', '3']);
  // Talk 1 is linked to music first and to art second, yet it counts for art alone, which leaves
  // music with talk 2. Talk 3 has no topic and counts under "all" alone.
  expect(entries.map(({ id, count }) => [id, count])).toEqual([
    ['all', 3],
    ['art', 1],
    ['music', 1],
  ]);
});

/**
 * Without a topic the field is left out altogether, since spreading `false` adds nothing.
 */
const edge = (id: number, topic?: string | number) => ({
  node: {
    id: String(id),
    ...(topic !== undefined && { learningProductTopic: { id: String(topic), name: `T${topic}` } }),
  },
});

describe('the watch history', () => {
  // The target month may be too short for the day: a month before 31 March is 28 February, and a
  // year before 29 February 2028 is 28 February 2027.
  it.each([
    ['2026-03-31', '2026-04-01', '2026-02-28', '2025-03-31'],
    ['2028-02-29', '2028-03-01', '2028-01-29', '2027-02-28'],
  ])('on %s reaches to %s, a month back to %s and a year to %s', (today, tomorrow, month, year) => {
    // A date with a time but no zone is read as local time; noon keeps well away from both
    // midnights.
    vi.useFakeTimers({ now: new Date(`${today}T12:00:00`) });
    expect(getTimeFrameDates('1month')).toEqual({ watchedBefore: tomorrow, watchedAfter: month });
    expect(getTimeFrameDates('1yr')).toEqual({ watchedBefore: tomorrow, watchedAfter: year });
    expect(getTimeFrameDates('all')).toEqual({});
  });

  it('counts each talk once, under its topic; from the fifth topic on they are one', () => {
    // Talk 1 appears twice, talk 6 has no topic and the last edge is null. That leaves six talks,
    // the one without a topic included, and four topics: 12, 7, b and a.
    const edges = [edge(1, 12), edge(1, 12), edge(2, 7), edge(3, 'b'), edge(4, 'a'), edge(5, 'b'), edge(6), null];
    const four = aggregateWatchHistorySummary(edges as never);
    expect([four.totalTalks, four.totalTopics, four.otherTopics]).toEqual([6, 4, []]);
    expect(four.topTopics.map(({ id, count }) => [id, count])).toEqual([
      ['b', 2],
      ['7', 1],
      ['12', 1],
      ['a', 1],
    ]);
    // A single topic beyond the fourth keeps its own id. With two left over, c and d are merged
    // into "other", their counts added (1 + 1 = 2) and their talks listed together.
    const five = aggregateWatchHistorySummary([...edges, edge(7, 'c')] as never);
    expect(five.otherTopics).toMatchObject([{ id: 'c', count: 1 }]);
    const six = aggregateWatchHistorySummary([...edges, edge(7, 'c'), edge(8, 'd')] as never);
    expect(six.otherTopics).toMatchObject([
      { id: 'other', name: 'Other', count: 2, videoIds: [{ id: '7' }, { id: '8' }] },
    ]);
  });

  const query = vi.spyOn(client, 'query');
  const page = (ids: readonly number[], pageInfo: object) =>
    ({
      data: { viewer: { id: '1', watchedVideos: { edges: ids.map((id) => edge(id)), pageInfo, totalCount: 0 } } },
    }) as never;

  it('is read page by page up to a cap, which is told; without a viewer it fails and says why', async () => {
    // The same page keeps promising another, so the cap alone ends the reading: 20 pages of one
    // talk make 20 entries. Repeats are still in this list; the summary is what drops them.
    query.mockResolvedValue(page([1], { hasNextPage: true, endCursor: 'x' }));
    expect(await fetchAllWatchedVideos('1month')).toHaveLength(20);
    expect(logError).toHaveBeenCalledExactlyOnceWith('LearningHub.historyPageCap', expect.any(Error), {
      timeFrame: '1month',
      pages: 20,
      talks: 20,
    });
    query.mockResolvedValue(page([1], { hasNextPage: true, endCursor: '' }));
    expect(await fetchAllWatchedVideos('all')).toHaveLength(1);
    // The messages of the answer's errors travel with the rejection as plain strings.
    query.mockResolvedValue({ data: {}, errors: [{ message: 'no session' }] } as never);
    await expect(fetchAllWatchedVideos('all')).rejects.toMatchObject({ graphQLErrors: ['no session'] });
  });
});

describe('an answer', () => {
  // Holds the latest resolver for a time frame. A second request for the same frame replaces the
  // first one's entry.
  const answers = new Map<string, (talks: number) => void>();
  const hub = () => useLearningHubStore.getState().hubData;
  beforeEach(() => {
    vi.spyOn(client, 'query').mockImplementation(
      (({ variables }: { variables: { watchedAfter?: string } }) =>
        new Promise((resolve) => {
          // The frame is told by the year in which it starts. This works because the clock stands
          // in June: in January a month back would fall in the previous year too.
          const year = String(new Date().getFullYear() - 1);
          const frame = variables.watchedAfter?.startsWith(year) ? '1yr' : '1month';
          answers.set(variables.watchedAfter ? frame : 'all', (talks) => {
            const edges = Array.from({ length: talks }, (_, id) => edge(id));
            const watchedVideos = { edges, pageInfo: { hasNextPage: false }, totalCount: talks };
            resolve({ data: { viewer: { id: '1', watchedVideos } } });
          });
        })) as never,
    );
    // Without fake timers this changes the date alone, so the real `setTimeout` in `settle` still
    // fires.
    vi.setSystemTime(new Date('2026-06-15T12:00:00'));
    // The store outlives a single test, so the account is started anew before the next one.
    startForAccount(1);
  });
  const choose = (timeFrame: TimeFrame) => useLearningHubStore.getState().setHubData({ timeFrame });
  // A timer of 0 ms fires after the promise callbacks already queued, so an answer has reached the
  // store by then.
  const settle = () => new Promise((resolve) => setTimeout(resolve, 0));

  it("that comes late never shows a month's figures under the year, or one person's under another", async () => {
    fetchPeriod('1month', 'LearningHub.refreshWatchHistory');
    choose('1yr');
    fetchPeriod('1yr');
    answers.get('1yr')?.(9);
    await settle();
    // The month was asked for first and answers last; the year's 9 talks must stay.
    answers.get('1month')?.(3);
    await settle();
    expect(summaryOf(hub())?.totalTalks).toBe(9);
    choose('1month');
    expect(summaryOf(hub())).toBeUndefined();

    void fetchAllTime();
    fetchPeriod('1month');
    // The account changes while two requests of account 1 are open. Their 9 talks must not show up
    // under account 2, whose status stays pending.
    startForAccount(2);
    answers.get('all')?.(9);
    answers.get('1month')?.(9);
    await settle();
    expect(hub()).toMatchObject({ allTimeStatus: 'pending', allTimeAccountKey: 2, donutData: undefined });

    void fetchAllTime();
    // Taken before the second request replaces it in the map, so that the two can be answered in
    // reverse. The older answer of 0 must not overwrite the 9.
    const answerEarlier = answers.get('all');
    void fetchAllTime();
    answers.get('all')?.(9);
    await settle();
    answerEarlier?.(0);
    await settle();
    expect(hub().allTimeTotalTalks).toBe(9);
  });

  it('that never comes leaves the figures of the period before', async () => {
    fetchPeriod('1month');
    answers.get('1month')?.(3);
    await settle();
    choose('1yr');
    vi.mocked(client.query).mockRejectedValueOnce(new Error('no network'));
    fetchPeriod('1yr');
    await settle();
    // The failed request puts the chosen period back to the month as well, so label and figures
    // still belong together.
    expect([hub().loading, hub().timeFrame, summaryOf(hub())?.totalTalks]).toEqual([false, '1month', 3]);
  });

  it('is fresh for half a minute, but not for as long as the clock was wrong', async () => {
    vi.setSystemTime(new Date('2026-06-15T12:00:00'));
    fetchPeriod('1month');
    answers.get('1month')?.(3);
    await settle();
    expect(isPeriodFresh()).toBe(true);
    // With the clock set back a day the answer lies in the future and its age is negative. A test
    // for "younger than the limit" alone would take it for fresh.
    vi.setSystemTime(new Date('2026-06-14T12:00:00'));
    expect(isPeriodFresh()).toBe(false);
  });

  it('without a viewer ends the questions, one with an error does not', async () => {
    // The same missing viewer is read in two ways: with an error it stays incomplete and may be
    // asked again, without one it is settled as "skipped".
    const refused = { data: { viewer: null } };
    vi.mocked(client.query).mockResolvedValueOnce({ ...refused, errors: [{ message: 'timeout' }] } as never);
    await fetchAllTime();
    expect(isIncomplete(hub())).toBe(true);
    for (const ask of [fetchAllTime, () => fetchPeriod('1month')]) {
      startForAccount(1);
      vi.mocked(client.query).mockResolvedValueOnce(refused as never);
      void ask();
      await settle();
      expect([hub().allTimeStatus, isIncomplete(hub())]).toEqual(['skipped', false]);
    }
  });
});
