import type { Page } from '@playwright/test';
import { OTTO, signIn } from '../e2e/account';
import { type ControlClient, controlOf } from '../e2e/control';
import type { Bench, Figures } from './frame/figures';
import { PATIENCE_MS } from './frame/firstSight';
import { syncEnd } from './frame/syncEnd';

const LATE_MS = 1_000; // each answer of a service
const CATALOGUE_LATE_MS = 3_000; // the page stands by then, and somebody aims at something on it
const LOOK_MS = 10_000;
const REDRAW_MS = 1_500; // after the catalogue has taken in what came

const tab = (name: string) => (page: Page) => page.getByTestId(`BottomTab_${name}`).click();
const libraryTab = (name: string) => async (page: Page) => {
  await tab('MyLibrary')(page);
  await page.getByTestId(`Library_Tab_${name}`).click();
};

/** Every screen that shows what comes from outside, and the way there. */
const SCREENS: Readonly<Record<string, (page: Page) => Promise<unknown>>> = {
  home: async () => {},
  async Browse(page) {
    await tab('Discover')(page);
    await page.getByTestId('VideoArchive_List').hover();
    await page.mouse.wheel(0, 300); // at its very top the newest talks show
  },
  "a talk's page": (page) => page.evaluate(() => window.__app.navigation.navigate('VideoScreen', { id: '71039' })),
  'a surprise': tab('SurpriseMe'),
  podcasts: tab('Podcasts'),
  'a show': async (page) => {
    await tab('Podcasts')(page);
    await page
      .getByTestId(/^PodcastCover_/)
      .first()
      .click();
  },
  history: tab('MyLibrary'),
  'saved talks': libraryTab('Saved'),
  downloads: libraryTab('Downloads'),
  'keep watching': libraryTab('KeepWatching'),
  'keep listening': libraryTab('KeepListening'),
};

declare global {
  interface Window {
    /** What has moved by itself since the page was opened. */
    moves: { shift: number; cards: number };
  }
}

/**
 * Adds up the browser's own layout shifts but for those that an input has caused. It knows nothing of rows that are put
 * at their place one by one, so the cards under a few points are watched, too.
 */
const watch = () => {
  window.moves = { shift: 0, cards: 0 };
  const shifts = (entry: PerformanceEntry) => entry as PerformanceEntry & { value: number; hadRecentInput: boolean };
  new PerformanceObserver((list) => {
    for (const { value, hadRecentInput } of list.getEntries().map(shifts)) {
      if (!hadRecentInput) window.moves.shift += value;
    }
  }).observe({ type: 'layout-shift' });

  const heights = [0.25, 0.4, 0.55, 0.7];
  const cardAt = (height: number) => {
    for (let at = document.elementFromPoint(innerWidth * 0.4, innerHeight * height); at; at = at.parentElement) {
      const name = at.getAttribute('data-testid');
      if (name && /_\d+$/.test(name)) return name;
    }
  };
  let seen: ReturnType<typeof cardAt>[] = [];
  let clickedAt = Number.NEGATIVE_INFINITY;
  const noteClick = () => {
    seen = [];
    clickedAt = performance.now();
  };
  addEventListener('click', noteClick, { capture: true }); // controls keep theirs to themselves
  setInterval(() => {
    if (performance.now() - clickedAt < 500) return; // another page may be on its way
    const now = heights.map(cardAt);
    window.moves.cards += now.filter((card, place) => card && seen[place] && card !== seen[place]).length;
    seen = now.map((card, place) => card ?? seen[place]);
  }, 100);
};

/** Two talks and an episode of each show, so that every list has something to take in. */
async function publishNews(control: ControlClient, round: number): Promise<void> {
  const published = Date.now();
  const talk = (id: string) => ({
    id,
    title: `News ${id}`,
    slug: `news_${id}`,
    duration: 600,
    published_timestamp: published,
  });
  const episode = (show: number) => ({
    id: `${show}${round}000`,
    podcast_id: String(show),
    index: 1_000 + round,
    title: `Episode ${round}`,
    media_url: `https://media.vyk.example/podcasts/${show}${round}000.mp3`,
    duration: 600,
    published,
  });
  await control.publish({
    videos: { created: [talk(`${90_001 + 2 * round}`), talk(`${90_002 + 2 * round}`)] },
    podcast_episodes: { created: [1, 2, 3, 4, 5, 6].map(episode) },
  });
}

/** What moves while somebody looks at a screen that they have touched, for its first seconds, the services are slow, and the catalogue has news. */
export async function still(bench: Bench): Promise<Figures> {
  const browser = await bench.browser();
  const address = await bench.server();
  const control = controlOf(address);
  const page = await browser.newPage();
  const isSynced = syncEnd(page);
  await page.goto(`${address}/app`);
  await signIn(page, OTTO);
  await page.waitForFunction(() => window.__app.home().snapshot !== null, undefined, { timeout: PATIENCE_MS * 12 });
  await isSynced;
  await page.waitForLoadState('networkidle');
  await page.evaluate(() => {
    const { historyList } = window.__app.user.getState();
    window.__app.user.setState({ savedList: historyList.slice(0, 40) });
    return window.__app.user.persist.saved();
  });
  // The tool that runs this file names each function with a helper that a page doesn't have.
  await page.addInitScript({ content: `{ const __name = (named) => named; (${watch})(); }` });

  const figures: Record<string, Figures[string]> = {};
  for (const [round, [name, open]] of Object.entries(SCREENS).entries()) {
    await publishNews(control, round);
    await control.fault({ delayMs: LATE_MS });
    await control.fault({ host: 'cdn', delayMs: CATALOGUE_LATE_MS });
    const isStored = page.waitForEvent('console', {
      predicate: (message) => /Storing timestamps/.test(message.text()),
    });
    await page.reload();
    await page.getByTestId('BottomTab_Home').waitFor();
    await open(page);
    await page.keyboard.press('Shift'); // a list that nobody has touched shows what is new
    await Promise.all([page.waitForTimeout(LOOK_MS), isStored]);
    await page.waitForTimeout(REDRAW_MS);
    const { shift, cards } = await page.evaluate(() => window.moves);
    figures[`${name}: layout shifts`] = { ms: shift, isCount: true };
    figures[`${name}: cards that gave way`] = { ms: cards, isCount: true };
    await control.clearFaults();
  }
  return figures;
}
