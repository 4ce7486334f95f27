import type { Frame, Page } from '@playwright/test';
import { enterAsGuest } from './account';
import type { ControlClient } from './control';
import { expect, test } from './fixtures';
import { openTalk } from './playing';

const TALK = '71003';
const OTHER = '71063';
const DURATION = 634;
const WITH_TRANSCRIPT = '70101';

const open = (app: Page, id: string) => app.evaluate((talk) => window.__app.navigation.navigateToVideo(talk), id);
const leave = (app: Page) => app.evaluate(() => window.__app.navigation.navigateToHome());

/** The film in YouTube's own page, as soon as it has one. */
async function filmOf(app: Page): Promise<Frame> {
  await expect(app.getByTestId('Youtube_FullscreenButton')).toBeVisible();
  const frame = app.frames().find((each) => each.url().includes('/embed/'));
  if (!frame) throw new Error('no player');
  return frame;
}
const timeIn = (film: Frame) => () => film.evaluate(() => document.querySelector('video')?.currentTime ?? 0);
const isResting = (film: Frame) => () => film.evaluate(() => document.querySelector('video')?.paused);
const moveTo = (film: Frame, time: number) =>
  film.evaluate((to) => {
    const video = document.querySelector('video');
    if (video) video.currentTime = to;
  }, time);
const positionOf = (app: Page, id: string) => async () => {
  const progress = await app.evaluate(() => window.__app.videosProgress.getState().progress);
  return Math.round((progress[id] ?? 0) * DURATION);
};

test('a talk on YouTube starts by itself, goes on where it was left, and rests behind a sign-in', async ({ app }) => {
  await enterAsGuest(app);
  await open(app, TALK);
  let film = await filmOf(app);
  await expect.poll(timeIn(film)).toBeGreaterThan(0);
  await moveTo(film, 62);
  await expect.poll(positionOf(app, TALK)).toBe(62);
  await leave(app);
  await expect(app.getByTestId('Youtube_Frame')).toHaveCount(0);

  // No bar shows it, so it is in nobody's way.
  await openTalk(app, WITH_TRANSCRIPT);
  await expect(app.getByTestId('VideoScreen_ReadTranscriptButton').locator('visible=true')).toBeEnabled();

  await open(app, OTHER);
  film = await filmOf(app);
  expect(await timeIn(film)()).toBeLessThan(30);
  await open(app, TALK);
  film = await filmOf(app);
  await expect.poll(timeIn(film)).toBeGreaterThan(61);
  expect(await timeIn(film)()).toBeLessThan(90);

  await app.getByTestId('Youtube_FullscreenButton').click();
  await expect(app.getByTestId('YoutubePlayer_FullscreenBackButton')).toBeVisible();
  await app.evaluate(() => window.__platform.pressBack());
  await expect(app.getByTestId('Youtube_FullscreenButton')).toBeVisible();
  await expect(app.getByTestId('VideoScreen').last()).toBeVisible();

  await expect.poll(isResting(film)).toBe(false);
  await app.evaluate(() => window.__app.navigation.navigateToSignInSkipable());
  await expect.poll(isResting(film)).toBe(true);
});

/** How often analytics was told of something, with all that still waited to be sent. */
async function countOf(app: Page, control: ControlClient, event: string): Promise<number> {
  await app.evaluate(() => window.__platform.setAppState('background'));
  await app.evaluate(() => window.__platform.setAppState('active'));
  return (await control.events(event)).length;
}

test('a talk on YouTube that was paused with its own button rests when its page is seen again', async ({
  app,
  control,
}) => {
  await enterAsGuest(app);
  await open(app, TALK);
  let film = await filmOf(app);
  await expect.poll(timeIn(film)).toBeGreaterThan(0);
  await moveTo(film, 62);
  await expect.poll(positionOf(app, TALK)).toBe(62);
  const pauses = () => countOf(app, control, 'player_paused');
  const before = await pauses();
  await film.evaluate(() => document.querySelector('video')?.pause());
  await expect.poll(pauses).toBeGreaterThan(before);
  await openTalk(app, WITH_TRANSCRIPT);
  await expect(app.getByTestId('Youtube_Frame')).toHaveCount(0);
  await app.evaluate(() => window.__platform.pressBack());
  film = await filmOf(app);
  await expect.poll(timeIn(film)).toBeGreaterThanOrEqual(62);
  await app.waitForTimeout(1_500); // as long as it would take to begin
  expect(await isResting(film)()).toBe(true);
  expect(await countOf(app, control, 'player_start')).toBe(1);
});

for (const [minutes, end] of [
  [0, 'plays when the network is back'],
  [10, 'plays after ten minutes in a pocket'],
  [20, 'rests after twenty'],
] as const) {
  test(`a talk on YouTube that was opened in a gap ${end}`, async ({ app, control }) => {
    await enterAsGuest(app);
    await control.fault({ host: 'youtube', drop: true });
    await app.evaluate(() => window.__platform.setConnectivity({ isConnected: false }));
    await open(app, TALK);
    await expect(app.getByTestId('Youtube_Frame')).toBeVisible();
    await expect.poll(async () => (await control.log('youtube')).length).toBeGreaterThan(0);
    if (minutes) {
      await app.evaluate(() => window.__platform.setAppState('background'));
      await app.evaluate((ms) => {
        const now = Date.now;
        Date.now = () => now() + ms;
      }, minutes * 60_000);
    }
    await control.clearFaults();
    await app.evaluate(() => window.__platform.setConnectivity({ isConnected: true }));
    await app.evaluate(() => window.__platform.setAppState('active'));
    const film = await filmOf(app);
    if (minutes === 20) {
      await app.waitForTimeout(1_500); // as long as it would take to begin
      expect(await isResting(film)()).toBe(true);
      await film.evaluate(() => document.querySelector('video')?.play());
    }
    await expect.poll(timeIn(film)).toBeGreaterThan(0);
  });
}
