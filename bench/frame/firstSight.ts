import type { Page } from '@playwright/test';

export const PATIENCE_MS = 10_000;

interface Sight {
  /** Since the page was opened; not a number when it never came. */
  readonly ms: number;
}

/** Whether a finger would reach the element. A picture counts once it is whole, and only one that came over the network. */
const look = (selector: string): Sight | undefined => {
  const element = [...document.querySelectorAll(selector)].find((each) => {
    if (each instanceof HTMLImageElement) {
      return each.naturalWidth > 1 && /^blob:|\.vyk\.example/.test(each.currentSrc);
    }
    const { x, y, width, height } = each.getBoundingClientRect();
    return each.contains(document.elementFromPoint(x + width / 2, y + height / 2));
  });
  return element && { ms: performance.now() };
};

/** When the page first shows an element so that a finger would reach it. */
export async function firstSight(page: Page, selector: string): Promise<Sight> {
  const seen = await page
    .waitForFunction(look, selector, { polling: 'raf', timeout: PATIENCE_MS })
    .catch(() => undefined);
  return seen ? (seen.jsonValue() as Promise<Sight>) : { ms: Number.NaN };
}

declare global {
  interface Window {
    /** When each selector was first in sight. */
    sights: Record<string, number>;
  }
}

/**
 * From now on each page notes by itself when these are first in sight. The test tool's own script, which looks for the
 * others, would hold up a start by some frames.
 */
export const noteSights = (page: Page, selectors: readonly string[]) =>
  page.addInitScript({
    content: `{
      const look = ${look};
      const left = new Set(${JSON.stringify(selectors)});
      window.sights = {};
      const lookForAll = () => {
        for (const selector of left) {
          const sight = look(selector);
          if (!sight) continue;
          window.sights[selector] = sight.ms;
          left.delete(selector);
        }
        if (left.size > 0) requestAnimationFrame(lookForAll);
      };
      requestAnimationFrame(lookForAll);
    }`,
  });
