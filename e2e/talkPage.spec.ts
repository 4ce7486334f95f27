/*
 * Plays through the page of a talk: liking, saving, sharing, playing and what analytics hears of
 * it. The tests open talks by way of window.__app and tap what is visible, then compare the page,
 * the app's state and the requests logged by control. The player's picture outlives the page that
 * started it, and its width tells where it is: 390 on the page of its talk, 120 in the bar.
 * Analytics events may wait in the app, so they are read through events(), which makes the app
 * send them first.
 */
import type { Page } from '@playwright/test';
import { enterAsGuest, signInByHand } from './account';
import type { ControlClient } from './control';
import { boxOf } from './drag';
import { expect, test } from './fixtures';
import { cardAt, seePlaying } from './see';

const TALK = '70101';
const OTHER_TALK = '70104';

const user = (app: Page) => app.evaluate(() => window.__app.user.getState());
/**
 * Options that are passed replace the default as a whole, so a test that adds a sourceContext has
 * to repeat startPlaying: false.
 */
const open = (app: Page, id: string, options: object = { startPlaying: false }) =>
  app.evaluate(([talk, rest]) => window.__app.navigation.navigateToVideo(talk, rest), [id, options] as const);
const talkId = (app: Page) => app.evaluate(() => window.__app.navigation.getCurrentRoute()?.params?.id);
/**
 * Several pages of a stack can hold the same test id; the filter keeps to the one on view.
 */
const shown = (app: Page, testId: string) => app.getByTestId(testId).locator('visible=true');
const video = (app: Page) => app.getByTestId('Player_HlsVideo');
/**
 * A picture that is not there counts as 0 wide, which lets a poll go on until it appears.
 */
const pictureWidth = async (app: Page) =>
  Math.round((await app.getByTestId('MiniPlayer_Video').boundingBox())?.width ?? 0);
/**
 * The talk's id is the first part of the path: '/70101/manifest.m3u8' gives '70101'.
 */
const streams = async (control: ControlClient) =>
  (await control.log('media', '/manifest.m3u8')).map(({ path }) => path.split('/')[1]);

/** What analytics was told, with all that still waited to be sent. */
async function events(app: Page, control: ControlClient, name: string) {
  // The app sends what is waiting when it goes to the background. It is brought back at once, so
  // that the test can go on using it.
  await app.evaluate(() => window.__platform.setAppState('background'));
  await app.evaluate(() => window.__platform.setAppState('active'));
  return control.events(name);
}

test('a like tried without an account is done after signing in, once, and opens its talk again', async ({
  app,
  control,
}) => {
  await enterAsGuest(app);
  await open(app, TALK, { startPlaying: false, sourceContext: 'Discover' });
  await shown(app, 'VideoScreenPlayButton_Play').click();
  await seePlaying(video(app));
  const like = shown(app, 'LikeEngagementButton');
  // For a guest this tap changes nothing yet: the button keeps its text, the list stays empty, and
  // a message offers a way to sign in.
  await like.click();
  await expect(app.getByTestId('Toast_Message')).toContainText('To like videos');
  await expect(like).toHaveText('Like');
  expect((await user(app)).likedList).toEqual([]);

  await app.getByTestId('ToastConfirm1').click();
  await signInByHand(app);
  // Nobody tapped the button again: the like tried before signing in has been carried out.
  await expect(like).toHaveText('Liked');
  expect(await talkId(app)).toBe(TALK);
  await expect.poll(() => pictureWidth(app)).toBe(390);
  // Gathers the changes from the logged requests in their order; a request without favorited adds
  // nothing. As the whole list is compared, a like sent twice would show.
  const likes = async () => {
    const bodies = (await control.log('devices', '/v3/activity/')).map(({ body }) => body as { favorited?: unknown[] });
    return bodies.flatMap(({ favorited = [] }) => favorited);
  };
  await expect.poll(likes).toEqual([{ op: 'add', id: TALK }]);

  await like.click();
  await expect(like).toHaveText('Like');
  await expect.poll(likes).toEqual([
    { op: 'add', id: TALK },
    { op: 'remove', id: TALK },
  ]);
  const storedLikes = async (): Promise<string[]> => {
    const { 'user-storage': record = '' } = await app.evaluate(() => window.__platform.keyValue());
    return JSON.parse(record).state.likedList;
  };
  // The stored record can lag behind the button, so it is polled until the talk has gone from it
  // as well.
  await expect.poll(storedLikes).not.toContain(TALK);
  // One event for the like and none for taking it back. Its context is the one given on opening,
  // so it has lasted through the sign-in.
  await expect
    .poll(() => events(app, control, 'talk_add_to_like'))
    .toEqual([expect.objectContaining({ talk_id: TALK, content_discovery_context: 'Discover' })]);

  // The menu of a card is about that card's talk, also on the page of another one.
  const { card, id } = await cardAt(shown(app, 'RelatedVideosList'));
  await card.getByTestId('ContentDropDown_MenuButton').click();
  await app.getByTestId('ContentDropDown_Save').click();
  await expect(app.getByTestId('ContentDropDown_Menu')).toBeHidden();
  // The latest save stands first, and it has to be the card's talk, not the one whose page is
  // open.
  expect((await user(app)).savedList[0]).toBe(id);
  await expect.poll(() => events(app, control, 'talk_add_to_list')).toEqual([expect.objectContaining({ talk_id: id })]);
});

