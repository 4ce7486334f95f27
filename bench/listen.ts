import type { Page } from '@playwright/test';
import { enterAsGuest } from '../e2e/account';
import { type Bench, type Figures, median } from './frame/figures';
import { syncEnd } from './frame/syncEnd';

const STARTS = 5;
const LISTENED_MS = 10_000;

declare global {
  interface Window {
    /** Since the last press until there was sound. */
    untilSound: Promise<number>;
    /** How often a row of the page was drawn anew. */
    drawnRows: string[];
  }
}

const watchForSound = (page: Page) =>
  page.evaluate(() => {
    window.untilSound = new Promise((resolve) => {
      const listen = ({ timeStamp: pressedAt }: Event) =>
        document.addEventListener('playing', ({ timeStamp }) => resolve(timeStamp - pressedAt), {
          capture: true,
          once: true,
        });
      window.addEventListener('click', listen, { capture: true, once: true });
    });
  });

/** What is drawn in one go counts once. */
const watchRows = (page: Page) =>
  page.evaluate(() => {
    window.drawnRows = [];
    const list = document.querySelector('[data-testid=Podcasts_DetailsScreen]');
    if (!list) throw new Error('the page of the show is not there');
    new MutationObserver((records) => {
      const rows = records.map(({ target }) => {
        const element = target instanceof Element ? target : target.parentElement;
        return element?.closest<HTMLElement>('[data-testid^=PodcastEpisodeListItem_]')?.dataset.testid ?? 'the page';
      });
      window.drawnRows.push(...new Set(rows));
    }).observe(list, { subtree: true, childList: true, attributes: true, characterData: true });
  });

/** From the tap on an episode to its sound, and what the page around it does meanwhile. */
export async function listen(bench: Bench): Promise<Figures> {
  const browser = await bench.browser();
  const page = await browser.newPage();
  // The runner's compiler wraps named functions in a helper that the page doesn't have.
  await page.addInitScript('globalThis.__name = (named) => named');
  const isSynced = syncEnd(page);
  await page.goto(`${await bench.server()}/app`);
  await enterAsGuest(page);
  await isSynced; // while it brings new episodes a tap may count for nothing
  await page.getByTestId('BottomTab_Podcasts').click();
  await page
    .getByTestId(/^PodcastCover_/)
    .first()
    .click();
  const rows = page.getByTestId(/^PodcastEpisodeListItem_/);
  const times: number[] = [];
  for (let start = 0; start < STARTS; start++) {
    await rows.first().waitFor();
    await page.waitForTimeout(1_000); // as long as anybody takes to look at the page
    await watchForSound(page);
    await rows.nth(start % 2).click();
    times.push(await page.evaluate(() => window.untilSound));
    await page.getByTestId('AudioPlayer_Minimize').click();
  }
  await page.waitForTimeout(1_000);
  await watchRows(page);
  await page.waitForTimeout(LISTENED_MS);
  const drawn = await page.evaluate(() => window.drawnRows);
  await browser.close();
  return {
    'tap on an episode to its sound': { ms: median(times) },
    'parts of its page drawn anew in 10 s of it': { ms: drawn.length, isCount: true },
    'of these other than its own row': { ms: new Set(drawn).size - 1, isCount: true },
  };
}
