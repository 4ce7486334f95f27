import type { Page } from '@playwright/test';
import { expect, test } from './fixtures';
import { mountPage } from './mountPage';
import { seePlaying } from './see';

const stream = (talk: number) => `https://media.vyk.example/${talk}/manifest.m3u8`;
const names = (page: Page) => page.evaluate(() => window.reports.map(([name]) => name));
const reported = (page: Page, wanted: string) =>
  page.evaluate((name) => window.reports.filter((report) => report[0] === name).map((report) => report[1]), wanted);
const forget = (page: Page) => page.evaluate(() => void window.reports.splice(0));
const set = (page: Page, settings: Parameters<Window['setVideo']>[0]) =>
  page.evaluate((next) => window.setVideo(next), settings);
const seek = (page: Page, timeSec: number) => page.evaluate((time) => window.video.seek(time), timeSec);

test.beforeEach(async ({ page, server }) => {
  await mountPage(page, 'video', server);
  await page.waitForFunction(() => 'setVideo' in window);
  // Somebody has touched the page, as in life; before that a browser plays no sound.
  await page.mouse.click(200, 600);
});

test('a stream reports its steps once and in order, then obeys', async ({ page }) => {
  await set(page, { uri: stream(71052), rate: 2 });
  const video = page.getByTestId('video');
  await seePlaying(video);
  const steps = (await names(page)).filter((name) => name !== 'progress');
  expect(steps.slice(0, 5)).toEqual(['loadStart', 'buffer', 'load', 'ready', 'buffer']);
  // A busy machine may have to wait again; each wait and each end of one is told once.
  expect(steps.slice(5).filter((name) => name !== 'buffer')).toEqual([]);
  const waits = await reported(page, 'buffer');
  expect(waits).toEqual(waits.map((_, at) => at % 2 === 0));
  const [load] = (await reported(page, 'load')) as [{ durationSec: number; textTracks: { language: string }[] }];
  expect(load.durationSec).toBeGreaterThan(60);
  expect(load.textTracks.map(({ language }) => language)).toContain('en');
  expect(await video.evaluate((element) => (element as HTMLVideoElement).playbackRate)).toBe(2);

  await set(page, { paused: true });
  await forget(page);
  await seek(page, 10);
  await seek(page, 50);
  await expect.poll(() => reported(page, 'seek')).toEqual([50]);
  await expect
    .poll(async () => (await reported(page, 'progress')).at(-1))
    .toEqual(expect.objectContaining({ currentTimeSec: 50 }));
  await set(page, { paused: false });
  await seePlaying(video);
});

test('what was got ready begins before its view comes, and goes away when none does', async ({ page }) => {
  const videos = page.locator('video');
  const begin = (uri: string) =>
    page.evaluate(async (wanted) => {
      const prepared = window.prepareVideo({ uri: wanted });
      const video = document.querySelector<HTMLVideoElement>('video:not([data-testid])');
      await new Promise((resolve) => video?.addEventListener('canplay', resolve, { once: true }));
      prepared.begin();
    }, uri);
  await begin(stream(71052));
  const isAtStart = () =>
    videos.evaluate((element) => element instanceof HTMLVideoElement && element.paused && element.currentTime < 0.5);
  await expect.poll(isAtStart).toBe(true);

  await begin(stream(71052));
  await set(page, { uri: stream(71052) });
  await seePlaying(page.getByTestId('video'));
  await expect(videos).toHaveCount(1);
  expect(await page.getByTestId('video').evaluate((element) => (element as HTMLVideoElement).muted)).toBe(false);
  // Also once the wait for a view is over.
  await page.waitForTimeout(1_000);
  await seePlaying(page.getByTestId('video'));
});

test('another source in place reports only for itself', async ({ page }) => {
  await set(page, { uri: stream(71052) });
  await seePlaying(page.getByTestId('video'));
  await seek(page, 40);
  await set(page, { uri: stream(71051) });
  await forget(page); // until here the first one may tell of its 40 seconds
  await page.evaluate((uri) => window.video.load({ uri }), stream(71050));
  await seePlaying(page.getByTestId('video'));
  const steps = (await names(page)).filter((name) => name !== 'progress' && name !== 'buffer');
  expect(steps.slice(-3)).toEqual(['loadStart', 'load', 'ready']);
  const times = async () =>
    ((await reported(page, 'progress')) as { currentTimeSec: number }[]).map(({ currentTimeSec }) => currentTimeSec);
  await expect.poll(times).not.toEqual([]);
  expect(Math.max(...(await times()))).toBeLessThan(30);
});