/** The catalogue gives a talk another title. */
async function rename(app: Page, control: ControlClient, id: string, title: string): Promise<void> {
  // The complete row is fetched and published again with another title, so its other fields stay
  // as they were. An id that the file lacks leads to an empty update.
  const answer = await app.request.get('/~cdn.vyk.example/data/v2/current_watermelon_sync_v1.json');
  const rows: readonly { readonly id: string }[] = (await answer.json()).changes.videos.created;
  await control.publish({ videos: { updated: rows.filter((row) => row.id === id).map((row) => ({ ...row, title })) } });
}

test('each talk that the page shows is told of once, to analytics and to the marketing service', async ({
  page: app,
  control,
}) => {
  // Installed before the app is loaded, so that its timer for the next sync can be moved forward
  // at the end.
  await app.clock.install();
  // A talk that changes while its page is open is told of again, and the first sync may change any.
  const synced = app.waitForEvent('console', (message) => /Completed: \d+ tables/.test(message.text()));
  await app.goto('/app');
  await enterAsGuest(app);
  await synced;
  await app.waitForFunction(() => window.__app.home().snapshot !== null);
  await open(app, TALK, { startPlaying: false, sourceContext: 'Discover' });
  const title = shown(app, 'VideoScreen_Title');
  const first = await title.textContent();
  await shown(app, 'RelatedVideosList')
    .getByTestId(/^ContentThumb_\d+$/)
    .first()
    .click();
  // The id of the next talk is read after the title has changed; earlier it could still be that of
  // the first.
  await expect(title).not.toHaveText(first ?? '');
  const next = await talkId(app);
  await expect
    .poll(async () => (await events(app, control, 'talk_screen_view')).map(({ talk_id }) => talk_id))
    .toEqual([TALK, next]);
  // Events for screens that are not about a talk have no talk_id and are dropped.
  const views = async () => (await events(app, control, 'screen_view')).flatMap(({ talk_id }) => talk_id ?? []);
  await expect.poll(views).toEqual([TALK, next]);
  // The event names both talks, the one whose page was open and the one chosen there, along with
  // the context in which the first was opened.
  const [click] = await events(app, control, 'watch_next_ribbon_click');
  expect(click).toMatchObject({ talk_id: TALK, watch_next_talk_id: next, source_context: 'Discover' });
  const pageviews = (await control.log('sdk', '^/marketing')).flatMap(({ body }) => {
    const { operation, url } = body as { readonly operation?: string; readonly url?: string };
    return operation === 'trackPageview' ? [url] : [];
  });
  expect(pageviews).toHaveLength(2);
  // Two reports with two different addresses: neither talk was told of twice in place of the
  // other.
  expect(new Set(pageviews).size).toBe(2);

  await rename(app, control, String(next), 'A better title');
  await app.clock.fastForward('01:05:00');
  await expect(title).toHaveText('A better title');
  // The two views from before and one more, for the talk whose title has changed on the open page.
  await expect.poll(async () => (await events(app, control, 'talk_screen_view')).length).toBe(3);
});

