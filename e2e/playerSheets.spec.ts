import type { Page } from '@playwright/test';
import { enterAsGuest } from './account';
import { expect, test } from './fixtures';
import { pressControl } from './playing';
import { seePlaying } from './see';

const video = (app: Page) => app.getByTestId('Player_HlsVideo');

async function playTalk(app: Page, id: string): Promise<void> {
  await enterAsGuest(app);
  await app.evaluate((talk) => window.__app.navigation.navigateToVideo(talk, { startPlaying: false }), id);
  await app.getByTestId('VideoScreenPlayButton_Play').click();
  await seePlaying(video(app));
}

test('a speed holds from "Done" on; the page below is dark while its sheet is open', async ({ app }) => {
  await playTalk(app, '71052');
  await app.evaluate(() => window.__app.settings.getState().appThemeSet('light'));
  const theme = () => app.evaluate(() => window.__app.navigation.getCurrentRoute()?.params?.forceTheme);
  const rate = () => video(app).evaluate((element) => (element as HTMLVideoElement).playbackRate);
  await pressControl(app, 'ControlsPlaybackSpeed');
  expect(await theme()).toBe('dark');
  await app.getByTestId('Player_SpeedOption_0.5').click();
  await app.evaluate(() => window.__platform.pressBack());
  await expect(app.getByTestId('Player_SpeedOptions')).toHaveCount(0);
  expect([await rate(), await theme()]).toEqual([1, null]);

  await pressControl(app, 'ControlsPlaybackSpeed');
  await expect(app.getByTestId('Player_SpeedOption_1')).toBeChecked();
  await app.getByTestId('Player_SpeedOption_2').click();
  await app.getByTestId('Player_SpeedPickerDone').click();
  await expect.poll(rate).toBe(2);
  await pressControl(app, 'ControlsPlaybackSpeed');
  await expect(app.getByTestId('Player_SpeedOption_2')).toBeChecked();
  await app.evaluate(() => window.__platform.openLink('https://vyk.example/talks/70104'));
  await expect(app.getByTestId('Player_SpeedOptions'), 'it would hide the page of the link').toHaveCount(0);
});

test('a dubbed talk goes on in another language, is explained once, and names who made the voice', async ({
  app,
  control,
}) => {
  await playTalk(app, '70101');
  // In a low window its explanation stands above the pill: nothing can be chosen until its button is pressed.
  await app.setViewportSize({ width: 360, height: 320 });
  await expect(async () => {
    await app.getByTestId('Player_ControlsShow').dispatchEvent('click', undefined, { timeout: 1_000 });
    await expect(app.getByTestId('VocariFeatureTooltipDismiss')).toBeInViewport({ ratio: 1, timeout: 1_000 });
  }).toPass();
  await pressControl(app, 'VocariFeatureTooltipDismiss');
  await expect(app.getByTestId('VocariFeatureTooltipCard')).toHaveCount(0);
  await app.setViewportSize({ width: 360, height: 460 });
  await app.getByTestId('DownloadEngagementButton').dispatchEvent('click');
  await expect(app.getByTestId('DownloadVocariTooltipText')).toBeInViewport({ ratio: 1 });
  await app.evaluate(() => window.__platform.pressBack());
  await app.setViewportSize({ width: 390, height: 844 });
  await pressControl(app, 'VocariToggle');
  await expect(app.getByTestId('Vocari_LanguagePicker')).toContainText('12 languages');
  await app.getByTestId('vocari-lang-row-es').click();
  const time = () => video(app).evaluate((element) => (element as HTMLVideoElement).currentTime);
  const before = await time();
  await app.getByTestId('Vocari_PickerDone').click();
  await expect.poll(async () => (await control.log('media', '^/70101/es/manifest')).length).toBe(1);
  await seePlaying(video(app));
  expect(await time()).toBeGreaterThan(before - 1);
  await expect(app.getByTestId('Vocari_PartnerLine')).toBeVisible();

  await pressControl(app, 'VocariToggle');
  await expect(app.getByTestId('Vocari_PartnerLine')).toHaveCount(0);
  await expect.poll(async () => (await control.log('media', '^/70101/manifest')).length).toBe(2);
});
