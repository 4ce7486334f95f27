import type { Page } from '@playwright/test';
import { enterAsGuest } from '../e2e/account';
import { jumpTo, playTalk } from '../e2e/playing';
import { type Bench, type Figures, median } from './frame/figures';

const TALK = '71001'; // a minute long, like those that follow it
const CHANGES = 10;

declare global {
  interface Window {
    /** From the last picture of one talk to the first moving one of the next, for each change. */
    gaps: number[];
  }
}

const watchPictures = (page: Page) =>
  page.evaluate(() => {
    window.gaps = [];
    const seen = new Set<HTMLVideoElement>();
    let last: { readonly video: HTMLVideoElement; readonly atMs: number } | undefined;
    const watch = (video: HTMLVideoElement) => {
      const follow: VideoFrameRequestCallback = (atMs, { mediaTime }) => {
        const isShown = video.dataset.testid !== undefined && mediaTime > 0;
        if (isShown && last && last.video !== video) window.gaps.push(atMs - last.atMs);
        if (isShown) last = { video, atMs };
        video.requestVideoFrameCallback(follow);
      };
      video.requestVideoFrameCallback(follow);
    };
    new MutationObserver(() => {
      for (const video of document.querySelectorAll('video')) {
        if (!seen.has(video)) watch(video);
        seen.add(video);
      }
    }).observe(document.body, { subtree: true, childList: true });
    for (const video of document.querySelectorAll('video')) {
      seen.add(video);
      watch(video);
    }
  });

/** In the bar, where one talk goes over into the next. */
export async function nextTalk(bench: Bench): Promise<Figures> {
  const browser = await bench.browser();
  const page = await browser.newPage();
  // The runner's compiler wraps named functions in a helper that the page doesn't have.
  await page.addInitScript('globalThis.__name = (named) => named');
  await page.goto(`${await bench.server()}/app`);
  await enterAsGuest(page);
  await playTalk(page, TALK);
  await page.getByTestId('BottomTab_MyLibrary').click();
  await watchPictures(page);
  let mostVideos = 0;
  for (let change = 1; change <= CHANGES; change++) {
    await page.waitForFunction(() => [...document.querySelectorAll('video')].at(1)?.readyState === 4);
    mostVideos = Math.max(mostVideos, await page.evaluate(() => document.querySelectorAll('video').length));
    const video = page.getByTestId('Player_HlsVideo');
    await jumpTo(video, (await video.evaluate((element) => (element as HTMLVideoElement).duration)) - 2);
    await page.waitForFunction((changes) => window.gaps.length >= changes, change);
  }
  const gaps = await page.evaluate(() => window.gaps);
  await browser.close();
  return {
    'last picture of a talk to the first of the next': { ms: median(gaps) },
    'video elements at most': { ms: mostVideos, isCount: true },
  };
}
