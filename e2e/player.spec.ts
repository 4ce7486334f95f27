import type { Locator, Page } from '@playwright/test';
import { enterAsGuest } from './account';
import { expect, test } from './fixtures';
import { jumpTo, openTalk, playFirstEpisode, playingVideo, playTalk, sound, storedProgress, timeOf } from './playing';
import { seePlaying } from './see';

/** Both last longer than ten minutes. */
const TALK = '70101';
const OTHER_TALK = '70104';

/** Where each talk was left, in seconds. */
async function storedPositions(app: Page): Promise<Readonly<Record<string, number>>> {
  const lengths: Readonly<Record<string, number>> = { [TALK]: 742, [OTHER_TALK]: 811 };
  return Object.fromEntries(
    Object.entries(await storedProgress(app)).map(([id, part]) => [id, Math.round(part * (lengths[id] ?? 0))]),
  );
}

const seeStored = (app: Page, id: string, second: number) =>
  expect.poll(async () => (await storedPositions(app))[id]).toBeGreaterThanOrEqual(second);

test.beforeEach(async ({ app }) => enterAsGuest(app));

/** Collects what changes in the page outside the player's own layer, which stands beside the screens. */
const watchPage = (media: Locator) =>
  media.evaluate((element) => {
    let layer: Element = element;
    while (layer.parentElement && !layer.parentElement.querySelector('[data-testid="BottomTab_Home"]')) {
      layer = layer.parentElement;
    }
    window.pageChanges = [];
    new MutationObserver((records) => {
      for (const { target, attributeName } of records) {
        // Posters show and say how much of their talk was watched, as often as that is stored.
        const isWatchedBar = target instanceof HTMLElement && !target.firstChild && target.style.width.endsWith('%');
        if (!layer.contains(target) && !isWatchedBar && attributeName !== 'aria-label') {
          window.pageChanges.push((target as Element).outerHTML?.slice(0, 200) ?? target.textContent);
        }
      }
    }).observe(document.body, { subtree: true, childList: true, attributes: true, characterData: true });
  });

declare global {
  interface Window {
    pageChanges: string[];
  }
}

test('a talk goes on where it was left, and while it plays the page around it rests', async ({ app, control }) => {
  await playTalk(app, TALK);
  expect(await control.log('media', `/${TALK}/manifest.m3u8`)).toHaveLength(1);
  await seeStored(app, TALK, 5);
  await expect.poll(async () => (await control.events('player_start')).length).toBe(1);

  await app.reload();
  await expect(app.getByTestId('BottomTab_Home')).toBeVisible();
  const media = await playTalk(app, TALK);
  expect(await timeOf(media)).toBeGreaterThan(5);
  await watchPage(media);
  // Home, behind the talk's page, is still filling: at rest is what has not changed between two looks.
  await app.evaluate(() => window.pageChanges.push('before the first look'));
  await expect.poll(() => app.evaluate(() => window.pageChanges.splice(0).length), { intervals: [3_000] }).toBe(0);
  const seen = await timeOf(media);
  await expect.poll(() => timeOf(media)).toBeGreaterThan(seen + 10);
  expect(await app.evaluate(() => window.pageChanges)).toEqual([]);
});

test('two talks in turn are each left at their own second', async ({ app, control }) => {
  await jumpTo(await playTalk(app, TALK), 100);
  await seeStored(app, TALK, 100);
  // Opened to be played, as from a list: it starts by itself.
  await app.evaluate((id) => window.__app.navigation.navigateToVideo(id, { startPlaying: true }), OTHER_TALK);
  await expect.poll(() => control.log('media', `/${OTHER_TALK}/manifest`)).toHaveLength(1);
  const other = playingVideo(app);
  await seePlaying(other);
  await jumpTo(other, 300);
  await seeStored(app, OTHER_TALK, 300);
  const left = await storedPositions(app);
  expect(left[TALK]).toBeLessThan(120);
  expect(left[OTHER_TALK]).toBeLessThan(320);
});

