import type { Page } from '@playwright/test';
import { enterAsGuest } from '../e2e/account';
import { type Bench, type Figures, median } from './frame/figures';
import { firstSight, PATIENCE_MS } from './frame/firstSight';

const ROUNDS = 5;

const TABS = [
  ['BottomTab_Podcasts', 'PodcastsScreen'],
  ['BottomTab_MyLibrary', 'LibraryTab'],
  ['BottomTab_Discover', 'DiscoverScreen'],
  ['BottomTab_Home', 'HomeScreen'],
] as const;

/** From the press of a tab to its screen, each tab opened for the first time. */
async function tabChanges(page: Page): Promise<readonly number[]> {
  const times: number[] = [];
  for (const [tab, screen] of TABS) {
    const pressed = await page.getByTestId(tab).evaluate((button: HTMLElement) => {
      const now = performance.now();
      button.click();
      return now;
    });
    times.push((await firstSight(page, `[data-testid=${screen}]`)).ms - pressed);
  }
  return times;
}

/** One person's first start and the one after it. */
async function round(bench: Bench, address: string) {
  const browser = await bench.browser();
  const page = await browser.newPage();
  await page.goto(address, { waitUntil: 'commit' });
  const welcome = await firstSight(page, '[data-testid=WelcomeScreen]');
  await enterAsGuest(page);
  await page.waitForFunction(() => window.__app.home().snapshot !== null, undefined, { timeout: PATIENCE_MS * 6 });

  await page.goto(address, { waitUntil: 'commit' });
  const [home, picture] = await Promise.all([
    firstSight(page, '[data-testid=Spotlight_Thumb]'),
    firstSight(page, 'img'),
  ]);
  const source = await page.evaluate(
    () => performance.getEntriesByType('resource').find(({ name }) => name.includes('://pixmill.'))?.name,
  );
  const tabs = await tabChanges(page);
  await page.route('**/alone', (route) => route.fulfill({ contentType: 'text/html', body: `<img src="${source}">` }));
  await page.goto(new URL('/alone', address).href, { waitUntil: 'commit' });
  const alone = await firstSight(page, 'img');
  await browser.close();
  return { welcome, home, picture, alone, tabs };
}

/** From opening the app to what a person waits for; the picture beside the same one alone on a page. */
export async function start(bench: Bench): Promise<Figures> {
  const address = `${await bench.server()}/app`;
  const rounds: Awaited<ReturnType<typeof round>>[] = [];
  while (rounds.length < ROUNDS) rounds.push(await round(bench, address));
  const all = (name: 'welcome' | 'home' | 'picture' | 'alone') => rounds.map((each) => each[name].ms);
  const medianOf = (name: Parameters<typeof all>[0]) => median(all(name));
  return {
    'first start to the welcome screen': { ms: medianOf('welcome') },
    'later start to a usable home': { ms: medianOf('home') },
    'the slowest of these': { ms: Math.max(...all('home')) },
    'later start to the first picture': { ms: medianOf('picture'), leastMs: medianOf('alone') },
    'change of tab': { ms: median(rounds.flatMap(({ tabs }) => tabs)) },
  };
}
