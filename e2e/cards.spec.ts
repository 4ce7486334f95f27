/*
 * Opens the app's gallery pages and checks how talk cards behave in lists and ribbons: scrolling,
 * swiping, keyboard and screen reader use, view counts and narrow layouts. readToTheEnd scrolls a
 * list inside the page and reports what came into sight, for the long list and for the ribbon. The
 * swipe test reads the gallery's event text to learn what a gesture caused. The view count test
 * compares the page, its exported database and the service's request log.
 */
import AxeBuilder from '@axe-core/playwright';
import type { Locator, Page } from '@playwright/test';
import { sqlite } from '../src/platform/sqlite/index.node';
import { expect, test } from './fixtures';
import { fling } from './fling';
import { seePicture } from './see';

/**
 * Digits up to the end keep out the parts of a card, such as ContentThumb_Image or
 * ContentThumb_Card_12.
 */
const CARD = /^ContentThumb_\d+$/;

/**
 * `query` is appended to an address that already has a parameter, so it must begin with an
 * ampersand.
 */
async function openCards(page: Page, query = ''): Promise<void> {
  await page.goto(`/app?gallery=cards${query}`);
  await expect(page.getByTestId('Ribbon').getByTestId(CARD).first()).toBeVisible();
}

/** Scrolls a list to its end, waiting for its cards at each step; the cards that were in sight, and how many there were at once. */
async function readToTheEnd(list: Locator): Promise<{ readonly seen: readonly string[]; readonly most: number }> {
  // The whole callback runs in the page, where the constants of this module do not exist; hence
  // the card pattern is written out again below.
  return list.evaluate(async (frame) => {
    const scroller = [...frame.querySelectorAll('*')].find((element) =>
      /auto|scroll/.test(getComputedStyle(element).overflowX + getComputedStyle(element).overflowY),
    );
    if (!scroller) throw new Error('nothing scrolls');
    const nextFrame = () => new Promise(requestAnimationFrame);
    const isSideways = scroller.scrollWidth > scroller.clientWidth + 1;
    // In a right-to-left scroller scrollLeft starts at 0 and goes negative, so the step forward is
    // -256.
    const sign = getComputedStyle(scroller).direction === 'rtl' ? -1 : 1;
    const step = isSideways ? { left: 256 * sign } : { top: 600 };
    // A set keeps the order of first sight and ignores repeats, so a card met at several steps
    // holds its first place.
    const seen = new Set<string>();
    let most = 0;
    // Notes the cards in sight and returns how far down they reach. Sideways one card in sight is
    // enough to count as full height; with none in sight the result is 0.
    const look = () => {
      const cards = [...frame.querySelectorAll<HTMLElement>('[data-testid^=ContentThumb_]')].filter(({ dataset }) =>
        /^ContentThumb_\d+$/.test(dataset.testid ?? ''),
      );
      // Counts cards that are mounted, in sight or not, which shows whether the list drops those
      // scrolled past.
      most = Math.max(most, cards.length);
      let last = 0;
      for (const card of cards) {
        const { left, right, top, bottom } = card.getBoundingClientRect();
        if (right <= 0 || left >= innerWidth || bottom <= 0 || top >= innerHeight) continue;
        seen.add(card.dataset.testid ?? '');
        last = Math.max(last, isSideways ? innerHeight : bottom);
      }
      return last;
    };
    // The cards at the start must be noted before the first step moves them.
    look();
    // At the end of what is drawn the list may only be busy with more: it has ended when nothing comes for a while.
    for (let stillMs = 0; stillMs < 3000; ) {
      // A list moves along one axis here, so the sum changes whenever it moves.
      const before = scroller.scrollTop + scroller.scrollLeft;
      scroller.scrollBy(step);
      // Gives the list up to 120 frames to fill the window to within 40 pixels of its bottom. The
      // limit matters at the end, where the last cards may never reach that far.
      for (let frames = 0; frames < 120; frames++) {
        await nextFrame();
        if (look() >= innerHeight - 40) break;
      }
      const hasMoved = scroller.scrollTop + scroller.scrollLeft !== before;
      if (!hasMoved) await new Promise((resolve) => setTimeout(resolve, 100));
      // Thirty rounds in a row without movement make up the 3000 ms; any movement starts the count
      // again.
      stillMs = hasMoved ? 0 : stillMs + 100;
    }
    return { seen: [...seen], most };
  });
}

test('a list of 2,000 talks shows each once, in order, with few cards in the page', async ({ page }) => {
  await page.goto('/app?gallery=talks&talks=2000');
  await expect(page.getByTestId(CARD).first()).toBeVisible();
  const { seen, most } = await readToTheEnd(page.getByTestId('TalkList'));
  // The gallery numbers the talks that it repeats by their places.
  const copies = seen.map((id) => Number(id.split('_')[1]) - 1_000_000).filter((place) => place > 0);
  // The copies must be consecutive and end at 1999: with 1,900 of them the first would be place
  // 100.
  expect(copies).toEqual(copies.map((_place, index) => 2000 - copies.length + index));
  expect(seen).toHaveLength(2000);
  expect(most).toBeLessThan(120);
});

