import type { Page } from '@playwright/test';
import { expect, test } from './fixtures';
import { seePlaying } from './see';

const video = (app: Page) => app.getByTestId('Player_HlsVideo').locator('visible=true');
const open = (app: Page, id: string, options = {}) =>
  app.evaluate(([talk, more]) => window.__app.navigation.navigateToVideo(talk, more), [id, options] as const);

async function enter(app: Page): Promise<void> {
  await app.getByTestId('Next').click();
  await expect(app.getByTestId('BottomTab_Home')).toBeVisible();
}

test('a talk plays', async ({ app }) => {
  await enter(app);
  await open(app, '71052', { startPlaying: false });
  await expect(app.getByTestId('VideoScreenPlayButton_Play')).toBeVisible();
  await app.screenshot({ path: '/tmp/player-1.png' });
  await app.getByTestId('VideoScreenPlayButton_Play').click();
  await seePlaying(video(app));
  await app.screenshot({ path: '/tmp/player-2.png' });
});
