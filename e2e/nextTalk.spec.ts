import type { Page } from '@playwright/test';
import { enterAsGuest, signInByHand } from './account';
import type { ControlClient } from './control';
import { drag } from './drag';
import { expect, test } from './fixtures';
import { jumpTo, playingVideo, playTalk, pressControl, storedProgress, timeOf } from './playing';
import { seePlaying } from './see';

/** A minute long. */
const TALK = '71001';

test.beforeEach(async ({ app }) => enterAsGuest(app));

const pageTalk = (app: Page) =>
  app.evaluate(() => {
    const route = window.__app.navigation.getCurrentRoute();
    return route?.name === 'VideoScreen' ? String(route.params?.id) : route?.name;
  });
const streams = async (control: ControlClient) =>
  (await control.log('media', 'manifest')).map(({ path }) => path.split('/')[1]);

test('at the end of a talk the next one is offered, begins after five seconds, and its page comes along', async ({
  app,
  control,
}) => {
  await jumpTo(await playTalk(app, TALK), 57);
  const countdown = app.getByTestId('WatchNext_Countdown');
  await expect(countdown).toHaveText(/^Playing in [1-5]s$/);
  await expect(countdown).toBeHidden();
  await seePlaying(playingVideo(app));
  const next = await pageTalk(app);
  expect(next).not.toBe(TALK);
  expect(await streams(control)).toEqual([TALK, next]);
  expect(await storedProgress(app)).toEqual({ [TALK]: 1 });
  const told = async (event: string) => (await control.events(event)).map(({ talk_id }) => talk_id);
  await expect.poll(() => told('player_start')).toEqual([TALK, next]);
  const [statistics] = await control.log('sdk', '/mux');
  expect(statistics?.body).toMatchObject({
    data: { video_id: TALK, viewer_user_id: 'anonymous', player_language_code: 'en' },
  });
  expect(await control.events('player_complete')).toEqual([expect.objectContaining({ talk_id: TALK, progress: 1 })]);
});

test('whoever goes back from the end goes on watching; whoever closes the offer closes the player', async ({
  app,
  control,
}) => {
  const media = await playTalk(app, TALK);
  await jumpTo(media, 58);
  const offer = app.getByTestId('WatchNext_Card');
  await expect(offer).toBeVisible();
  await app.evaluate(() => window.__platform.pressMediaControl('seekbackward'));
  await expect(offer).toBeHidden();
  await seePlaying(media);
  await jumpTo(media, 58);
  await app.getByTestId('WatchNext_Cancel').click();
  await expect(playingVideo(app)).toHaveCount(0);
  expect(await streams(control)).toEqual([TALK]);
});

test('the next talk can’t be liked by a finger that was on its way when it took the page', async ({ app }) => {
  await jumpTo(await playTalk(app, TALK), 58);
  await expect(app.getByTestId('WatchNext_Countdown')).toBeVisible();
  const like = app.getByTestId('LikeEngagementButton').locator('visible=true');
  const isHit = await like.evaluate(async (button) => {
    const title = () => document.querySelector('[data-testid="VideoScreen_Title"]')?.textContent;
    const before = title();
    await new Promise<void>((resolve) => {
      const changes = { childList: true, subtree: true, characterData: true };
      new MutationObserver(() => title() !== before && resolve()).observe(document.body, changes);
    });
    const { x, y, width, height } = button.getBoundingClientRect();
    return button.contains(document.elementFromPoint(x + width / 2, y + height / 2));
  });
  expect(isHit).toBe(false);
  await like.click();
  await expect(app.getByTestId('Toast_Message')).toContainText('To like videos');
});

test('the next talk waits for whoever signs in, also while they fetch a password from another app', async ({ app }) => {
  await jumpTo(await playTalk(app, TALK), 58);
  const countdown = app.getByTestId('WatchNext_Countdown');
  await expect(countdown).toBeVisible();
  await app.evaluate(() => window.__app.navigation.navigateToSignInSkipable());
  await expect(app.getByTestId('EmailInput')).toBeVisible();
  await app.evaluate(() => window.__platform.setAppState('background'));
  await app.evaluate(() => window.__platform.setAppState('active'));
  await app.waitForTimeout(6_000); // longer than the countdown
  expect(await timeOf(app.getByTestId('Player_HlsVideo'))).toBeGreaterThan(58);
  await app.evaluate(() => window.__platform.pressBack());
  await expect(countdown).toBeVisible();
  await seePlaying(playingVideo(app));
  expect(await pageTalk(app)).not.toBe(TALK);
});

test('whoever signs in at the end of a talk and comes out elsewhere hears the next one only after a press on play', async ({
  app,
}) => {
  await jumpTo(await playTalk(app, TALK), 58);
  await expect(app.getByTestId('WatchNext_Countdown')).toBeVisible();
  await app.evaluate(() => window.__app.navigation.navigateToSignInSkipable());
  await signInByHand(app);
  const play = app.getByTestId('MiniPlayer_PlayPause');
  const title = app.getByTestId('MiniPlayer_Title');
  await expect.poll(() => pageTalk(app)).toBe('HomeScreen');
  await expect(play).toBeVisible();
  const ended = (await title.textContent()) ?? '';
  await app.waitForTimeout(6_000); // longer than the countdown
  await expect(title).toHaveText(ended);
  await play.click();
  await expect(title).not.toHaveText(ended);
  await seePlaying(app.getByTestId('Player_HlsVideo'));
});

