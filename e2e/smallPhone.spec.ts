import type { Locator } from '@playwright/test';
import en from '@/i18n/catalogues/en.json';
import { enterAsGuest, settleInvitation, signIn } from './account';
import { boxOf } from './drag';
import { expect, test } from './fixtures';
import { jumpTo, playingVideo, pressControl } from './playing';
import { findBadTexts, findCutTabNames, seePlaying } from './see';

/** With one voice: others are not offered for download. */
const TALK = '71044';
const SEEK_BAR_AIR = 13; // above its thumb

// The narrowest phones that many people have.
test.use({ viewport: { width: 360, height: 640 } });

test('the way into the app can be read and walked with the largest text', async ({ page }) => {
  const see = async (testID: string) => {
    await expect(page.getByTestId(testID)).toBeInViewport();
    await expect.poll(() => page.evaluate(findBadTexts)).toEqual([]);
  };
  await page.goto('/app?fontScale=2');
  await see('WelcomeScreen');
  await page.getByTestId('Next').click();
  await see('TopicsScreen');
  await page.getByTestId('Topics_SkipWrapper').getByTestId('SkipSignInLink').click();
  await see('AuthScreen');
  await page.getByTestId('EmailInput').locator('input').fill('someone.new@vyk.example');
  await page.getByTestId('AuthScreen').getByTestId('Next').click();
  await see('SignUpScreen');
  await page.getByTestId('SignUpScreen').getByTestId('Cancel').click();
  await page.getByTestId('EmailInput').locator('input').fill('mara@vyk.example');
  await page.getByTestId('AuthScreen').getByTestId('Next').click();
  await see('SignInScreen');
  await page.getByTestId('ForgotPassword').click();
  await see('ForgotPasswordScreen');
  await page.getByTestId('ForgotPasswordScreen').getByTestId('Cancel').click();
  await page.getByTestId('AuthScreen').getByTestId('SkipSignInLink').click();

  await expect(page.getByRole('tab')).toHaveCount(5);
  await expect.poll(() => findCutTabNames(page)).toEqual([]);

  await settleInvitation(page);
  await page.getByTestId('BottomTab_MyLibrary').click();
  await expect(page.getByTestId('TraySignInButton')).toBeInViewport({ ratio: 1 });
  for (const text of [en.library.notAuthedTray.body, en.library.notAuthedTray.header]) {
    await page.getByText(text).scrollIntoViewIfNeeded();
    await expect(page.getByText(text)).toBeInViewport({ ratio: 0.9 });
  }
  await page.setViewportSize({ width: 640, height: 360 });
  await expect(page.getByText(en.library.notAuthedTray.header)).toBeInViewport({ ratio: 0.9 });
  await expect(page.getByTestId('TraySignInButton')).toBeInViewport({ ratio: 1 });
});

test('with somewhat larger text the topics stand in two columns, and "Save" in sight', async ({ page }) => {
  await page.goto('/app?fontScale=1.2');
  await page.getByTestId('Next').click();
  await expect(page.getByTestId('Save_Topics_Button')).toBeInViewport({ ratio: 1 });
});

test('ten chosen topics leave room for the talks, with the largest text', async ({ page }) => {
  await page.goto('/app?fontScale=2');
  await enterAsGuest(page);
  await page.getByTestId('BottomTab_Discover').click();
  await page.getByTestId('DiscoverFilterTopics').click();
  const topics = page.getByTestId('FilterList').getByRole('checkbox');
  await topics.nth(10).waitFor();
  await topics.evaluateAll(async (rows: HTMLElement[]) => {
    for (const row of rows.slice(0, 10)) {
      row.click();
      await new Promise(requestAnimationFrame);
    }
  });
  await page.getByTestId('FilterList_Done').click();
  await expect(page.getByTestId('FilterList')).toBeHidden();

  const list = page.getByTestId('VideoArchive_List');
  const first = list.getByTestId(/^ContentThumb_\d+$/).first();
  const { x = 0, y = 0, width = 0, height = 0 } = (await list.boundingBox()) ?? {};
  expect(height).toBeGreaterThan(100);
  await expect(first).toBeInViewport();
  await page.mouse.move(x + width / 2, y + height / 2);
  await page.mouse.wheel(0, 600);
  await expect(first).not.toBeInViewport();
  await page.getByTestId('Pill').last().scrollIntoViewIfNeeded();
  await expect(page.getByTestId('Pill').last()).toBeInViewport();
});

