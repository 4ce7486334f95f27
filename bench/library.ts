/*
 * Signs in, waits until the app has gone quiet, then fills the saved list from the history and
 * measures two things on it. The first is the time from the press of the tab to a card in view,
 * the second how long tasks take while the list scrolls. Both need the quiet before them, or the
 * work of the start would count as theirs.
 */
import { OTTO, signIn } from '../e2e/account';
import type { Bench, Figures } from './frame/figures';
import { firstSight, PATIENCE_MS } from './frame/firstSight';
import { syncEnd } from './frame/syncEnd';
import { taskTimes } from './frame/taskTimes';

const SAVED = 500;
const SPEED = 2500; // px a second
const SCROLL_MS = 5_000;

/** A long list of saved talks, opened and scrolled; `TALKS=7000` puts the whole catalogue behind it. */
export async function library(bench: Bench): Promise<Figures> {
  const browser = await bench.browser();
  const page = await browser.newPage();
  // Begun before the page opens and awaited further down, so that an end during the sign-in still
  // counts.
  const isSynced = syncEnd(page);
  await page.goto(`${await bench.server()}/app`);
  await signIn(page, OTTO);
  await page.waitForFunction(() => window.__app.home().snapshot !== null, undefined, { timeout: PATIENCE_MS * 12 });
  await page.getByTestId('BottomTab_MyLibrary').click();
  await page.getByTestId('LearningHub_TopicPieChart').waitFor();
  await isSynced;
  await page.waitForLoadState('networkidle');
  const saved = await page.evaluate((count) => {
    const { historyList } = window.__app.user.getState();
    // A history shorter than `SAVED` gives a shorter list, hence the length goes into the figures.
    const savedList = historyList.slice(0, count);
    window.__app.user.setState({ savedList });
    return savedList.length;
  }, SAVED);

  // Clock and click share one call inside the page, which keeps the round trip to the browser out
  // of the time.
  const pressed = await page.getByTestId('Library_Tab_Saved').evaluate((tab: HTMLElement) => {
    const now = performance.now();
    tab.click();
    return now;
  });
  const { ms } = await firstSight(page, '[data-testid=MyLibrary_SavedList] [data-testid^=ContentThumb_]');
  await page.waitForLoadState('networkidle');

  const session = await browser.newCDPSession(page);
  const times = await taskTimes(session, () =>
    page.getByTestId('MyLibrary_SavedList').evaluate(
      async (list, { speed, duration }) => {
        const start = performance.now();
        for (let last = start; last - start < duration; ) {
          const now = await new Promise(requestAnimationFrame);
          // A frame after 16 ms scrolls 40 px; one after 200 ms counts as 50 and scrolls 125, so a
          // stall makes no leap.
          list.scrollTop += (speed * Math.min(now - last, 50)) / 1000;
          last = now;
        }
      },
      { speed: SPEED, duration: SCROLL_MS },
    ),
  );
  return {
    'saved talks': { ms: saved, isCount: true },
    'from the press of Saved to its first card': { ms: ms - pressed },
    'longest task while they scroll by': { ms: times[0] ?? Number.NaN },
    'tasks above 50 ms': { ms: times.filter((time) => time > 50).length, isCount: true },
  };
}
