/*
 * Measures Browse on a device that already holds a large catalogue. A database built in Node is
 * handed to the page through a routed request and imported, and the page is loaded again before
 * the guest enters. Two filter changes are then timed by the page's own clock, and last a long
 * scroll is traced for its tasks.
 */
import type { Page } from '@playwright/test';
import { enterAsGuest } from '../e2e/account';
import { loadShippedTables } from '../services/catalogue';
import { databaseOf } from '../services/catalogue/shippedDatabase';
import type { Bench, Figures } from './frame/figures';
import { taskTimes } from './frame/taskTimes';

const TALKS = 7_000;
/** Longer than the archive waits before it looks for new talks. */
const SCROLL_MS = 35_000;
const SPEED = 1_500; // px a second

const FIRST_CARD = '[data-testid=VideoArchive_List] [data-testid^=ContentThumb_]';

/** From the press on a row of the open sheet until cards of other talks are there. */
const timeToCards = (page: Page, row: string) =>
  page.evaluate(
    async ([wanted, card]) => {
      // The element itself is remembered, not its text: the wait below ends when another element
      // stands first.
      const before = document.querySelector(card);
      const rows = [...document.querySelectorAll<HTMLElement>('[data-testid=FilterList] [role=radio]')];
      const pressed = performance.now();
      rows.find(({ textContent }) => textContent === wanted)?.click();
      // An empty list counts as not there yet, so null goes on waiting just as the old card does.
      // Looking once a frame makes the figure exact to about one frame.
      while ([null, before].includes(document.querySelector(card))) await new Promise(requestAnimationFrame);
      return performance.now() - pressed;
    },
    [row, FIRST_CARD] as const,
  );

/** Browse with thousands of talks on the device. */
export async function archive(bench: Bench): Promise<Figures> {
  const file = await databaseOf(loadShippedTables({ talks: TALKS }));
  const browser = await bench.browser();
  const page = await browser.newPage();
  // Set before the page asks for it: the bytes travel as the answer to a fetch, not as an argument
  // of `evaluate`.
  await page.route('**/file', (route) => route.fulfill({ body: Buffer.from(file) }));
  await page.goto(`${await bench.server()}/app`);
  await page.getByTestId('Next').waitFor();
  await page.evaluate(async () => {
    const answer = await fetch('/file');
    await window.__platform.importDatabase('vyk_livestore.db', new Uint8Array(await answer.arrayBuffer()));
  });
  // The import went in under a running app; a new load lets it start with the imported talks.
  await page.reload();
  await enterAsGuest(page);
  await page.getByTestId('BottomTab_Discover').click();
  const list = page.getByTestId('VideoArchive_List');
  await list
    .getByTestId(/^ContentThumb_/)
    .first()
    .waitFor();
  // The first start also fetches what is new in the catalogue.
  await page.waitForLoadState('networkidle');

  await page.getByTestId('DiscoverFilterLanguages').click();
  const ofOneLanguage = await timeToCards(page, 'French');
  await page.getByTestId('DiscoverFilterSortOrder').click();
  const inOtherOrder = await timeToCards(page, 'Oldest first');
  await page.getByTestId('FilterList_Done').click();

  const times = await taskTimes(await browser.newCDPSession(page), () =>
    list.evaluate(
      async (element, [durationMs, speed]) => {
        const scroller = [...element.querySelectorAll('*')].find((one) => getComputedStyle(one).overflowY === 'auto');
        if (!scroller) throw new Error('nothing scrolls');
        const start = performance.now();
        for (let last = start; last - start < durationMs; ) {
          const now = await new Promise(requestAnimationFrame);
          // The way follows the time that passed: a frame of 16 ms moves 24 px. A frame of 200 ms
          // counts as 50 and moves 75 px, so a held thread doesn't cause a jump that would itself
          // make more work.
          scroller.scrollTop += (speed * Math.min(now - last, 50)) / 1000;
          last = now;
        }
      },
      [SCROLL_MS, SPEED] as const,
    ),
  );
  return {
    'a language to its first cards': { ms: ofOneLanguage },
    'the other order to its first cards': { ms: inOtherOrder },
    'longest task while 7,000 talks scroll': { ms: times[0] ?? Number.NaN },
    'tasks above 50 ms': { ms: times.filter((time) => time > 50).length, isCount: true },
  };
}