test('the end comes once, and a seek back from it plays on', async ({ page }) => {
  await set(page, { uri: stream(71052) });
  await seePlaying(page.getByTestId('video'));
  const [load] = (await reported(page, 'load')) as [{ durationSec: number }];
  await seek(page, load.durationSec - 1);
  await expect.poll(() => reported(page, 'end')).toHaveLength(1);
  await seek(page, 0);
  await seePlaying(page.getByTestId('video'));
  expect(await reported(page, 'end')).toHaveLength(1);
});

test('a gap in the network goes unnoticed while there is something to play; then one error ends it', async ({
  page,
  control,
}) => {
  await set(page, { uri: stream(71052) });
  const video = page.getByTestId('video');
  await seePlaying(video);
  await control.fault({ host: 'media', drop: true });
  await seek(page, 4);
  await seePlaying(video);
  expect(await reported(page, 'error')).toEqual([]);

  await seek(page, 200);
  await expect
    .poll(() => reported(page, 'error'))
    .toEqual([{ message: expect.any(String), code: expect.any(String), isMissing: false }]);
  await control.clearFaults();
  await forget(page);
  await set(page, { uri: stream(71051) });
  await seePlaying(video);
  expect(await reported(page, 'error')).toEqual([]);
});

test('a file plays with the subtitles laid beside it; a missing one is an error', async ({ page }) => {
  const subtitles = [{ language: 'en', title: 'English', uri: '/~media.vyk.example/71052/subtitles/en.vtt' }];
  const uri = 'https://download.vyk.example/talks/71052/180k.mp4';
  await set(page, { uri, sideLoadedTracks: subtitles, selectedTextTrack: 'en' });
  const video = page.getByTestId('video');
  await seePlaying(video);
  expect(await reported(page, 'load')).toEqual([
    { durationSec: expect.any(Number), textTracks: [expect.objectContaining({ language: 'en' })] },
  ]);
  const shown = () =>
    video.evaluate((element) => {
      const [track] = (element as HTMLVideoElement).textTracks;
      return track?.mode === 'showing' && (track.cues?.length ?? 0) > 0;
    });
  await expect.poll(shown).toBe(true);
  await set(page, { selectedTextTrack: null });
  await expect.poll(shown).toBe(false);

  await set(page, { uri: 'https://download.vyk.example/talks/none/180k.mp4' });
  await expect.poll(() => reported(page, 'error')).toHaveLength(1);
});

test('a stream that this browser can’t decode is an error', async ({ page }) => {
  const list = '#EXTM3U\n#EXT-X-STREAM-INF:BANDWIDTH=100000,CODECS="none.1"\nlow.m3u8\n';
  await set(page, { uri: `data:application/vnd.apple.mpegurl,${encodeURIComponent(list)}#.m3u8` });
  await expect.poll(() => reported(page, 'error')).toHaveLength(1);
});

test('a queued source goes on in place of the end, with its own reports, and loads no second time', async ({
  page,
  control,
}) => {
  const video = page.getByTestId('video');
  const elements = () => page.evaluate(() => document.querySelectorAll('video').length);
  const playLastSecond = async (durationSec: number) => {
    await seek(page, durationSec - 1.5);
    await forget(page);
  };
  await set(page, { uri: stream(71001) });
  await seePlaying(video);
  await page.evaluate((uri) => window.video.queueNextSrc?.({ uri }), stream(71025));
  await page.waitForFunction(() => [...document.querySelectorAll('video')].at(1)?.readyState === 4);
  await playLastSecond(60);
  await expect.poll(() => reported(page, 'queueAdvanced')).toHaveLength(1);
  expect(await elements()).toBe(1);
  await set(page, { uri: stream(71025) });
  await seePlaying(video);
  const steps = (await names(page)).filter((name) => name !== 'progress' && name !== 'buffer' && name !== 'seek');
  expect(steps).toEqual(['queueAdvanced', 'load', 'ready']);
  expect(await control.log('media', '/71025/manifest.m3u8')).toHaveLength(1);

  // What can't be got ready leaves the end as it is; so does a queue that was cleared.
  await control.fault({ host: 'media', path: '71043', status: 503 });
  await page.evaluate((uri) => window.video.queueNextSrc?.({ uri }), stream(71043));
  await playLastSecond(60);
  await expect.poll(() => reported(page, 'end')).toHaveLength(1);
  // At its end it stays, whatever else is set.
  await set(page, { rate: 2 });
  await page.evaluate(() => window.video.clearQueuedNextSrc?.());
  expect(await elements()).toBe(1);
  expect(await video.evaluate((element) => (element as HTMLVideoElement).ended)).toBe(true);
});
