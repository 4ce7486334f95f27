/*
 * Sets progress through the two stores' own setters and compares the records that result. Both
 * stores live as long as the module. The podcast store is emptied before each test, while the talk
 * test removes what it added.
 */
import { beforeEach, expect, it } from 'vitest';
import { talkKey, usePodcastInfoStore, useVideosProgressStore } from './progress';

const podcasts = () => usePodcastInfoStore.getState();
beforeEach(() => podcasts().reset());

it.each([
  ['more than the whole is the whole', [1.7], { e: 1 }],
  ['nothing played never lowers what was', [0.4, 0], { e: 0.4 }],
  ['a new episode begins at nothing', [Number.NaN], { e: 0 }],
  ['a negative value removes the episode', [0.4, -1], {}],
])('podcast progress: %s', (_case, values, expected) => {
  for (const value of values) podcasts().progressSet('e', value);
  expect([podcasts().progress, podcasts().activity]).toEqual([expected, expected]);
});

it('keeps progress that changed since an upload began, and what came from the service stays here', () => {
  podcasts().progressSetSilent('server', 0.9);
  podcasts().progressSet('same', 0.2);
  podcasts().progressSet('changed', 0.5);
  // Every change builds a new object, so this snapshot keeps 0.5 for "changed": 0.2 still matches
  // and goes, 0.6 differs and stays.
  const sent = podcasts().activity;
  podcasts().progressSet('changed', 0.6);
  podcasts().clearPendingActivity(sent);
  expect(podcasts().activity).toEqual({ changed: 0.6 });
});

it('lists each opened episode once, latest first', () => {
  for (const id of ['a', 'b', 'a']) podcasts().historySet(id);
  expect(podcasts().history.map(({ id }) => id)).toEqual(['a', 'b']);
});

it('knows a talk under every spelling of its id', () => {
  // Zeros in front go but one digit stays, so "000" gives "0"; an id that doesn't start with a
  // number is kept whole.
  expect(['0042', 42, ' +42abc', '-7', '000', 'slug-9'].map(talkKey)).toEqual(['42', '42', '42', '-7', '0', 'slug-9']);
  const { videoProgressSet } = useVideosProgressStore.getState();
  videoProgressSet('0042', 0.5);
  expect(useVideosProgressStore.getState().progress).toEqual({ 42: 0.5 });
  videoProgressSet(42, 0);
  expect(useVideosProgressStore.getState().progress).toEqual({});
});
