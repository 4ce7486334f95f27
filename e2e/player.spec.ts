import type { Locator, Page } from '@playwright/test';
import { expect, test } from './fixtures';
import { seePlaying } from './see';

/** Both last longer than ten minutes. */
const TALK = '70101';
const OTHER_TALK = '70104';

const video = (app: Page) => app.getByTestId('Player_HlsVideo').locator('visible=true');
const timeOf = (media: Locator) => media.evaluate((element) => (element as HTMLVideoElement).currentTime);
const jumpTo = (media: Locator, timeSec: number) =>
  media.evaluate((element, time) => {
    (element as HTMLVideoElement).currentTime = time;
  }, timeSec);

/** Where each talk was left, in seconds. */
async function storedPositions(app: Page): Promise<Readonly<Record<string, number>>> {
  const pairs = await app.evaluate(() => window.__platform.keyValue());
  const { progress = {} } = JSON.parse(pairs['videos-progress-storage'] ?? '{"state":{}}').state;
  const lengths: Readonly<Record<string, number>> = { [TALK]: 742, [OTHER_TALK]: 811 };
  return Object.fromEntries(
    Object.entries(progress as Record<string, number>).map(([id, part]) => [id, Math.round(part * (lengths[id] ?? 0))]),
  );
}

async function openTalk(app: Page, id: string): Promise<void> {
  await app.evaluate((talk) => window.__app.navigation.navigateToVideo(talk, { startPlaying: false }), id);
  await expect(app.getByTestId('VideoScreen').locator('visible=true')).toBeVisible();
}

async function playTalk(app: Page, id: string): Promise<Locator> {
  await openTalk(app, id);
  await app.getByTestId('VideoScreenPlayButton_Play').locator('visible=true').click();
  await seePlaying(video(app));
  return video(app);
}

test.beforeEach(async ({ app }) => {
  await app.getByTestId('Next').click();
  await expect(app.getByTestId('BottomTab_Home')).toBeVisible();
});

test('a talk goes on where it was left, and while it plays the page around it rests', async ({ app, control }) => {
  const media = await playTalk(app, TALK);
  expect(await control.log('media', `/${TALK}/manifest.m3u8`)).toHaveLength(1);
  // Everything outside the player's layer, which stands beside the screens.
  await media.evaluate((element) => {
    let layer: Element = element;
    while (layer.parentElement && !layer.parentElement.querySelector('[data-testid="BottomTab_Home"]')) {
      layer = layer.parentElement;
    }
    const changes: string[] = [];
    Object.assign(window, { changes });
    const ownBar = '[data-testid="VideoWatchedProgress"]';
    new MutationObserver((records) => {
      for (const { target, addedNodes } of records) {
        const node = target instanceof Element ? target : target.parentElement;
        const isOwn =
          layer.contains(target) ||
          node?.closest(ownBar) ||
          [...addedNodes].some((added) => (added as Element).matches?.(ownBar));
        if (!isOwn) changes.push(node?.outerHTML.slice(0, 200) ?? '');
      }
    }).observe(document.body, { subtree: true, childList: true, attributes: true, characterData: true });
  });
  await expect.poll(() => storedPositions(app)).toEqual({ [TALK]: 5 });
  await expect.poll(() => storedPositions(app)).toEqual({ [TALK]: 10 });
  expect(await app.evaluate(() => (window as unknown as { changes: string[] }).changes)).toEqual([]);
  await expect.poll(async () => (await control.events('player_start')).length).toBe(1);

  await app.reload();
  await expect(app.getByTestId('BottomTab_Home')).toBeVisible();
  expect(await timeOf(await playTalk(app, TALK))).toBeGreaterThan(9);
});

test('two talks in turn are each left at their own second', async ({ app, control }) => {
  await jumpTo(await playTalk(app, TALK), 100);
  await expect.poll(async () => (await storedPositions(app))[TALK]).toBeGreaterThanOrEqual(100);
  // Opened to be played, as from a list: it starts by itself.
  await app.evaluate((id) => window.__app.navigation.navigateToVideo(id, { startPlaying: true }), OTHER_TALK);
  await expect.poll(() => control.log('media', `/${OTHER_TALK}/manifest`)).toHaveLength(1);
  const other = video(app);
  await seePlaying(other);
  await jumpTo(other, 300);
  await expect.poll(async () => (await storedPositions(app))[OTHER_TALK]).toBeGreaterThanOrEqual(300);
  const left = await storedPositions(app);
  expect(left[TALK]).toBeLessThan(120);
  expect(left[OTHER_TALK]).toBeLessThan(320);
});

test('a broken stream is tried twice more and rests; with the network it plays on from the same second', async ({
  app,
  control,
}) => {
  const media = await playTalk(app, TALK);
  await control.fault({ host: 'media', drop: true });
  await control.clearLog();
  await jumpTo(media, 400);
  const loads = async () => (await control.log('media', `/${TALK}/manifest.m3u8`)).length;
  await expect.poll(loads, { timeout: 30_000 }).toBeGreaterThanOrEqual(2);
  await app.evaluate(() => window.__platform.setConnectivity({ isConnected: false }));
  await control.clearFaults();
  await app.evaluate(() => window.__platform.setConnectivity({ isConnected: true }));
  await expect.poll(() => timeOf(video(app)), { timeout: 20_000 }).toBeGreaterThan(400.5);
  expect(await timeOf(video(app))).toBeLessThan(420);
});
