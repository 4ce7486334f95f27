/*
 * Follows a missing talk from `recordNotFoundBy` to the rows stored for it, and then drives
 * `BaseModel` over a small hand-made collection. The first part uses a fresh test database for
 * each test and a stubbed `getVideoById`. The queue `recordsToAdd` and the spies outlive a test,
 * so they are reset before each one.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import type { LiveStoreDatabase } from '../database/schema';
import { openTestDatabase } from '../database/testDatabase';
import { devicesApi } from '../services/devicesApi';
import type { ModelCollection, ModelDatabase, Stream } from './BaseModel';
import { BaseModel } from './BaseModel';
import { fetchVideoAndCreateCache, recordNotFoundBy, recordsToAdd } from './missingRecord';
import { type Condition, Q } from './Q';

let database: LiveStoreDatabase;
vi.mock('../database/front', () => ({ getLiveStoreDatabase: async () => database }));
const logError = vi.spyOn(ErrorTracker, 'logError');
const getVideo = vi.spyOn(devicesApi, 'getVideoById');

beforeEach(async () => {
  database = await openTestDatabase();
  // Emptied in place, since the module under test keeps using this same array.
  recordsToAdd.length = 0;
  // With a set return value the tracker's own code doesn't run; the calls are still recorded.
  logError.mockReset().mockReturnValue(undefined);
  getVideo.mockReset();
  vi.spyOn(console, 'log').mockImplementation(() => {});
});

const TALK = {
  id: 7,
  title: 'A talk',
  duration: 60,
  downloads: { video: ['hd'] },
  speakerList: [{ id: 3, name: 'Ada' }],
  relatedVideos: [8, 9],
};

test('a fetched talk is stored with all that hangs off it; what else is known of it stays', async () => {
  const { videosFromCache, relatedVideosFromCache, speakersFromCache, storage } = database.tables;
  getVideo.mockResolvedValue({ ok: true, data: TALK } as never);
  expect(await fetchVideoAndCreateCache('7')).toMatchObject({ id: '7', title: 'A talk', startTime: 0, slug: '' });
  // Sets values that the service doesn't send, or that only a new row gets. The second fetch has
  // to leave all three alone.
  await database.update(videosFromCache).set({ startTime: 12, createdAt: 1, hasDubbedStreams: true });
  expect(await fetchVideoAndCreateCache('7')).toMatchObject({ startTime: 12, createdAt: 1, hasDubbedStreams: true });
  expect(await database.select().from(speakersFromCache)).toMatchObject([{ id: '3', name: 'Ada', bio: '' }]);
  expect(await database.select().from(relatedVideosFromCache)).toMatchObject([
    { id: '7_8', index: 0 },
    { id: '7_9', index: 1 },
  ]);
  const [details] = await database.select().from(storage);
  expect([details?.id, JSON.parse(details?.value ?? '')]).toMatchObject([
    'downloadDetails_7',
    { downloads: TALK.downloads },
  ]);
});

test('a missing talk is fetched once at a time, then every ten minutes, ten times', async () => {
  // Only `Date` is faked, so that the test can jump ten minutes while real timers go on working.
  vi.useFakeTimers({ toFake: ['Date'] });
  // Reports the same talk twice in a row; the second report finds it being fetched and must not
  // lead to another request. Then it waits until no request is open.
  const miss = async () => {
    for (let count = 0; count < 2; count++) recordNotFoundBy({ tableName: 'videos', fieldName: 'id', value: '7' });
    await vi.waitUntil(() => recordsToAdd.every(({ requesting }) => !requesting));
  };
  getVideo.mockResolvedValue({ ok: false } as never);
  for (let failures = 1; failures <= 10; failures++) {
    await miss();
    // A miss before the ten minutes are over must not add a call. It is left out after the tenth
    // failure, because the talk has then left the queue and a new miss would start over.
    if (failures < 10) await miss();
    expect(getVideo).toHaveBeenCalledTimes(failures);
    vi.setSystemTime(Date.now() + 600_000);
  }
  // No further miss is needed: the tenth failure leads straight to giving up, which empties the
  // queue and logs the error.
  await vi.waitUntil(() => recordsToAdd.length === 0);
  expect(logError.mock.calls.at(-1)?.[0]).toEqual(new Error('Failed to fetch video 10 times'));
  vi.useRealTimers();
});

// The last column is the expected error, undefined where the miss is passed over in silence. No
// case may leave anything in the queue.
test.each([
  ['topics', '1', 'topics is not implemented'],
  ['languages', 'fr', 'languages is not implemented'],
  ['videos', '', 'recordNotFoundBy is missing parameters'],
  ['languages', 'off', undefined],
  ['storage', 'x', undefined],
])('a miss in %s of "%s"', (tableName, value, message) => {
  recordNotFoundBy({ tableName, fieldName: 'id', value });
  expect(logError.mock.calls.map(([error]) => String(error))).toEqual(message ? [`Error: ${message}`] : []);
  expect(recordsToAdd).toEqual([]);
});

test('a model class finds, follows and writes the records of its table', async () => {
  class Note extends BaseModel {
    static override table = 'notes';
  }
  const asked: Condition[] = [];
  const records: BaseModel[] = [];
  // Emits once, at the moment of subscribing, so `seen` can be checked without waiting.
  const observe = (): Stream<readonly BaseModel[]> => ({
    subscribe(next) {
      next(records);
      return () => {};
    },
  });
  // Has only the members that this test reaches; the cast hides the lack of the others.
  const collection = {
    find: async (id: string) => records.find((record) => record._raw.id === id) ?? Promise.reject(new Error('none')),
    query: (...conditions: readonly Condition[]) => {
      asked.push(...conditions);
      return { fetch: async () => records, observe };
    },
    prepareCreate(builder: (record: BaseModel) => void) {
      const record = new Note();
      builder(record);
      return record;
    },
  } as unknown as ModelCollection;
  // Before a database is set, the lookup gives undefined and doesn't throw.
  expect(await Note.findIfExists(1)).toBeUndefined();
  Note.setDatabase({
    get: (table) => (table === 'notes' ? collection : undefined),
    read: (work) => work(),
    write: (work) => work(),
    // The only place where a record gets into `records`: `prepareCreate` merely builds it, so
    // finding the note later proves that it went through `batch`.
    batch: async (...added) => void records.push(...added),
  } satisfies ModelDatabase);

  // The builder tries to set the id to 5, yet the record must keep the id 1 that it was asked for.
  const note = await Note.createOrUpdate(1, (record) => record.applyDirty({ text: 'Hello', id: 5 }));
  expect(await Note.find('1')).toBe(note);
  expect([String(note), String(Note)]).toEqual(['{"$$instanceof":"Note","id":"1"}', '[class: Note]']);
  await Note.fetchBy('id', ['1', '2']);
  expect(asked.at(-1)).toEqual({
    type: 'where',
    left: 'id',
    comparison: { right: { value: { type: 'oneOf', values: ['1', '2'] } } },
  });
  const seen = vi.fn();
  Note.findAndObserve(1).subscribe(seen);
  // An empty id still emits once, with undefined.
  Note.findAndObserve('').subscribe(seen);
  expect(seen.mock.calls).toEqual([[note], [undefined]]);
  expect(Q.oneOf([1])).toEqual({ type: 'oneOf', values: [1] });
  // A missing record is reported rather than thrown. It is the one error logged in the whole test,
  // so the earlier lookups reported nothing.
  await Note.find('9');
  expect(logError.mock.calls.map(([error]) => String(error))).toEqual(['Error: notes is not implemented']);
});