for (const locales of ['en-US', 'ar']) {
  test(`a ribbon shows all its talks and rests at each: ${locales}`, async ({ page }) => {
    await openCards(page, `&locales=${locales}`);
    const ribbon = page.getByTestId('Ribbon');
    // Cards outside the window are not counted as seen, so the ribbon has to be in view first.
    await ribbon.getByTestId(CARD).first().scrollIntoViewIfNeeded();
    await seePicture(ribbon.getByTestId('ContentThumb_Image').first());
    expect((await readToTheEnd(ribbon)).seen).toHaveLength(25);
  });

  test(`cards are dragged open and away: ${locales}`, async ({ page }) => {
    await openCards(page, `&locales=${locales}`);
    const sign = locales === 'ar' ? -1 : 1;
    const events = page.getByTestId('Gallery_Events');
    const swipeable = page.getByTestId(/^ContentThumb_Card_/);
    const card = swipeable.first();
    // Taken before the card is removed, because `card` means whichever card is first at the time.
    const id = (await card.getAttribute('data-testid'))?.split('_').at(-1);
    const left = async () => Math.round((await card.boundingBox())?.x ?? Number.NaN);
    // `part` is a share of the 390 pixel width, and `sign` mirrors the gesture for Arabic: 0.5
    // moves 195 pixels to the left in English, to the right in Arabic.
    const drag = async (part: number, frames: number) => {
      // A page that is still busy gets a whole drag as one step.
      await page.evaluate(() => new Promise((resolve) => requestIdleCallback(resolve)));
      const box = await card.boundingBox();
      if (!box) throw new Error('no card');
      const from = { x: sign > 0 ? 370 : 20, y: box.y + box.height / 2 };
      await fling(page, from, { x: -390 * part * sign, y: 0 }, frames);
    };

    // About 20 pixels is too little to open the card, so it springs back.
    await drag(0.05, 30);
    await expect.poll(left).toBe(0);
    await drag(0.5, 30);
    await expect.poll(left).toBe(-195 * sign);
    // The open card is shifted by 195 pixels, so its point 300 lies at 105 on the screen. The tap
    // closes the card and must not count as a press, hence the empty events.
    await card.click({ position: { x: sign > 0 ? 300 : 60, y: 40 } });
    await expect.poll(left).toBe(0);
    await expect(events).toHaveText('');

    await drag(0.75, 60);
    await expect(events).toHaveText(`remove:${id}`);
    await expect(page.getByTestId(`ContentThumb_Card_${id}`)).toHaveCount(0);

    // The cross opens its card; the red action removes it.
    await page.getByTestId(/^ContentThumb_Remove_/).click();
    const action = page.getByTestId(/^ContentThumb_Swipe_/).first();
    await action.click({ position: { x: sign > 0 ? 40 : 350, y: 50 } });
    await expect(events).toHaveText(/^remove:\d+ remove:\d+$/);
    await swipeable.first().click();
    await expect(events).toHaveText(/press:\d+:0$/);
  });
}

test('a screen reader finds a card and its menu side by side, the Tab key brings each card in whole', async ({
  page,
}) => {
  await openCards(page);
  const card = page.getByTestId('Ribbon').getByTestId(CARD).first();
  await expect(card.getByRole('button')).toHaveCount(2);
  await expect(card.getByRole('button').first()).toHaveAccessibleName(/, \d+:\d\d$/);
  await expect(card.getByRole('button').last()).toHaveAccessibleName(/^More options, ./);
  for (const next of [1, 2]) {
    const reached = page.getByTestId('Ribbon').getByTestId(CARD).nth(next);
    await reached.getByRole('button').first().focus();
    await expect(reached).toBeInViewport({ ratio: 1 });
  }
  const { violations } = await new AxeBuilder({ page }).withRules('nested-interactive').analyze();
  // Comparing the markup makes a failure name the offending elements.
  expect(violations.flatMap(({ nodes }) => nodes.map(({ html }) => html))).toEqual([]);
});

test('one count serves all cards of a talk, and the next start', async ({ page, control }) => {
  await openCards(page);
  // In the ribbon, in a row and by itself.
  const name = await page.getByTestId('Ribbon').getByTestId(CARD).nth(3).getAttribute('data-testid');
  const id = name?.split('_').at(-1);
  const counts = page.getByTestId(`ContentThumb_${id}`).getByTestId('ViewCounter_Plays');
  await expect.poll(() => counts.count()).toBeGreaterThanOrEqual(3);
  const asked = async () => (await control.log('devices', `videos/${id}/viewcount`)).length;

  // Reads the page's own database in Node, to see that the count was stored and not just shown.
  await sqlite.place('counts.db', await page.evaluate(() => window.__platform.exportDatabase('vyk_livestore.db')));
  const database = await sqlite.open('counts.db');
  expect(await database.all('SELECT view_count > 0 FROM video_views_count WHERE id = ?', [id ?? ''])).toEqual([[1]]);

  const before = await asked();
  // Without a first request the equality below would prove nothing.
  expect(before).toBeGreaterThan(0);
  await openCards(page);
  await expect(counts.first()).toBeVisible();
  expect(await asked()).toBe(before);
});

test('no line of views, speaker and age loses its first letter', async ({ page }) => {
  await page.setViewportSize({ width: 360, height: 640 });
  await openCards(page, '&fontScale=1.3');
  // evaluateAll does not wait and would accept an empty page, so a line must be visible first.
  await expect(page.getByTestId('ViewCounter_Speaker').first()).toBeVisible();
  const cut = await page.getByTestId(/^ViewCounter_(Speaker|Date)$/).evaluateAll((texts) =>
    texts.flatMap((text) => {
      const line = text.closest('[data-testid=ViewCounter_Meta]')?.getBoundingClientRect();
      // Half a pixel is allowed for rounding; a text that starts further left than its line is
      // returned, so that a failure shows it.
      return line && text.getBoundingClientRect().left < line.left - 0.5 ? [text.textContent] : [];
    }),
  );
  expect(cut).toEqual([]);
});
