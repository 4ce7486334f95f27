import type { Page } from '@playwright/test';
import { enterAsGuest } from './account';
import { boxOf } from './drag';
import { expect, test } from './fixtures';
import { jumpTo, openTalk, playingVideo, playTalk, pressControl, timeOf } from './playing';
import { seePlaying } from './see';

const TALK = '70119'; // in English, French and many more

test('the transcript follows the speaker, takes the talk to a time and changes its language', async ({
  app,
  control,
}) => {
  const file = (code: string) => `^/${TALK}/subtitles/${code}\\.vtt`;
  const french = await (await fetch(`${new URL(app.url()).origin}/~media.vyk.example/${TALK}/subtitles/fr.vtt`)).text();
  await control.fault({ host: 'media', path: file('fr'), status: 200, body: french.replaceAll('\n', '\r\n') });
  await control.fault({ host: 'media', path: file('de'), status: 500 });
  await enterAsGuest(app);
  await app.evaluate((id) => window.__app.navigation.navigateToVideo(id, { startPlaying: false }), TALK);
  await app.getByTestId('VideoScreenPlayButton_Play').click();
  await app.getByTestId('VideoScreen_ReadTranscriptButton').click();

  const time = () => app.getByTestId('Player_HlsVideo').evaluate((video) => (video as HTMLVideoElement).currentTime);
  const paragraph = app.getByTestId('Transcript_Paragraph_4');
  await paragraph.getByTestId('Transcript_TimecodeButton').click();
  await expect.poll(time).toBeGreaterThan(79);
  await expect(paragraph.getByTestId('Transcript_TimecodeButton')).toHaveAttribute('aria-pressed', 'true');
  await expect.poll(async () => (await paragraph.boundingBox())?.y).toBeLessThan(400);

  const choose = async (code: string) => {
    // Above, out of sight.
    await app.getByTestId('TranscriptLanguage_Trigger').dispatchEvent('click');
    await app.getByTestId(`TranscriptLanguage_Item_${code}`).click();
  };
  const text = app.getByTestId('TranscriptList_Paragraph').first();
  await choose('fr');
  await expect(text).toContainText('Respirez');
  await expect(app.getByTestId('Transcript_Content')).toContainText('Salma Brandt');
  await choose('de');
  await expect(text).toHaveCount(0);
  await choose('en');
  await expect(text).toContainText('Take a breath');
  expect(await control.log('media', file('en'))).toHaveLength(1);

  // Back closes one layer after the other, however soon it is pressed.
  await app.getByTestId('TranscriptLanguage_Trigger').dispatchEvent('click');
  await app.evaluate(() => window.__platform.pressBack());
  await expect(app.getByTestId('TranscriptLanguage_Overlay')).toHaveCount(0);
  await expect(app.getByTestId('Transcript_Content')).toBeVisible();
  await app.evaluate(() => window.__platform.pressBack());
  await expect(app.getByTestId('Transcript_Content')).toBeHidden();
});

const paragraph = (app: Page, index: number) => app.getByTestId(`Transcript_Paragraph_${index}`);
const timecode = (app: Page, index: number) => paragraph(app, index).getByTestId('Transcript_TimecodeButton');

test('the transcript goes along with the speaker, except for whoever reads elsewhere in it', async ({ app }) => {
  await enterAsGuest(app);
  const video = await playTalk(app, TALK);
  await video.evaluate((media: HTMLVideoElement) => {
    media.playbackRate = 0.1; // else the speaker goes on while a busy machine looks
  });
  await app.getByTestId('VideoScreen_ReadTranscriptButton').click();
  const say = async (index: number) => {
    const [minutes = 0, seconds = 0] = ((await timecode(app, index).textContent()) ?? '').split(':').map(Number);
    await jumpTo(video, minutes * 60 + seconds + 1.5);
    await expect(timecode(app, index)).toHaveAttribute('aria-pressed', 'true');
  };
  /** How far a paragraph begins below the first one that can be read. */
  const depthOf = async (index: number) => {
    const list = await boxOf(app.getByTestId('Transcript_Content')); // still rises when it is opened
    return Math.round((await boxOf(paragraph(app, index))).y - list.y);
  };
  const isAtTop = (index: number) => expect.poll(async () => Math.abs((await depthOf(index)) - TITLE)).toBeLessThan(4);

  await say(1);
  const TITLE = Math.round((await boxOf(app.getByTestId('Transcript_Title'))).height) + 12;
  await isAtTop(1);
  const { x, y } = await boxOf(app.getByTestId('Transcript_Content'));
  await app.mouse.move(x + 100, y + 150);
  await app.mouse.wheel(0, -5_000);
  const languages = app.getByTestId('TranscriptLanguage_Trigger');
  await expect(languages).toBeInViewport({ ratio: 1 });
  const place = await boxOf(languages);
  for (const index of [2, 3, 4]) await say(index);
  expect(await boxOf(languages)).toEqual(place);

  await app.mouse.wheel(0, (await depthOf(4)) - TITLE + 10);
  await expect.poll(() => depthOf(4)).toBeLessThan(TITLE);
  await app.waitForTimeout(500); // a busy page hears of the end of its scroll a beat later
  await say(5);
  await isAtTop(5);

  await app.mouse.wheel(0, -5_000);
  await expect(languages).toBeInViewport({ ratio: 1 });
  await app.getByTestId('Transcript_CloseButton').click();
  // The content has no height a moment before the sheet is closed.
  await expect(app.getByTestId('Transcript_CloseButton')).toBeHidden();
  await app.getByTestId('VideoScreen_ReadTranscriptButton').click();
  await isAtTop(5);

  await languages.dispatchEvent('click');
  await app.getByTestId('TranscriptLanguage_Item_fr').click();
  await expect(app.getByTestId('Transcript_Content')).toContainText('Respirez');
  await isAtTop(5);
});

