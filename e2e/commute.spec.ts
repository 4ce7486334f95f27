/*
 * Plays talks while the tests switch the connection, the app state and the page, and checks which
 * source plays, from what position and which talk. Every test starts signed in on the home tab.
 * Connectivity and app state are set through the platform object in the page; where requests must
 * fail as well, the control client drops them. Positions are read from the video element, and
 * stored progress from the app.
 */
import type { Page } from '@playwright/test';
import { signIn } from './account';
import { drag } from './drag';
import { expect, test } from './fixtures';
import { jumpTo, openTalk, playingVideo, playTalk, storedProgress, timeOf } from './playing';
import { seePicture, seePlaying } from './see';

// What plays on the way to work: the network comes and goes, and the phone lies in a pocket.

/** A minute long. */
const SHORT_TALK = '71001';
/** With one voice: others are not offered for download. */
const KEPT_TALK = '71044';

/**
 * Changes what the app is told about the connection; requests themselves still get through unless
 * a fault stops them.
 */
const setNetwork = (app: Page, isConnected: boolean) =>
  app.evaluate((present) => window.__platform.setConnectivity({ isConnected: present }), isConnected);

test.beforeEach(async ({ app }) => {
  await signIn(app);
  await expect(app.getByTestId('BottomTab_Home')).toBeVisible();
});

for (const place of ['active', 'background'] as const) {
  test(`a talk that was streamed and downloaded plays on from the file when the network goes (${place})`, async ({
    app,
    control,
  }) => {
    await app.evaluate(() => window.__app.settings.getState().setVideoResolution('SD')); // a small file
    const media = await playTalk(app, KEPT_TALK);
    await app.getByTestId('DownloadEngagementButton').locator('visible=true').click();
    // Undefined until the download has an entry, which the poll simply takes as not done yet.
    const state = () => app.evaluate((id) => window.__app.downloads.getState().downloads[id]?.state, KEPT_TALK);
    await expect.poll(state).toBe('DONE');
    const address = () => media.evaluate((element) => (element as HTMLVideoElement).currentSrc);
    // The finished download has not replaced the stream by itself: the source is still the blob
    // address, so the change below is owed to the lost network.
    expect(await address()).toMatch(/^blob:/);

    // The app state is set before the network goes, so that the change to the file has to happen
    // in the background too.
    await app.evaluate((next) => window.__platform.setAppState(next), place);
    await setNetwork(app, false);
    await control.fault({ drop: true });
    // All talks show the same film, so the browser would still have some of it.
    await (await app.context().newCDPSession(app)).send('Network.clearBrowserCache');
    // Second 200 gives a position to recognise: the file must go on from there and not from the
    // start.
    await jumpTo(media, 200);
    await expect.poll(address).toContain(`${KEPT_TALK}/video.mp4`);
    await seePlaying(playingVideo(app));
    await app.evaluate(() => window.__platform.setAppState('active'));
    await seePlaying(playingVideo(app));
    expect(await timeOf(playingVideo(app))).toBeGreaterThan(199);
    // The upper bound rules out a talk that has jumped ahead.
    expect(await timeOf(playingVideo(app))).toBeLessThan(230);
  });
}

test('a half-watched talk that follows goes on where it was left, on its page and in the bar', async ({ app }) => {
  const pageTalk = () => app.evaluate(() => window.__app.navigation.getCurrentRoute()?.params?.id as string);
  // Two seconds before the end of the one-minute talk, so that it is about to finish.
  await jumpTo(await playTalk(app, SHORT_TALK), 58);
  await app.getByTestId('WatchNext_PlayNext').click();
  await expect.poll(pageTalk).not.toBe(SHORT_TALK);
  const next = await pageTalk();
  await seePlaying(playingVideo(app));
  await jumpTo(playingVideo(app), 200);
  // Progress is a share of the talk; the next one must have some stored before it is left, or
  // there would be nothing to resume.
  await expect.poll(async () => (await storedProgress(app))[next] ?? 0).toBeGreaterThan(0.1);
  const left = (await storedProgress(app))[next] ?? 1;

  // This time nobody presses the button: the countdown leads to the same talk, which must resume
  // near second 200.
  await jumpTo(await playTalk(app, SHORT_TALK), 58);
  await expect(app.getByTestId('WatchNext_Countdown')).toBeVisible();
  await expect.poll(pageTalk).toBe(next);
  await seePlaying(playingVideo(app));
  expect(await timeOf(playingVideo(app))).toBeGreaterThan(199);

  const media = await playTalk(app, SHORT_TALK);
  // Leaving the page moves playback to the bar, while `media` can still be sent to the end of the
  // talk.
  await app.getByTestId('BottomTab_MyLibrary').click();
  const title = app.getByTestId('MiniPlayer_Title');
  const before = (await title.textContent()) ?? '';
  await jumpTo(media, 58);
  await expect(title).not.toHaveText(before);
  await expect.poll(() => timeOf(app.getByTestId('Player_HlsVideo'))).toBeGreaterThan(199);
  await seePlaying(app.getByTestId('Player_HlsVideo'));
  // Resuming in the bar must not have overwritten the stored progress with a smaller share.
  expect((await storedProgress(app))[next]).toBeGreaterThanOrEqual(left);
});

test('in a gap play says why nothing comes and the poster stays; the talk begins after it, and a swipe to the next one springs back in another', async ({
  app,
}) => {
  await openTalk(app, SHORT_TALK);
  await setNetwork(app, false);
  await app.getByTestId('VideoScreenPlayButton_Play').locator('visible=true').click();
  await expect(app.getByText("You're offline. Please check your connection.")).toBeVisible();
  await seePicture(app.getByTestId('VideoScreenPlayButton_Image').locator('visible=true'));
  await expect(playingVideo(app)).toHaveCount(0);
  await setNetwork(app, true);
  // Play was pressed once, during the gap; the talk has to begin without a second press.
  await seePlaying(playingVideo(app));

  await setNetwork(app, false);
  // A swipe to the left asks for the next talk, which cannot be had now; the route must still name
  // the old one and its video go on.
  await drag(app, app.getByTestId('MiniPlayer_Video'), { x: -200 });
  await seePlaying(playingVideo(app));
  expect(await app.evaluate(() => window.__app.navigation.getCurrentRoute()?.params?.id)).toBe(SHORT_TALK);
});

test('a talk that was opened in a gap to be played begins after it, unless somebody went on with another one', async ({
  app,
}) => {
  const openInGap = async (id: string) => {
    await setNetwork(app, false);
    await app.evaluate((talk) => window.__app.navigation.navigateToVideo(talk, { startPlaying: true }), id);
    await app.waitForTimeout(1_500); // longer than a page waits before it begins
  };
  await openInGap(SHORT_TALK);
  await expect(playingVideo(app)).toHaveCount(0);
  await setNetwork(app, true);
  await seePlaying(playingVideo(app));

  // The media session's title tells which talk is being heard, whatever page is open.
  const heard = () => app.evaluate(() => navigator.mediaSession.metadata?.title);
  const before = await heard();
  await openInGap(KEPT_TALK);
  // Pausing and resuming the talk in the bar leaves it playing, but counts as a choice of that
  // talk over the one waiting for the network.
  for (const _press of ['pause', 'play']) await app.getByTestId('MiniPlayer_PlayPause').click();
  await setNetwork(app, true);
  // Nothing is expected to happen, so there is no change to poll for; the wait gives the waiting
  // talk time to begin wrongly.
  await app.waitForTimeout(1_500);
  expect(await heard()).toBe(before);
  await seePlaying(app.getByTestId('Player_HlsVideo'));
});