test('on a narrow phone, larger words have room beside pictures and while they are typed', async ({ app }) => {
  await app.setViewportSize({ width: 320, height: 568 });
  await enterAsGuest(app);
  await app.getByTestId('BottomTab_Discover').click();
  const card = app
    .getByTestId('VideoArchive_List')
    .getByTestId(/^ContentThumb_\d+$/)
    .first();
  const topic = card.getByTestId('ContentThumb_Topic');
  await expect(topic).toHaveText('TECHNOLOGY');
  await app.evaluate(() => window.__platform.setFontScale(1.3));
  const gap = async () => {
    const { x, width } = await boxOf(topic);
    return (await boxOf(card.getByTestId('ContentDropDown_MenuButton'))).x - x - width;
  };
  await expect.poll(gap).toBeGreaterThan(0);

  await app.evaluate(() => {
    window.__platform.setFontScale(2);
    window.__app.settings.getState().appLocaleSet('de');
  });
  const field = app.getByTestId('Discover_SearchInput');
  await field.fill('light');
  await expect(app.getByTestId('SearchInput_Cancel')).toHaveText('Abbrechen');
  await expect.poll(() => field.evaluate((input) => input.scrollWidth - input.clientWidth)).toBeLessThanOrEqual(0);
});

test('while the keyboard is up, a form can be scrolled to its last line above it', async ({ page }) => {
  await page.goto('/app');
  await page.getByTestId('Next').click();
  await page.getByTestId('Topics_SkipWrapper').getByTestId('SkipSignInLink').click();
  await page.getByTestId('EmailInput').locator('input').fill('someone.new@vyk.example');
  await page.getByTestId('AuthScreen').getByTestId('Next').click();
  const cancel = page.getByTestId('SignUpScreen').getByTestId('Cancel');
  await expect(cancel).toBeVisible();
  const top = await page.evaluate(() => {
    const visible = window.visualViewport as VisualViewport;
    Object.defineProperty(visible, 'height', { value: 340 });
    visible.dispatchEvent(new Event('resize'));
    return visible.height;
  });
  await expect(async () => {
    await cancel.scrollIntoViewIfNeeded();
    expect((await cancel.boundingBox())?.y).toBeLessThan(top - 10);
  }).toPass();
});

test('each subtitle of a stream and of a download can be read, and each control seen where one reaches it', async ({
  page,
  control,
}) => {
  const lines = [
    'One line',
    'Two lines, as long as most of them are,\nand with about eighty letters',
    'word '.repeat(70),
  ];
  const cues = lines.map((text, index) => `00:${index}0.000 --> 00:${index}9.900\n${text}`);
  await control.fault({ host: 'media', path: 'subtitles/en', status: 200, body: ['WEBVTT', ...cues].join('\n\n') });
  await page.goto('/app?fontScale=2');
  await signIn(page);
  await expect(page.getByTestId('BottomTab_Home')).toBeVisible();
  const subtitle = page.getByTestId('SubtitleOverlay');
  const video = playingVideo(page);
  const play = async () => {
    const wishes = { startPlaying: true, initialSubtitleLanguageId: 'en' };
    await page.evaluate(([id, params]) => window.__app.navigation.navigateToVideo(id, params), [TALK, wishes] as const);
    await seePlaying(video);
  };
  const edges = async (place: Locator) => {
    const { y, height } = await boxOf(place);
    return { top: y, bottom: y + height };
  };
  const read = async (index: number) => {
    await jumpTo(video, index * 10 + 5);
    await expect(subtitle).toContainText(lines[index]?.slice(0, 8) ?? '');
  };
  const lookAtEach = async () => {
    await pressControl(page, 'ControlsPlayPause');
    const picture = await edges(page.getByTestId('MiniPlayer_Video'));
    for (const index of lines.keys()) {
      await read(index);
      await expect.poll(async () => (await edges(subtitle)).top).toBeGreaterThan(picture.top);
      expect((await edges(subtitle)).bottom).toBeLessThan(picture.bottom);
      const isOverPlay = (await edges(subtitle)).top < (await edges(page.getByTestId('ControlsPlayPause'))).bottom - 10;
      expect(isOverPlay).toBe(index > 0);
      await expect(subtitle).toHaveCSS('opacity', isOverPlay ? /^0\.[1-4]/ : '1');
    }
  };

  await play();
  await lookAtEach();
  await pressControl(page, 'ControlsMaximize');
  await page.setViewportSize({ width: 640, height: 360 });
  await read(1);
  const seekBar = page.getByTestId('ControlsSlider');
  const gap = async () => (await edges(seekBar)).top + SEEK_BAR_AIR - (await edges(subtitle)).bottom;
  await expect.poll(gap).toBeGreaterThan(0);

  await page.evaluate(() => window.__platform.pressBack());
  await page.setViewportSize({ width: 360, height: 640 });
  await page.getByTestId('BottomTab_MyLibrary').click();
  await page.getByTestId('MiniPlayer_Close').click();
  await page.evaluate((id) => window.__app.downloads.getState().addToQueue(id), TALK);
  const state = () => page.evaluate((id) => window.__app.downloads.getState().downloads[id]?.state, TALK);
  await expect.poll(state).toBe('DONE');
  await play();
  await expect(video).toHaveAttribute('src', /video\.mp4$/);
  await lookAtEach();
});
