import type { Page } from '@playwright/test';
import { type Bench, type Figures, median } from './frame/figures';

const ROUNDS = 5;

/** When the page had its first whole picture, in milliseconds since it was opened, and the picture's address. */
async function firstPicture(page: Page, address: string): Promise<{ readonly ms: number; readonly src: string }> {
  await page.goto(address, { waitUntil: 'commit' });
  const seen = await page
    .waitForFunction(
      () => {
        const pictures = [...document.querySelectorAll('img')];
        const picture = pictures.find(({ complete, naturalWidth }) => complete && naturalWidth > 1);
        return picture && { ms: performance.now(), src: picture.currentSrc };
      },
      undefined,
      { polling: 'raf', timeout: 20_000 },
    )
    .catch(() => Promise.reject(new Error('no picture within 20 seconds')));
  return seen.jsonValue() as Promise<{ ms: number; src: string }>;
}

/** From opening the app to the first picture, beside the same picture alone on a page. */
export async function start(bench: Bench): Promise<Figures> {
  const address = `${await bench.server()}/app`;
  const firsts: number[] = [];
  const later: number[] = [];
  const alone: number[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    const browser = await bench.browser();
    const page = await browser.newPage();
    const { ms, src } = await firstPicture(page, address);
    firsts.push(ms);
    later.push((await firstPicture(page, address)).ms);
    await page.route('**/alone', (route) => route.fulfill({ contentType: 'text/html', body: `<img src="${src}">` }));
    alone.push((await firstPicture(page, new URL('/alone', address).href)).ms);
    await browser.close();
  }
  return {
    'first start to a picture': { ms: median(firsts), leastMs: median(alone) },
    'later start to a picture': { ms: median(later), leastMs: median(alone) },
  };
}
