import type { Locator, Page } from '@playwright/test';
import { expect } from './fixtures';
import { seePlaying } from './see';

// A talk or an episode that plays, for the journeys that need one.

export const playingVideo = (app: Page) => app.getByTestId('Player_HlsVideo').locator('visible=true');

export const timeOf = (media: Locator) => media.evaluate((element) => (element as HTMLVideoElement).currentTime);

export const jumpTo = (media: Locator, timeSec: number) =>
  media.evaluate((element, time) => {
    (element as HTMLVideoElement).currentTime = time;
  }, timeSec);

export async function openTalk(app: Page, id: string): Promise<void> {
  await app.evaluate((talk) => window.__app.navigation.navigateToVideo(talk, { startPlaying: false }), id);
  const shown = () => app.evaluate(() => window.__app.navigation.getCurrentRoute()?.params?.id);
  await expect.poll(shown).toBe(id);
  await expect(app.getByTestId('VideoScreen').locator('visible=true')).toBeVisible();
}

export async function playTalk(app: Page, id: string): Promise<Locator> {
  await openTalk(app, id);
  const heard = () => app.evaluate(() => navigator.mediaSession.metadata?.title ?? '');
  const before = await heard();
  await app.getByTestId('VideoScreenPlayButton_Play').locator('visible=true').click();
  // Until this one begins, the talk before it may play on in the same element.
  await expect.poll(heard).not.toBe(before);
  await seePlaying(playingVideo(app));
  return playingVideo(app);
}

/**
 * Presses a control once, in one step with showing them: they go by themselves, on a busy machine before a press that
 * waits for its place.
 */
export const pressControl = (app: Page, testId: string) => {
  const press = () =>
    app.evaluate((wanted) => {
      const find = (name: string) => document.querySelector<HTMLElement>(`[data-testid=${name}]`);
      find('Player_ControlsShow')?.click();
      const control = find(wanted);
      control?.click();
      return control !== null;
    }, testId);
  return expect.poll(press).toBe(true);
};

/** The element that sounds; the next episode's, when there is one, waits behind it. */
export const sound = (app: Page) => app.locator('audio').first();

/** From any tab: the first episode of the first show. */
export async function playFirstEpisode(app: Page): Promise<void> {
  await app.getByTestId('BottomTab_Podcasts').click();
  for (const first of [/^PodcastCover_/, /^PodcastEpisodeListItem_/]) await app.getByTestId(first).first().click();
  await seePlaying(sound(app));
}

/** How much of each talk was seen, from 0 to 1. */
export async function storedProgress(app: Page): Promise<Readonly<Record<string, number>>> {
  const pairs = await app.evaluate(() => window.__platform.keyValue());
  return JSON.parse(pairs['videos-progress-storage'] ?? '{"state":{}}').state.progress ?? {};
}