test('a talk starts by itself when it was opened for that, a related one only when it is played; the bar leads back', async ({
  app,
  control,
}) => {
  await enterAsGuest(app);
  await open(app, TALK, { startPlaying: true });
  await seePlaying(video(app));
  await expect.poll(() => pictureWidth(app)).toBe(390);

  const { card: related, id: next } = await cardAt(shown(app, 'RelatedVideosList'));
  await related.dblclick(); // a hasty finger gets what it tapped, not what then stands at that place
  // The page now shows the related talk while the first one plays on in the bar. The play button
  // on the page shows that the related talk has not been started.
  await expect.poll(() => pictureWidth(app)).toBe(120);
  expect(await talkId(app)).toBe(next);
  await expect(shown(app, 'VideoScreenPlayButton_Play')).toBeVisible();
  await seePlaying(video(app));

  // The picture leads to the talk that is playing. The list of streams at the end holds that talk
  // once, so going there and back did not load it anew.
  await app.getByTestId('MiniPlayer_Video').click();
  await expect.poll(() => pictureWidth(app)).toBe(390);
  expect(await talkId(app)).toBe(TALK);
  await seePlaying(video(app));
  // The other talk may have been got ready meanwhile, by its page and by the player.
  expect((await streams(control)).filter((id) => id !== next)).toEqual([TALK]);
});

test('a share is text that others can open, and counts only when it was sent', async ({ app, control, context }) => {
  // Copying the link further down writes to the clipboard, for which the browser wants a
  // permission.
  await context.grantPermissions(['clipboard-write']);
  await enterAsGuest(app);
  await open(app, OTHER_TALK);
  const share = shown(app, 'ShareEngagementButton');
  await share.click();
  const sheet = app.getByTestId('ShareSheet');
  // Expects some words, a colon, the title and then the link with its source parameter. The s flag
  // lets the dot run across line breaks.
  await expect(sheet).toContainText(/\S+: .+https:\/\/www\.vyk\.example\/talks\/\w+\?utm_source=rn-app-share&/s);
  // This sheet is closed without a choice, so it must leave no trace in the events checked at the
  // end.
  await app.getByTestId('ShareSheet_Close').click();
  await expect(sheet).toBeHidden();

  await app.evaluate(() => window.__app.navigation.goBack());
  await app.getByTestId('ContentDropDown_MenuButton').first().click();
  await app.getByTestId('ContentDropDown_Share').click();
  await expect(app.getByTestId('ContentDropDown_Menu')).toBeHidden();
  await app.getByTestId('ShareSheet_Copy').click();
  await expect(sheet).toBeHidden();
  // Two sheets were opened, but the one event belongs to the second, whose text was copied.
  await expect
    .poll(() => events(app, control, 'talk_share_start'))
    .toEqual([expect.objectContaining({ sharing_service: 'copied' })]);
});

test('a talk without a picture is played all the same', async ({ app }) => {
  await enterAsGuest(app);
  await open(app, '71002');
  await shown(app, 'VideoScreenPlayButton_Play').click();
  await seePlaying(video(app));
  // Gives the lower edge of a box, or 0 when there is none.
  const end = (box: { readonly y: number; readonly height: number } | null) => (box ? box.y + box.height : 0);
  const title = await shown(app, 'VideoScreen_Title').boundingBox();
  // The title starts below the picture, so the player has its full place even for a talk that has
  // no image.
  expect(title?.y).toBeGreaterThan(end(await app.getByTestId('MiniPlayer_Video').boundingBox()));
});

test('a page opened without a network has no gap for its transcript; one that had the way to it keeps its place', async ({
  app,
}) => {
  const connect = (isConnected: boolean) =>
    app.evaluate((is) => window.__platform.setConnectivity({ isConnected: is }), isConnected);
  /** Between the buttons and the details. */
  const gap = async () => {
    const [bar, details] = [shown(app, 'ShareEngagementButton'), shown(app, 'VideoDetails_Toggle')];
    const { y, height } = await boxOf(bar);
    // The top of the details less the lower edge of the bar: with the bar at 500 and 48 high and
    // the details at 580, the gap is 32.
    return Math.round((await boxOf(details)).y - y - height);
  };
  await enterAsGuest(app);
  // The network has to be gone before the talk is opened; the page then starts without room for
  // the button.
  await connect(false);
  await open(app, '71039');
  await expect(shown(app, 'VideoScreen_Title')).toHaveText('A library under the ice');
  await expect.poll(gap).toBeLessThan(40);
  await connect(true);
  await expect(shown(app, 'VideoScreen_ReadTranscriptButton')).toBeVisible();
  // Measured with the button on view. More than 60 against less than 40 before shows that the
  // button takes up room of its own.
  const withButton = await gap();
  expect(withButton).toBeGreaterThan(60);
  await connect(false);
  await expect(shown(app, 'VideoScreen_ReadTranscriptButton')).toHaveCount(0);
  // The button has gone but its room stays, so that what lies below does not jump under the
  // reader's finger.
  expect(await gap()).toBe(withButton);
});
