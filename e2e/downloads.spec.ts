import type { Page } from '@playwright/test';
import { signIn } from './account';
import type { ControlClient } from './control';
import { expect, test } from './fixtures';
import { seePlaying } from './see';

// Talks with one voice: others are not offered for download.
const TALK = '71043';
const OTHER_TALK = '71044';

const shown = (app: Page, testId: string) => app.getByTestId(testId).locator('visible=true');
const open = (app: Page, id: string) =>
  app.evaluate((talk) => window.__app.navigation.navigateToVideo(talk, { startPlaying: false }), id);
const stateOf = (app: Page, id: string) =>
  app.evaluate((talk) => window.__app.downloads.getState().downloads[talk]?.state, id);
/** On a busy machine a talk takes its time. */
const expectDone = (app: Page, id: string) => expect.poll(() => stateOf(app, id), { timeout: 30_000 }).toBe('DONE');
const films = async (control: ControlClient) =>
  (await control.log('download')).filter(({ method }) => method === 'GET').map(({ path }) => path.split('/')[2]);

async function enter(app: Page): Promise<void> {
  await signIn(app);
  await expect(app.getByTestId('BottomTab_Home')).toBeVisible();
}

async function pressDownload(app: Page, id: string): Promise<void> {
  await open(app, id);
  await shown(app, 'DownloadEngagementButton').click();
}

test('two talks come one after the other, and play and seek without any service', async ({ app, control }) => {
  test.slow();
  await enter(app);
  await app.evaluate(() => window.__app.settings.getState().setVideoResolution('SD')); // small files
  await pressDownload(app, TALK);
  await pressDownload(app, OTHER_TALK);
  await expectDone(app, OTHER_TALK);
  expect(await films(control)).toEqual([TALK, OTHER_TALK]);

  await control.fault({ drop: true });
  await app.reload();
  await expect(app.getByTestId('BottomTab_Home')).toBeVisible();
  await open(app, OTHER_TALK);
  await shown(app, 'VideoScreenPlayButton_Play').click();
  const video = app.getByTestId('Player_HlsVideo');
  await seePlaying(video);
  await video.evaluate((element: HTMLVideoElement) => {
    element.currentTime = 200;
  });
  await seePlaying(video);
  expect(await video.evaluate((element: HTMLVideoElement) => element.currentTime)).toBeGreaterThan(200);
});
