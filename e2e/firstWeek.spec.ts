import type { Page } from '@playwright/test';
import { enterAddress, MARA, NOOR, openSignIn, signIn, signInByHand } from './account';
import { expect, test } from './fixtures';
import {
  jumpTo,
  openTalk,
  playFirstEpisode,
  playingVideo,
  playTalk,
  pressControl,
  sound,
  storedProgress,
} from './playing';
import { seePlaying } from './see';

// What one room leaves behind and another finds: each feature by itself has journeys of its own.

const DUBBED = '70101';
/** A minute long, with one voice: it can be kept. */
const SHORT = '71043';
/** A minute long as well. */
const ENDING = '71001';
/** With a long transcript. */
const READ = '70119';

const shown = (app: Page, testId: string) => app.getByTestId(testId).locator('visible=true');
const user = (app: Page) => app.evaluate(() => window.__app.user.getState());
const openTab = (app: Page, tab: string) => app.getByTestId(`BottomTab_${tab}`).click();
const openLibrary = async (app: Page, page: string) => {
  await openTab(app, 'MyLibrary');
  await app.getByTestId(`Library_Tab_${page}`).click();
};

test("one person's first week, and nothing of it for the next one", async ({ app, control }) => {
  // A new account, with a topic.
  await openSignIn(app);
  await enterAddress(app, 'ada@vyk.example');
  const form = app.getByTestId('SignUpScreen');
  await form.getByTestId('FirstName').locator('input').fill('Ada');
  await form.getByTestId('LastName').locator('input').fill('Lund');
  await form.getByTestId('Password').locator('input').fill('violet marble+lantern & 42');
  await form.getByTestId('Next').click();
  await app.getByText('Science', { exact: true }).click();
  await app.getByTestId('Save_Topics_Button').click();
  await expect(app.getByTestId('BottomTab_Home')).toBeVisible();

  // A talk is found, liked and saved.
  await openTab(app, 'Discover');
  await app.getByTestId('DiscoverFilterTopics').click();
  await app.getByTestId('FilterList').getByText('science', { exact: true }).click();
  await app.getByTestId('FilterList_Done').click();
  await expect(app.getByTestId('Pill')).toHaveText('science');
  await app.getByTestId('Discover_SearchInput').fill('light');
  await app.getByTestId('SearchResult').first().click();
  await shown(app, 'LikeEngagementButton').click();
  await shown(app, 'QueueEngagementButton').click();
  await expect.poll(async () => (await user(app)).savedList).toHaveLength(1);

  await app.evaluate(() => window.__platform.pressBack());
  await expect(app.getByTestId('VideoScreen')).toHaveCount(0);

  // Another is read along, heard in Spanish, and left half-way.
  await openTab(app, 'Home');
  const media = await playTalk(app, DUBBED);
  await pressControl(app, 'VocariFeatureTooltipDismiss');
  await pressControl(app, 'VocariToggle');
  await app.getByTestId('vocari-lang-row-es').click();
  await app.getByTestId('Vocari_PickerDone').click();
  await expect.poll(() => control.log('media', `/${DUBBED}/es/manifest`)).toHaveLength(1);
  await seePlaying(media);
  await shown(app, 'VideoScreen_ReadTranscriptButton').click();
  const paragraph = app.getByTestId('Transcript_Paragraph_4');
  await paragraph.getByTestId('Transcript_TimecodeButton').click();
  await expect(paragraph.getByTestId('Transcript_TimecodeButton')).toHaveAttribute('aria-pressed', 'true');
  await app.evaluate(() => window.__platform.pressBack());
  await expect(app.getByTestId('Transcript_Content')).toBeHidden();
  await jumpTo(media, 100);
  await expect.poll(async () => (await storedProgress(app))[DUBBED]).toBeGreaterThan(0);

  // The next one plays by itself when one has ended.
  const last = await playTalk(app, ENDING);
  await jumpTo(last, 57);
  await expect(app.getByTestId('WatchNext_Countdown')).toBeVisible();
  await expect(app.getByTestId('WatchNext_Countdown')).toBeHidden();
  await seePlaying(playingVideo(app));
  expect((await storedProgress(app))[ENDING]).toBe(1);

  // One is kept for the journey, and plays in the air.
  await app.evaluate(() => window.__app.settings.getState().setVideoResolution('SD'));
  await openTalk(app, SHORT);
  await shown(app, 'DownloadEngagementButton').click();
  const kept = () => app.evaluate((id) => window.__app.downloads.getState().downloads[id]?.state, SHORT);
  await expect.poll(kept).toBe('DONE');
  await control.fault({ drop: true });
  await app.evaluate(() => window.__platform.setConnectivity({ isConnected: false }));
  await shown(app, 'VideoScreenPlayButton_Play').click();
  await jumpTo(playingVideo(app), 20);
  await expect.poll(async () => (await storedProgress(app))[SHORT]).toBeGreaterThan(0);
  await control.clearFaults();
  await app.evaluate(() => window.__platform.setConnectivity({ isConnected: true }));

  // A podcast takes over from the talk and goes on while nobody looks; the talk of a link takes over from it.
  await playFirstEpisode(app);
  await expect(playingVideo(app)).toHaveCount(0);
  await app.evaluate(() => window.__platform.setAppState('background'));
  await seePlaying(sound(app));
  await app.evaluate(() => window.__platform.setAppState('active'));
  await app.evaluate(() => window.__platform.openLink('https://vyk.example/talks/70104'));
  await seePlaying(playingVideo(app));
  await expect(app.locator('audio')).toHaveCount(0);

  await openTab(app, 'SurpriseMe');
  await app.getByTestId('SurpriseMe_SurpriseMeButton').click();

  // The Library counts it and has it all, in Arabic too, and after a restart.
  await openLibrary(app, 'History');
  await expect(app.getByTestId('LearningHub_TitleContainer')).toContainText(/[1-9]/);
  await app.evaluate(() => window.__app.settings.getState().appLocaleSet('ar'));
  await expect(app.locator('html')).toHaveAttribute('dir', 'rtl');
  await app.getByTestId('FeatureTooltip_GotItButton').click(); // home explains its new switch
  await openLibrary(app, 'Saved');
  await expect(app.getByTestId('MyLibrary_SavedList').getByTestId(/^ContentThumb_\d+$/)).toHaveCount(1);
  await openLibrary(app, 'Downloads');
  await expect(app.getByTestId('MyLibrary_Downloads').getByTestId(`ContentThumb_${SHORT}`)).toBeVisible();
  await openLibrary(app, 'KeepWatching');
  await expect(app.getByTestId('MyLibrary_KeepWatching').getByTestId(`ContentThumb_${DUBBED}`)).toBeVisible();

  await openLibrary(app, 'History');
  const history = app.getByTestId('LearningHub_HistoryList');
  for (const id of [DUBBED, SHORT, ENDING]) await expect(history.getByTestId(`ContentThumb_${id}`)).toBeVisible();

  // The next person finds the settings and what was kept, and nothing of Ada.
  await app.evaluate(() => window.__app.user.getState().signOut());
  await expect(app.getByTestId('WelcomeScreen')).toBeVisible();
  await signIn(app, MARA);
  const others = [DUBBED, SHORT, ENDING];
  const { likedList, savedList } = await user(app);
  expect(savedList.length).toBeGreaterThan(1);
  expect([...likedList, ...savedList].filter((id) => others.includes(String(id)))).toEqual([]);
  expect(await storedProgress(app)).toEqual({});
  const records = JSON.stringify(await app.evaluate(() => window.__platform.keyValue()));
  expect(records.includes('ada@vyk.example')).toBe(false); // the records are too long to show
  expect(await kept()).toBe('DONE');
  expect(await app.evaluate(() => window.__app.settings.getState().appLocale)).toBe('ar');
});

