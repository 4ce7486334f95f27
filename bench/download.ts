import type { Page } from '@playwright/test';
import { signIn } from '../e2e/account';
import { type Bench, type Figures, median } from './frame/figures';
import { taskTimes } from './frame/taskTimes';

const ROUNDS = 3;
/** Ten minutes, about 16 MB. */
const TALK = '71045';

/** The least it can take: the same bytes, kept nowhere. */
const fetchAlone = (page: Page) =>
  page.evaluate(async (talk) => {
    const start = performance.now();
    await (await fetch(`https://download.vyk.example/talks/${talk}/1200k.mp4`)).blob();
    return performance.now() - start;
  }, TALK);

/** From the press until the talk is on the device, while its user goes on reading. */
async function keep(page: Page): Promise<number> {
  const start = await page.evaluate(() => performance.now());
  await page.getByTestId('DownloadEngagementButton').locator('visible=true').click();
  return page.evaluate(
    async ([talk, pressedAt]) => {
      const scroller = [...document.querySelectorAll('*')].find(
        (one) =>
          getComputedStyle(one).overflowY === 'auto' && one.scrollHeight > one.clientHeight && one.checkVisibility(),
      );
      if (!scroller) throw new Error('nothing scrolls');
      for (let down = 20; window.__app.downloads.getState().downloads[talk]?.state !== 'DONE'; ) {
        const top = scroller.scrollTop;
        scroller.scrollTop += down;
        if (scroller.scrollTop === top) down = -down;
        await new Promise(requestAnimationFrame);
      }
      return performance.now() - pressedAt;
    },
    [TALK, start] as const,
  );
}

export async function download(bench: Bench): Promise<Figures> {
  const browser = await bench.browser();
  const page = await browser.newPage();
  await page.goto(`${await bench.server()}/app`);
  await signIn(page);
  await page.getByTestId('BottomTab_Home').waitFor();
  await page.evaluate((talk) => window.__app.navigation.navigateToVideo(talk, { startPlaying: false }), TALK);
  await page.waitForLoadState('networkidle');
  const session = await browser.newCDPSession(page);
  const alone: number[] = [];
  const kept: number[] = [];
  const longest: number[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    alone.push(await fetchAlone(page));
    const [task = Number.NaN] = await taskTimes(session, async () => {
      kept.push(await keep(page));
    });
    longest.push(task);
    await page.evaluate((talk) => window.__app.downloads.getState().cancelDownload(talk), TALK);
  }
  return {
    'press until a talk of 16 MB is kept': { ms: median(kept), leastMs: median(alone) },
    'longest task meanwhile, while a page scrolls': { ms: median(longest) },
  };
}
