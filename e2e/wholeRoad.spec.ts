import type { Locator, Page } from '@playwright/test';
import { openSignIn, signInByHand } from './account';
import { expect, test } from './fixtures';
import { cardAt, seePlaying } from './see';

const video = (app: Page) => app.getByTestId('Player_HlsVideo');
const title = (app: Page) => app.getByTestId('VideoScreen_Title').locator('visible=true');
const titleOf = async (place: Locator) => (await place.getByTestId('ContentThumb_Title').textContent()) ?? '';
/** The whole screen's on the page of the talk that plays, small in the bar. */
const pictureWidth = async (app: Page) =>
  Math.round((await app.getByTestId('MiniPlayer_Video').boundingBox())?.width ?? 0);
const jumpTo = (app: Page, timeSec: number) =>
  video(app).evaluate((element, time) => {
    (element as HTMLVideoElement).currentTime = time;
  }, timeSec);

const play = (app: Page) => app.getByTestId('VideoScreenPlayButton_Play').locator('visible=true').click();

/** The part of a talk that is stored as watched. */
const watched = (app: Page, id: string) =>
  app.evaluate(async (talk) => {
    const { 'videos-progress-storage': record = '{}' } = await window.__platform.keyValue();
    return JSON.parse(record).state?.progress?.[talk] ?? 0;
  }, id);

test('from the first start to a talk that was liked, and all of it again after a restart', async ({ app }) => {
  await openSignIn(app);
  await signInByHand(app);

  const { card: first, id: firstId } = await cardAt(app.getByTestId('Ribbon_newest'));
  const firstTitle = await titleOf(first);
  await first.click();
  await expect(title(app)).toHaveText(firstTitle);
  await play(app);
  await seePlaying(video(app));
  await jumpTo(app, 60);
  await expect.poll(() => watched(app, firstId)).toBeGreaterThan(0);

  const { card: second, id: secondId } = await cardAt(app.getByTestId('RelatedVideosList'));
  const secondTitle = await titleOf(second);
  await second.click();
  await expect(title(app)).toHaveText(secondTitle);
  await expect.poll(() => pictureWidth(app)).toBe(120);
  await expect(app.getByTestId('MiniPlayer_Bar')).toContainText(firstTitle);
  await seePlaying(video(app));

  const like = app.getByTestId('LikeEngagementButton');
  await expect(like).toHaveText('Like');
  await like.click();
  await expect(like).toHaveText('Liked');
  await play(app);
  await expect.poll(() => pictureWidth(app)).toBe(390);
  await seePlaying(video(app));
  await jumpTo(app, 90);
  await expect.poll(() => watched(app, secondId)).toBeGreaterThan(0);

  const left = [await watched(app, firstId), await watched(app, secondId)];
  await app.reload();
  await expect(app.getByTestId('Spotlight')).toBeVisible();
  expect([await watched(app, firstId), await watched(app, secondId)]).toEqual(left);
  await app.evaluate((id) => window.__app.navigation.navigateToVideo(id, { startPlaying: false }), secondId);
  await expect(like).toHaveText('Liked');
  await play(app);
  await seePlaying(video(app));
  expect(await video(app).evaluate((element) => (element as HTMLVideoElement).currentTime)).toBeGreaterThan(80);
});