test('a week on the move: the network comes and goes, a session ends, and two people share the phone', async ({
  app,
  control,
}) => {
  await signIn(app, MARA);
  await expect(app.getByTestId('BottomTab_Home')).toBeVisible();

  // Two talks are kept for the plane, through a tunnel and a lift.
  await app.evaluate(() => window.__app.settings.getState().setVideoResolution('SD'));
  for (const id of [SHORT, ENDING]) {
    await openTalk(app, id);
    await shown(app, 'DownloadEngagementButton').click();
  }
  for (let tunnels = 4; tunnels > 0; tunnels--) {
    await control.fault({ drop: true });
    await app.evaluate(() => window.__platform.setConnectivity({ isConnected: false }));
    await control.clearFaults();
    await app.evaluate(() => window.__platform.setConnectivity({ isConnected: true }));
  }
  const kept = () =>
    app.evaluate((ids) => ids.map((id) => window.__app.downloads.getState().downloads[id]?.state), [SHORT, ENDING]);
  await expect.poll(kept).toEqual(['DONE', 'DONE']);

  // Who reads elsewhere in the transcript is left there while the talk goes on.
  const media = await playTalk(app, READ);
  await shown(app, 'VideoScreen_ReadTranscriptButton').click();
  await expect(app.getByTestId('Transcript_Paragraph_1')).toBeVisible();
  await app.getByTestId('Transcript_Content').hover();
  await app.mouse.wheel(0, 5_000);
  const last = app.getByTestId('TranscriptList_Paragraph').last();
  await expect(last).toBeInViewport();
  await jumpTo(media, 30);
  await seePlaying(media);
  await expect(last).toBeInViewport();
  await app.getByTestId('Transcript_CloseButton').click();
  await expect.poll(async () => (await storedProgress(app))[READ]).toBeGreaterThan(0);

  // The session ends. A like made since, and the place in the talk, are there after the next sign-in.
  await control.fault({ host: 'devices', path: '/(activity|profile)/', status: 401 });
  await shown(app, 'LikeEngagementButton').click();
  await app.getByText('Sign in', { exact: true }).click();
  await control.clearFaults();
  await signInByHand(app);
  await expect(app.getByTestId('AuthScreen')).toHaveCount(0);
  await expect.poll(async () => (await user(app)).activity.favorited).toEqual([]);
  expect((await user(app)).likedList).toContain(READ);
  expect((await storedProgress(app))[READ]).toBeGreaterThan(0);

  // Noor borrows the phone: the talks for the plane are there, nothing else of Mara is. Then Mara has it back.
  await app.evaluate(() => window.__app.user.getState().signOut());
  await expect(app.getByTestId('WelcomeScreen')).toBeVisible();
  await signIn(app, NOOR);
  expect((await user(app)).likedList).toEqual([]);
  expect(await storedProgress(app)).toEqual({});
  expect(await kept()).toEqual(['DONE', 'DONE']);
  await app.evaluate(() => window.__app.user.getState().signOut());
  await expect(app.getByTestId('WelcomeScreen')).toBeVisible();
  await signIn(app, MARA);
  await expect.poll(async () => (await user(app)).likedList).toContain(READ);
});
