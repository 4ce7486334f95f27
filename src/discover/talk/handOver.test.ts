/*
 * Checks the pure rules of handOver, and previewOf, without drawing a page. The larger rules run
 * through tables in which a row holds the inputs and, last, the expected answer; the smaller ones
 * are asked directly. Ids appear both as numbers and as texts, because the two forms must count as
 * the same talk.
 */
import { expect, test } from 'vitest';
import { PLAYER_MODE, type PlayerMode } from '@/player/playerMode';
import type { PlaylistItem } from '@/player/playlistItem';
import {
  resolveIsPlayingAs,
  resolveStartPlaying,
  shouldCollapseToMiniOnVideoChange,
  shouldRenderTranscriptDrawer,
  shouldRestoreInlineOnEntry,
} from './handOver';
import { previewOf } from './sections/previewOf';

const { NORMAL, MINI, FULL } = PLAYER_MODE;

test('a page starts its talk as its caller says, else as the settings say, and never over one that plays on', () => {
  // The first row has every wish set, and keepPlaying still wins. In the second, a false from the
  // route stands against both YouTube and autoplay, since only an undefined route falls through to
  // them.
  const cases: [keep: boolean | undefined, route: boolean | undefined, youtube: boolean, auto: boolean, is: boolean][] =
    [
      [true, true, true, true, false],
      [undefined, false, true, true, false],
      [undefined, true, false, false, true],
      [undefined, undefined, true, false, true],
      [undefined, undefined, false, true, true],
      [undefined, undefined, false, false, false],
    ];
  for (const [keepPlaying, routeStartPlaying, hasYoutube, autoplay, isStarted] of cases) {
    expect(resolveStartPlaying({ keepPlaying, routeStartPlaying, hasYoutube, autoplay })).toBe(isStarted);
  }
});

test('the talk that plays leaves for the bar when its page turns to another, but not out of a full screen', () => {
  type Id = string | number | undefined;
  // Most rows change one thing against the first. A page left without an id still counts as
  // turned, '1' to 1 is no change even while talk 3 plays, and a page that had no talk before has
  // nothing to hand over.
  const cases: [before: Id, now: Id, playing: Id, mode: PlayerMode, isActive: boolean, collapses: boolean][] = [
    ['1', '2', 1, NORMAL, true, true],
    ['1', undefined, 1, NORMAL, true, true],
    ['1', '2', 1, FULL, true, false],
    ['1', '2', 1, NORMAL, false, false],
    ['1', '2', 2, NORMAL, true, false],
    ['1', 1, 3, NORMAL, true, false],
    [undefined, '2', 1, NORMAL, true, false],
  ];
  for (const [prevVideoId, videoId, playingVideoId, playerMode, isPlayerActive, collapses] of cases) {
    const change = { prevVideoId, videoId, playingVideoId, playerMode, isPlayerActive };
    // The inputs serve as the failure message, so a broken row can be told from the others;
    // undefined ids are left out of that text.
    expect(shouldCollapseToMiniOnVideoChange(change), JSON.stringify(change)).toBe(collapses);
  }
  const entry = { playerMode: MINI, isShowingPlayingTalk: true, minimizedByUser: false };
  expect(shouldRestoreInlineOnEntry(entry)).toBe(true);
  expect(shouldRestoreInlineOnEntry({ ...entry, minimizedByUser: true })).toBe(false);
});

test('a page knows its talk among those that play, whatever form the id has', () => {
  // The cast lets the items carry just the fields that the rule reads. Index 2 lies past the end
  // and must give undefined, not throw.
  const playlist = [{ id: '1', mediaType: 'video' }, { id: '2' }] as unknown as readonly PlaylistItem[];
  expect(resolveIsPlayingAs(playlist, 0, 1, true)).toBe('video');
  expect([
    resolveIsPlayingAs(playlist, 0, '1', false),
    resolveIsPlayingAs(playlist, 1, '1', true),
    resolveIsPlayingAs(playlist, 2, '1', true),
    resolveIsPlayingAs(playlist, 0, undefined, true),
  ]).toEqual([undefined, undefined, undefined, undefined]);
});

test('a transcript lies neither over a full screen nor over the bar', () => {
  const isDrawn = (mode: PlayerMode, hasActiveSource: boolean) =>
    shouldRenderTranscriptDrawer({ mode, hasActiveSource });
  expect([isDrawn(FULL, false), isDrawn(MINI, true)]).toEqual([false, false]);
  expect([isDrawn(NORMAL, true), isDrawn(MINI, false)]).toEqual([true, true]);
});

test('the beginning of a description has no broken character', () => {
  expect(previewOf('Short')).toBe('Short...');
  // The wave takes two UTF-16 units, the 130th and 131st. A plain cut after 130 would keep half of
  // it, so the expected text ends after the 129 letters.
  expect(previewOf(`${'a'.repeat(129)}🌊 tide`)).toBe(`${'a'.repeat(129)}...`);
});