test('whoever chooses Arabic while a talk plays finds it at the same second after the restart', async ({ app }) => {
  const media = await playTalk(app, TALK);
  await jumpTo(media, 100);
  await seeStored(app, TALK, 100);
  const [before = 0] = Object.values(await storedPositions(app));
  await expect.poll(() => timeOf(media)).toBeGreaterThan(before + 6); // a position is kept every ten seconds
  const left = await timeOf(media);
  await app.evaluate(() => window.__app.settings.getState().appLocaleSet('ar'));
  await expect(app.locator('html')).toHaveAttribute('dir', 'rtl');
  await expect(app.getByTestId('BottomTab_Home')).toBeVisible();
  // The player tells its place some times a second.
  expect((await storedPositions(app))[TALK]).toBeGreaterThan(left - 1.5);
});

test('a talk that was opened to be played leaves whoever changes the tab before it began alone', async ({ app }) => {
  await app.evaluate((id) => window.__app.navigation.navigateToVideo(id, { startPlaying: true }), TALK);
  await playFirstEpisode(app);
  await expect.poll(() => timeOf(sound(app))).toBeGreaterThan(2);
  // It may have been got ready, and no more.
  await expect(playingVideo(app)).toHaveCount(0);
});

test('a press of play begins with what the page has got ready, also where the talk was left', async ({
  app,
  control,
}) => {
  const pieces = () => control.log('media', '\\.ts$');
  await app.evaluate((id) => window.__app.videosProgress.getState().videoProgressSet(id, 0.51), TALK);
  await openTalk(app, TALK);
  await expect.poll(pieces).toHaveLength(1);
  // Nothing more is asked for while somebody only reads the page.
  await expect(app.getByTestId('RelatedVideosList').locator('visible=true')).toBeVisible();
  expect(await pieces()).toHaveLength(1);
  await control.fault({ host: 'media', path: 'm3u8', status: 503 });
  await app.getByTestId('VideoScreenPlayButton_Play').locator('visible=true').click();
  await seePlaying(playingVideo(app));
  expect(await timeOf(playingVideo(app))).toBeGreaterThan(378);
  for (const file of ['manifest', 'metadata']) {
    expect(await control.log('media', `/${TALK}/${file}`)).toHaveLength(1);
  }
});

test('a talk that could not be loaded is tried again when somebody presses play', async ({ app, control }) => {
  await control.fault({ host: 'media', path: 'manifest', status: 503 });
  await openTalk(app, TALK);
  await app.getByTestId('VideoScreenPlayButton_Play').locator('visible=true').click();
  const loads = async () => (await control.log('media', `/${TALK}/manifest.m3u8`)).length;
  // Three loads, each with two tries of its own, and what the page had tried before.
  await expect.poll(loads).toBeGreaterThanOrEqual(9);
  const play = app.getByTestId('ControlsPlayPause');
  await expect(play).toHaveAttribute('aria-pressed', 'false');
  await control.clearFaults();
  await play.click();
  await seePlaying(playingVideo(app));
});

test('a broken stream is tried twice more and rests; with the network it plays on from the same second', async ({
  app,
  context,
  control,
}) => {
  // Every minute of this talk has the same pieces, which the browser would keep.
  const network = await context.newCDPSession(app);
  await network.send('Network.enable');
  await network.send('Network.setCacheDisabled', { cacheDisabled: true });
  const media = await playTalk(app, TALK);
  await control.fault({ host: 'media', drop: true });
  await control.clearLog();
  await jumpTo(media, 400);
  const loads = async () => (await control.log('media', `/${TALK}/manifest.m3u8`)).length;
  await expect.poll(loads).toBeGreaterThanOrEqual(2);
  await app.evaluate(() => window.__platform.setConnectivity({ isConnected: false }));
  await control.clearFaults();
  await app.evaluate(() => window.__platform.setConnectivity({ isConnected: true }));
  await expect.poll(() => timeOf(playingVideo(app))).toBeGreaterThan(400.5);
  expect(await timeOf(playingVideo(app))).toBeLessThan(420);
});
