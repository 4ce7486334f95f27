import type { Page } from '@playwright/test';
import { enterAsGuest } from '../e2e/account';
import { mountPage } from '../e2e/mountPage';
import { type Bench, type Figures, median } from './frame/figures';

const STARTS = 6;
const TALKS = ['70101', '70104', '70107'];

declare global {
  interface Window {
    /** Since the last press until the picture moved. */
    untilMoving: Promise<number>;
  }
}

/** Begins to count with the next press; with its second picture a video moves, once the poster is gone. */
const watchForMotion = (page: Page) =>
  page.evaluate(() => {
    // What the page has got ready has no name yet.
    const find = () => document.querySelector<HTMLVideoElement>('video[data-testid]');
    const isCovered = () => document.querySelector('[data-testid=Player_LoadingThumbnail]') !== null;
    window.untilMoving = new Promise((resolve) => {
      const listen = (event: Event) => {
        const pressedAt = event.timeStamp;
        const old = find();
        // These come into view with their first picture.
        const ready = [...document.querySelectorAll('video')].filter(
          (each) => each.readyState >= each.HAVE_CURRENT_DATA,
        );
        const firstSec = new Map(ready.map((each) => [each, each.currentTime]));
        const look = () => {
          const video = find();
          if (!video || video === old || isCovered()) {
            requestAnimationFrame(look);
            return;
          }
          const follow: VideoFrameRequestCallback = (now, { mediaTime }) => {
            const first = firstSec.get(video);
            if (first !== undefined && mediaTime > first) resolve(now - pressedAt);
            else {
              firstSec.set(video, first ?? mediaTime);
              video.requestVideoFrameCallback(follow);
            }
          };
          video.requestVideoFrameCallback(follow);
        };
        look();
      };
      window.addEventListener('click', listen, { capture: true, once: true });
    });
  });

async function pressPlay(page: Page, id: string): Promise<number> {
  await page.evaluate((talk) => window.__app.navigation.navigateToVideo(talk, { startPlaying: false }), id);
  const play = page.getByTestId('VideoScreenPlayButton_Play').locator('visible=true');
  await play.waitFor();
  await page.waitForTimeout(1_000); // as long as anybody takes to look at the page
  await watchForMotion(page);
  await play.click();
  return page.evaluate(() => window.untilMoving);
}

/** The least it can take: the same stream, got ready as well, on a page that has nothing else to do. */
async function pressAlone(page: Page, address: string, id: string): Promise<number> {
  await mountPage(page, 'video', address);
  await page.waitForFunction(() => 'setVideo' in window);
  await page.evaluate((talk) => {
    const uri = `https://media.vyk.example/${talk}/manifest.m3u8`;
    window.prepareVideo({ uri, startSec: 0 });
    window.addEventListener('click', () => window.setVideo({ uri }), { once: true });
  }, id);
  await page.waitForTimeout(1_000);
  await watchForMotion(page);
  await page.mouse.click(200, 600);
  return page.evaluate(() => window.untilMoving);
}

/** From the press of play to a picture that moves. */
export async function play(bench: Bench): Promise<Figures> {
  const address = await bench.server();
  const alone: number[] = [];
  const first: number[] = [];
  const later: number[] = [];
  for (let start = 0; start < STARTS; start++) {
    const browser = await bench.browser();
    const page = await browser.newPage();
    // The runner's compiler wraps named functions in a helper that the page doesn't have.
    await page.addInitScript('globalThis.__name = (named) => named');
    await page.goto(`${address}/app`);
    await enterAsGuest(page);
    for (const [index, id] of TALKS.entries()) {
      (index === 0 ? first : later).push(await pressPlay(page, id));
      // Closed by hand, so that nothing lies over the next talk's button.
      await page.reload();
      await page.getByTestId('BottomTab_Home').waitFor();
    }
    for (const id of TALKS) alone.push(await pressAlone(page, address, id));
    await browser.close();
  }
  const leastMs = median(alone);
  return {
    'press of play to a moving picture': { ms: median(later), leastMs },
    'the slowest press of all': { ms: Math.max(...later), leastMs: Math.max(...alone) },
    'the same for the first talk ever': { ms: median(first), leastMs },
  };
}
