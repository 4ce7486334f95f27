/*
 * Opens the app in two tabs of one browser, of which one at a time may have it while the other
 * shows a notice with a button. The first test passes the app to and fro and checks that likes and
 * the place in a talk come along. The second lets a foreign page hold the lock named 'app', so
 * that the app cannot start.
 */
import type { Page } from '@playwright/test';
import { startAsGuest } from './account';
import { expect, test } from './fixtures';
import { jumpTo, playTalk, storedProgress } from './playing';

const TALK = '70101';

/**
 * With void the call returns at once, so the other tab can take over while the like is still being
 * dealt with.
 */
const like = (app: Page, id: string) =>
  app.evaluate((talk) => void window.__app.user.getState().handleEngagement(talk, 'like'), id);
const liked = (app: Page) => app.evaluate(() => window.__app.user.getState().likedList.map(String));
const takeBack = (tab: Page) => tab.getByRole('button', { name: 'Use it here' });
const home = (tab: Page) => tab.getByTestId('BottomTab_Home');

test('the newest tab has the app, with all of a moment ago; a button takes it back, ten times in turn', async ({
  app,
  context,
}) => {
  await startAsGuest(app);
  const tabs = [app, await context.newPage()] as const;
  await tabs[1].goto('/app');
  await expect(home(tabs[1])).toBeVisible();
  const media = await playTalk(tabs[1], TALK);
  await jumpTo(media, 101);
  const place = () => storedProgress(tabs[1]).then((progress) => progress[TALK] ?? 0);
  await expect.poll(place).toBeGreaterThan(0);
  const before = await place();
  // Within the stretch of which a playing talk stores but one place, and in a tab that nobody sees.
  await tabs[1].evaluate(() => window.__platform.setAppState('background'));
  await jumpTo(media, 108);
  await expect.poll(() => media.evaluate((video: HTMLVideoElement) => video.currentTime)).toBeGreaterThan(108.5);

  const likes: string[] = [];
  for (let turn = 0; turn < 10; turn++) {
    // On even turns the first tab takes over from the second, on odd turns the reverse. It starts
    // this way because the second tab has the app when the loop begins.
    const [next, last] = turn % 2 ? [tabs[1], tabs[0]] : tabs;
    // Newest first, as in the app's own list: after two turns it is 70103, 70102.
    likes.unshift(String(70102 + turn));
    await like(last, likes[0] as string);
    await takeBack(next).click();
    await expect(home(next)).toBeVisible();
    await expect(takeBack(last)).toBeVisible();
    await expect.poll(() => liked(next)).toEqual(likes);
  }
  // The tenth turn is odd, so the second tab has the app again and can be asked.
  expect((await storedProgress(tabs[1]))[TALK]).toBeGreaterThan(before);
});

test('a tab that does not answer can be closed; Back leads from the notice to the app', async ({ page, context }) => {
  const other = await context.newPage();
  await other.goto('/handset.css');
  // The promise never settles, so the lock is held until this tab is closed. Locks are shared by
  // pages of one origin, which is why a mere stylesheet will do.
  await other.evaluate(() => void navigator.locks.request('app', () => new Promise(() => {})));
  await page.goto('/app');
  await expect(page.getByText('does not answer')).toBeVisible();
  await other.close();
  await takeBack(page).click();
  await page.getByTestId('Next').click();

  const second = await context.newPage();
  await second.goto('/app');
  await expect(second.getByTestId('Next')).toBeVisible();
  await expect(takeBack(page)).toBeVisible();
  await page.evaluate(() => history.back());
  await expect(page.getByTestId('Next')).toBeVisible();
  await expect(takeBack(second)).toBeVisible();
});
