import type { Page } from '@playwright/test';
import { enterAsGuest } from '../e2e/account';
import { controlOf } from '../e2e/control';
import { type Bench, type Figures, median } from './frame/figures';
import { firstSight, noteSights, PATIENCE_MS } from './frame/firstSight';

const ROUNDS = 5;
const LATER_STARTS = 3;
/** A person looks at home before going on, and the work after a start ends meanwhile. */
const LOOK_MS = 1_500;

const TABS = [
  ['BottomTab_Podcasts', 'PodcastsScreen'],
  ['BottomTab_MyLibrary', 'Library_TabBar'],
  ['BottomTab_Discover', 'DiscoverScreen'],
  ['BottomTab_Home', 'HomeScreen'],
] as const;

/** From the press of each tab to its screen. */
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

/** A usable home, and its first picture. */
const SIGHTS = ['[data-testid=Spotlight_Thumb]', 'img'];

interface Start {
  readonly home: number;
  readonly picture: number;
}

async function startOnce(page: Page, address: string): Promise<Start> {
  await page.goto('about:blank'); // nobody who opens the app waits for the end of another page
  await page.goto(address, { waitUntil: 'commit' });
  await page.waitForTimeout(LOOK_MS);
  await page.waitForFunction((count) => Object.keys(window.sights).length === count, SIGHTS.length);
  const [home = Number.NaN, picture = Number.NaN] = await page.evaluate(
    (selectors) => selectors.map((selector) => window.sights[selector]),
    SIGHTS,
  );
  return { home, picture };
}

const homeIsKept = (page: Page) =>
  page.waitForFunction(() => window.__app.home().snapshot !== null, undefined, { timeout: PATIENCE_MS * 6 });

/**
 * One person's first starts. The browser keeps compiled code from the second one on, so the third is the first that
 * finds it; a phone always does, as its package holds compiled code.
 */
async function startsOf(bench: Bench, address: string) {
  const browser = await bench.browser();
  const page = await browser.newPage();
  await page.goto(address, { waitUntil: 'commit' });
  const welcome = await firstSight(page, '[data-testid=WelcomeScreen]');
  await enterAsGuest(page);
  // In German home explains its switch until somebody has read that, and it would lie over the first talk.
  await page.evaluate(() => window.__app.settings.getState().homepageToggleTooltipDismissedSet(true));
  await homeIsKept(page);
  await noteSights(page, SIGHTS);
  const second = await startOnce(page, address);
  const later: Start[] = [];
  while (later.length < LATER_STARTS) later.push(await startOnce(page, address));
  return { browser, page, welcome: welcome.ms, second: second.home, later };
}

async function round(bench: Bench, address: string) {
  const german = await startsOf(bench, `${address}?locales=de-DE`);
  await german.browser.close();
  const { browser, page, ...english } = await startsOf(bench, address);
  const [picture] = await controlOf(new URL(address).origin).log('pixmill');
  const source = picture && `https://pixmill.vyk.example${picture.path}?${new URLSearchParams(picture.query)}`;
  const firstTabs = await tabChanges(page);
  const tabs = await tabChanges(page);

  await page.route('**/alone', (route) => route.fulfill({ contentType: 'text/html', body: `<img src="${source}">` }));
  await page.goto(new URL('/alone', address).href, { waitUntil: 'commit' });
  const alone = await firstSight(page, 'img');
  await browser.close();
  return { ...english, german: german.later, alone: alone.ms, firstTabs, tabs };
}

/** From opening the app to what a person waits for; the picture beside the same one alone on a page. */
export async function start(bench: Bench): Promise<Figures> {
  const address = `${await bench.server()}/app`;
  const rounds: Awaited<ReturnType<typeof round>>[] = [];
  while (rounds.length < ROUNDS) rounds.push(await round(bench, address));
  const later = rounds.flatMap((each) => each.later);
  return {
    'first start to the welcome screen': { ms: median(rounds.map(({ welcome }) => welcome)) },
    'second start to a usable home': { ms: median(rounds.map(({ second }) => second)) },
    'later start to a usable home': { ms: median(later.map(({ home }) => home)) },
    'the slowest of these': { ms: Math.max(...later.map(({ home }) => home)) },
    'the same in German': { ms: median(rounds.flatMap(({ german }) => german.map(({ home }) => home))) },
    'later start to the first picture': {
      ms: median(later.map(({ picture }) => picture)),
      leastMs: median(rounds.map(({ alone }) => alone)),
    },
    'first look into a tab': { ms: median(rounds.flatMap(({ firstTabs }) => firstTabs)) },
    'change of tab': { ms: median(rounds.flatMap(({ tabs }) => tabs)) },
  };
}