test('a timecode starts a talk there, not where it was left, and leaves a paused one paused', async ({ app }) => {
  await enterAsGuest(app);
  await jumpTo(await playTalk(app, TALK), 300);
  await app.getByTestId('BottomTab_MyLibrary').click();
  await app.getByTestId('MiniPlayer_Close').click();
  await app.getByTestId('BottomTab_Home').click();
  await openTalk(app, TALK);
  await app.getByTestId('VideoScreen_ReadTranscriptButton').click();
  await timecode(app, 4).click();
  const video = playingVideo(app);
  const minute = async () => Math.floor((await timeOf(video)) / 60);
  await expect.poll(minute).toBe(1);
  await seePlaying(video);
  expect(await minute()).toBe(1);

  await pressControl(app, 'ControlsPlayPause');
  const isPaused = () => video.evaluate((element) => (element as HTMLVideoElement).paused);
  await expect.poll(isPaused).toBe(true);
  await timecode(app, 2).click();
  await expect.poll(minute).toBe(0);
  expect(await isPaused()).toBe(true);
});

test('whoever reads on after the end of a talk keeps the transcript and their place; the next talk waits until it is closed', async ({
  app,
}) => {
  await enterAsGuest(app);
  const video = await playTalk(app, TALK);
  await app.getByTestId('VideoScreen_ReadTranscriptButton').click();
  await jumpTo(video, (await video.evaluate((element) => (element as HTMLVideoElement).duration)) - 1);
  const countdown = app.getByTestId('WatchNext_Countdown');
  await expect(countdown).toBeVisible();
  const line = paragraph(app, 4);
  await line.scrollIntoViewIfNeeded();
  const place = await boxOf(line);
  await app.waitForTimeout(6_000); // longer than the countdown
  await expect(countdown).toBeVisible();
  expect(await boxOf(line)).toEqual(place);
  await app.getByTestId('Transcript_CloseButton').dispatchEvent('click');
  await expect(countdown).toBeHidden();
  await expect.poll(() => app.evaluate(() => window.__app.navigation.getCurrentRoute()?.params?.id)).not.toBe(TALK);
});

test('an open transcript outlasts gaps in the network, and what a service failed to send comes without a press', async ({
  app,
  control,
}) => {
  const setNetwork = (isConnected: boolean) =>
    app.evaluate((present) => window.__platform.setConnectivity({ isConnected: present }), isConnected);
  await enterAsGuest(app);
  await control.fault({ host: 'graphql', status: 503 });
  await openTalk(app, TALK);
  await expect.poll(async () => (await control.log('graphql')).some(({ status }) => status === 503)).toBe(true);
  await control.clearFaults();
  await app.getByTestId('VideoScreen_ReadTranscriptButton').click();
  await paragraph(app, 9).scrollIntoViewIfNeeded();
  const place = await boxOf(paragraph(app, 9));
  await setNetwork(false);
  await expect(app.getByTestId('OfflineToaster')).toBeVisible();
  await setNetwork(true);
  await expect(app.getByTestId('OfflineToaster')).toBeHidden();
  expect(await boxOf(paragraph(app, 9))).toEqual(place);

  await control.fault({ host: 'media', path: 'subtitles/fr', status: 503 });
  await app.getByTestId('TranscriptLanguage_Trigger').dispatchEvent('click');
  await app.getByTestId('TranscriptLanguage_Item_fr').click();
  await expect(paragraph(app, 0)).toHaveCount(0);
  await control.clearFaults();
  await expect(paragraph(app, 0)).toContainText('Respirez');
});
