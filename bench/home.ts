import type { Page } from '@playwright/test';
import { enterAsGuest } from '../e2e/account';
import { fling } from '../e2e/fling';
import type { Bench, Figures } from './frame/figures';
import { firstSight, PATIENCE_MS } from './frame/firstSight';
import { taskTimes } from './frame/taskTimes';

const SLOWLY = 30; // frames

/** From the press of the switch to the first talk of the feed. */
async function feedChange(page: Page): Promise<number> {
  await page.evaluate(() => {
    const settings = window.__app.settings.getState();
    settings.homepageToggleTooltipDismissedSet(true);
    settings.appLocaleSet('fr');
  });
  const toggle = page.getByTestId('Home_LanguageToggle');
  await toggle.waitFor();
  await page.waitForLoadState('networkidle');
  const pressed = await toggle.evaluate((button: HTMLElement) => {
    const now = performance.now();
    button.click();
    return now;
  });
  return (await firstSight(page, '[data-testid=SubtitledTalksFeed_Card_0]')).ms - pressed;
}

/** A full home under a finger, and its change into the feed; with `TALKS=7000` the whole catalogue stands behind it. */
export async function home(bench: Bench): Promise<Figures> {
  const browser = await bench.browser();
  const page = await browser.newPage();
  await page.goto(`${await bench.server()}/app`);
  await enterAsGuest(page);
  await page.getByTestId('Ribbon_newest').waitFor({ timeout: PATIENCE_MS * 12 }); // its talks come over the network
  await page.waitForLoadState('networkidle');

  const session = await browser.newCDPSession(page);
  const atom = page.getByTestId('PullToRefreshAtom');
  const times = await taskTimes(session, async () => {
    await fling(page, { x: 200, y: 300 }, { x: 0, y: 160 }, SLOWLY);
    await atom.waitFor();
    await atom.waitFor({ state: 'detached' });
  });
  const feed = await feedChange(page);
  return {
    'longest task while home is pulled and released': { ms: times[0] ?? Number.NaN },
    'tasks above 50 ms': { ms: times.filter((time) => time > 50).length, isCount: true },
    'the switch to the first subtitled talk': { ms: feed },
  };
}
