import type { Page } from '@playwright/test';

export const PATIENCE_MS = 10_000;

interface Sight {
  /** Since the page was opened; not a number when it never came. */
  readonly ms: number;
}

/**
 * When the page first shows an element so that a finger would reach it. A picture counts once it is whole, and only one
 * that came over the network.
 */
export async function firstSight(page: Page, selector: string): Promise<Sight> {
  const seen = await page
    .waitForFunction(
      (wanted) => {
        const element = [...document.querySelectorAll(wanted)].find((each) => {
          if (each instanceof HTMLImageElement) {
            return each.naturalWidth > 1 && /^blob:|\.vyk\.example/.test(each.currentSrc);
          }
          const { x, y, width, height } = each.getBoundingClientRect();
          return each.contains(document.elementFromPoint(x + width / 2, y + height / 2));
        });
        return element && { ms: performance.now() };
      },
      selector,
      { polling: 'raf', timeout: PATIENCE_MS },
    )
    .catch(() => undefined);
  return seen ? (seen.jsonValue() as Promise<Sight>) : { ms: Number.NaN };
}
