/*
 * Pins down the player's rules as plain calls: which mode a request ends in, where a download
 * plays from, how far a seek may go, which position reports are stale and when progress is kept or
 * taken up. The tests share no state, so their order doesn't matter.
 */
import { expect, test } from 'vitest';
import type { DownloadItem } from '@/account/stores/downloads';
import {
  canApplyResume,
  clampSeekSeconds,
  resolveDownloadedSource,
  resolvePlayerModeRequest,
  resolveSeekTargetSeconds,
  shouldFlushProgress,
  shouldRejectProgressWhileSeeking,
} from './rules';

test('the talk frame shows on the page of the talk that plays, and nowhere else', () => {
  const talk = (videoIdParam?: unknown) => ({ name: 'VideoScreen', videoIdParam });
  const home = { name: 'HomeScreen' };
  // A row holds the requested mode, the route, the playing talk, the resulting mode and the
  // reason. While a talk plays, a normal request turns to mini on a known route that isn't its
  // page. The parameter '42' matches the id 42.
  const cases = [
    ['normal', undefined, 42, 'normal', 'route-unknown'],
    ['normal', home, 42, 'mini', 'off-video-screen'],
    ['normal', talk('7'), 42, 'mini', 'different-talk'],
    ['normal', talk(), 42, 'mini', 'different-talk'],
    ['normal', talk('42'), 42, 'normal', 'playing-talk-screen'],
    ['normal', talk('42'), undefined, 'normal', 'no-playing-video'],
    ['full', home, 42, 'full', 'full-always'],
    ['mini', talk('42'), 42, 'mini', 'mini-always'],
  ] as const;
  for (const [requestedMode, route, playingVideoId, mode, reason] of cases) {
    const vetoed = mode !== requestedMode;
    expect(resolvePlayerModeRequest({ requestedMode, route, playingVideoId })).toEqual({ mode, vetoed, reason });
  }
});

test('a finished download plays from the device', () => {
  const mp4: DownloadItem = { id: '7', downloadProgress: 1, downloadType: 'MP4', videoLocalUri: '/d/7/video.mp4' };
  const hls: DownloadItem = { id: '7', downloadProgress: 1, downloadType: 'HLS', videoLocalUri: '7/video.m3u8' };
  const address = (download: DownloadItem, server: string | null = null) => {
    const source = resolveDownloadedSource(7, { 7: download }, server);
    return source && [source.uri, source.pendingHlsLocalUri];
  };
  expect(address(mp4, 'http://127.0.0.1:81/')).toEqual(['/d/7/video.mp4', null]);
  expect(address({ ...mp4, downloadProgress: 0.999 })).toBeNull();
  expect(address(hls, 'http://127.0.0.1:81/')).toEqual(['http://127.0.0.1:81/7/video.m3u8', null]);
  // The folder 7 is in absolutePath already, so just the file name is added to it.
  expect(address({ ...hls, absolutePath: '/d/7' })).toEqual(['/d/7/video.m3u8', null]);
  // With neither a server nor a folder there is no uri yet, but the source isn't null: the
  // download still counts as there.
  expect(address(hls)).toEqual([null, '7/video.m3u8']);
});

test('seeks stay inside the talk', () => {
  // Half of 301 is 150.5 and comes out as 150; an unknown length gives 0.
  expect([resolveSeekTargetSeconds(0.5, 301), resolveSeekTargetSeconds(0.5, Number.NaN)]).toEqual([150, 0]);
  // The end is held back by half a second: 600 gives 599.5, and 0.4 would fall below 0 and stops
  // there. A length of 0 or undefined sets no upper limit.
  const cases = [
    [700, 600, 599.5],
    [-3, 600, 0],
    [10, 0.4, 0],
    [1000, 0, 1000],
    [-5, undefined, 0],
  ] as const;
  for (const [seconds, duration, target] of cases) expect(clampSeekSeconds(seconds, duration)).toBe(target);
});

test('reports from before a seek are told from those after it', () => {
  // With a tolerance of 750 ms, a seek from 10000 to 60000 accepts reports from 59250 on, also
  // past the target. Backwards, a report below the target is fine too. Without an origin the
  // direction is unknown, and 1000 ms beyond is refused; without a target nothing is stale.
  const cases: [position: number, target: number | undefined, origin: number | undefined, isStale: boolean][] = [
    [12_000, undefined, undefined, false],
    [12_000, 60_000, 10_000, true],
    [59_250, 60_000, 10_000, false],
    [59_249, 60_000, 10_000, true],
    [61_000, 60_000, 10_000, false],
    [59_000, 10_000, 60_000, true],
    [9_000, 10_000, 60_000, false],
    [61_000, 60_000, undefined, true],
  ];
  for (const [position, target, origin, isStale] of cases)
    expect(shouldRejectProgressWhileSeeking(position, target, 750, origin)).toBe(isStale);
});

test('positions are kept from 5 seconds on and taken up until the talk is as good as over', () => {
  const resume = { didApply: false, currentVideoId: 42, resumeVideoId: 42, durationMs: 600_000, progress: 0.5 };
  expect(canApplyResume(resume)).toBe(true);
  // Each change breaks one condition alone. The ids as text are equal and still refused: they have
  // to be numbers.
  for (const change of [
    { didApply: true },
    { currentVideoId: '42', resumeVideoId: '42' },
    { resumeVideoId: 7 },
    { durationMs: Number.NaN },
    { progress: 0 },
    { progress: 0.99 },
  ])
    expect(canApplyResume({ ...resume, ...change })).toBe(false);
  const flush = { videoId: 42, positionMs: 5_000, durationMs: 600_000 };
  expect(shouldFlushProgress(flush)).toBe(true);
  for (const change of [{ positionMs: 4_999 }, { durationMs: undefined }, { videoId: undefined }])
    expect(shouldFlushProgress({ ...flush, ...change })).toBe(false);
});
