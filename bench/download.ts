/*
 * Compares keeping a talk on the device with merely fetching the same bytes. Times come from a
 * browser left without a connected test tool, where both ways take turns in each round. The
 * longest tasks need a trace, so they come from a second, connected browser with fewer rounds. The
 * functions that run in the page are shared by both parts, and each round ends by removing the
 * talk so that the next one downloads again.
 */
import type { Page } from '@playwright/test';
import { signIn } from '../e2e/account';
import { type Bench, type Figures, median } from './frame/figures';
import { taskTimes } from './frame/taskTimes';
import { unwatched } from './frame/unwatched';

const ROUNDS = 9;
const WATCHED_ROUNDS = 3;
/** Ten minutes, about 16 MB. */
const TALK = '71045';

/** The least it can take: the same bytes, kept nowhere. */
async function fetchAlone(talk: string): Promise<number> {
  // The clock stops only when `blob` has read the whole body, not when the headers arrive.
  const start = performance.now();
  await (await fetch(`https://download.vyk.example/talks/${talk}/1200k.mp4`)).blob();
  return performance.now() - start;
}

/** From the press until the talk is on the device, while its user goes on reading. */
async function keep(talk: string): Promise<number> {
  // This function also reaches the page as its source text, so it may use only its argument and
  // what the page itself has; a constant of the module would be undefined there.
  const visible = [...document.querySelectorAll<HTMLElement>('*')].filter((one) => one.checkVisibility());
  const button = visible.find((one) => one.dataset.testid === 'DownloadEngagementButton');
  const scroller = visible.find(
    (one) => getComputedStyle(one).overflowY === 'auto' && one.scrollHeight > one.clientHeight,
  );
  if (!button || !scroller) throw new Error('nothing to press, or nothing scrolls');
  let keptAt = 0;
  // Subscribed before the press, so that an early end isn't missed. Zero means not kept yet, and
  // `||=` holds on to the first time when later changes still say DONE.
  const unsubscribe = window.__app.downloads.subscribe(({ downloads }) => {
    if (downloads[talk]?.state === 'DONE') keptAt ||= performance.now();
  });
  const start = performance.now();
  button.click();
  for (let down = 20; keptAt === 0; ) {
    const top = scroller.scrollTop;
    scroller.scrollTop += down;
    // At either end the position stays as it was, which turns the direction: 20 px down a frame
    // becomes 20 px up.
    if (scroller.scrollTop === top) down = -down;
    await new Promise(requestAnimationFrame);
  }
  unsubscribe();
  return keptAt - start;
}

const forget = (talk: string) => window.__app.downloads.getState().cancelDownload(talk);

async function openTalk(page: Page, server: string): Promise<void> {
  await page.goto(`${server}/app`);
  await signIn(page);
  await page.getByTestId('BottomTab_Home').waitFor();
  // Playback stays off, so that a playing video doesn't load beside the download.
  await page.evaluate((talk) => window.__app.navigation.navigateToVideo(talk, { startPlaying: false }), TALK);
  await page.waitForLoadState('networkidle');
}

export async function download(bench: Bench): Promise<Figures> {
  const server = await bench.server();
  const { alone, kept } = await unwatched<Readonly<Record<'alone' | 'kept', readonly number[]>>>(
    (page) => openTalk(page, server),
    `(async () => {
      const alone = [], kept = [];
      for (let round = 0; round < ${ROUNDS}; round++) {
        alone.push(await (${fetchAlone})('${TALK}'));
        kept.push(await (${keep})('${TALK}'));
        await (${forget})('${TALK}');
      }
      return { alone, kept };
    })()`,
  );

  const browser = await bench.browser();
  const page = await browser.newPage();
  await openTalk(page, server);
  const session = await browser.newCDPSession(page);
  const longest: number[] = [];
  for (let round = 0; round < WATCHED_ROUNDS; round++) {
    // The longest comes first in the list; without any task the figure is not a number, which the
    // table shows as "never".
    const [task = Number.NaN] = await taskTimes(session, () => page.evaluate(keep, TALK));
    longest.push(task);
    await page.evaluate(forget, TALK);
  }
  return {
    'press until a talk of 16 MB is kept': { ms: median(kept), leastMs: median(alone) },
    'longest task meanwhile, while a page scrolls': { ms: median(longest) },
  };
}