test('in the bar the next talk is loaded ahead and begins by itself, while the page in front stays', async ({
  app,
  control,
}) => {
  const media = await playTalk(app, TALK);
  await app.getByTestId('BottomTab_MyLibrary').click();
  const title = app.getByTestId('MiniPlayer_Title');
  const before = await title.textContent();
  const page = await pageTalk(app);
  await expect.poll(() => streams(control)).toHaveLength(2);
  await jumpTo(media, 58);
  await expect(title).not.toHaveText(before ?? '');
  await seePlaying(app.getByTestId('Player_HlsVideo'));
  expect(await pageTalk(app)).toBe(page);
  expect(await app.evaluate(() => document.querySelectorAll('video').length)).toBeLessThanOrEqual(2);
  expect((await storedProgress(app))[TALK]).toBe(1);
});

test('while the app is out of sight the next talk begins, and on return its page is there', async ({ app }) => {
  const media = await playTalk(app, TALK);
  await app.evaluate(() => window.__platform.setAppState('background'));
  await jumpTo(media, 58);
  await expect
    .poll(() => app.evaluate(() => navigator.mediaSession.metadata?.title))
    .not.toBe(await app.getByTestId('VideoScreen').getByRole('heading').first().textContent());
  await app.evaluate(() => window.__platform.setAppState('active'));
  await seePlaying(playingVideo(app));
  expect(await pageTalk(app)).not.toBe(TALK);
});

test('a swipe to the left skips to the next talk; the first is kept where it was left', async ({ app }) => {
  const media = await playTalk(app, TALK);
  await jumpTo(media, 40);
  // Past the place that is stored while it plays: the swipe has to store its own.
  await expect.poll(() => timeOf(media)).toBeGreaterThan(44);
  await drag(app, app.getByTestId('MiniPlayer_Video'), { x: -200 });
  await expect.poll(() => pageTalk(app)).not.toBe(TALK);
  await seePlaying(playingVideo(app));
  const { [TALK]: left, ...others } = await storedProgress(app);
  expect(left).toBeGreaterThanOrEqual(42.5 / 60);
  expect(left).toBeLessThan(0.95);
  expect(others).toEqual({});
});

test('a next talk that can’t be had while the app is out of sight plays when both are back', async ({
  app,
  control,
}) => {
  const media = await playTalk(app, TALK);
  await control.fault({ host: 'media', path: `^/(?!${TALK}|clip)`, status: 503 });
  await app.evaluate(() => window.__platform.setAppState('background'));
  await jumpTo(media, 58);
  await expect.poll(async () => (await storedProgress(app))[TALK]).toBe(1);
  // The time in which an advance counts as lost.
  await expect.poll(async () => (await streams(control)).length).toBeGreaterThan(3);
  await control.clearFaults();
  await app.evaluate(() => window.__platform.setAppState('active'));
  await expect.poll(() => pageTalk(app)).not.toBe(TALK);
  await seePlaying(playingVideo(app));
  expect((await storedProgress(app))[TALK]).toBe(1);
});

test('the device’s own media controls show the talk, pause it, play it and go ten seconds either way', async ({
  app,
}) => {
  const press = (action: MediaSessionAction) =>
    app.evaluate((name) => window.__platform.pressMediaControl(name), action);
  const shown = () =>
    app.evaluate(() => {
      const { metadata, playbackState } = navigator.mediaSession;
      return { title: metadata?.title, picture: metadata?.artwork[0]?.src, playbackState };
    });
  const media = await playTalk(app, TALK);
  await jumpTo(media, 30);
  const title = await app.getByTestId('VideoScreen').locator('visible=true').getByRole('heading').first().textContent();
  await expect.poll(shown).toEqual({ title, picture: expect.stringContaining('http'), playbackState: 'playing' });

  await press('pause');
  await expect.poll(() => media.evaluate((element) => (element as HTMLVideoElement).paused)).toBe(true);
  expect((await shown()).playbackState).toBe('paused');
  const pausedAt = await timeOf(media);
  await press('seekforward');
  await expect.poll(() => timeOf(media)).toBeCloseTo(pausedAt + 10, 0);
  await press('seekbackward');
  await expect.poll(() => timeOf(media)).toBeCloseTo(pausedAt, 0);
  await expect
    .poll(() => app.evaluate(() => window.__platform.mediaControlsTime()))
    .toEqual({ duration: expect.closeTo(60, 0), position: expect.closeTo(pausedAt, 0) });
  await press('play');
  await seePlaying(playingVideo(app));

  // A call: the browser pauses the talk, and one press goes on with it.
  await media.evaluate((element) => (element as HTMLVideoElement).pause());
  await expect.poll(async () => (await shown()).playbackState).toBe('paused');
  await pressControl(app, 'ControlsPlayPause');
  await seePlaying(playingVideo(app));
});
