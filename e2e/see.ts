import { expect, type Locator, type Page } from '@playwright/test';

// What a person takes for granted, and a test easily misses.

/** Waits until a picture is there and not only its place. `place` is the picture or something around it. */
export async function seePicture(place: Locator): Promise<void> {
  await expect(place).toBeVisible();
  await expect
    .poll(() =>
      place.evaluate((element) => {
        const image = element instanceof HTMLImageElement ? element : element.querySelector('img');
        return image?.complete === true && image.naturalWidth > 0;
      }),
    )
    .toBe(true);
}

/** Waits until a video or a sound really goes on. */
export async function seePlaying(media: Locator): Promise<void> {
  const position = () => media.evaluate((element) => (element as HTMLMediaElement).currentTime);
  const start = await position();
  await expect.poll(position).toBeGreaterThan(start + 0.2);
}

/** The tabs whose names are not wholly on the screen, or touch the next one. */
export const findCutTabNames = (app: Page) =>
  app.getByTestId('TabLabel').evaluateAll((labels) => {
    const boxes = labels.map((label) => label.getBoundingClientRect());
    const isWhole = ({ left, right, bottom }: DOMRect, index: number) =>
      left >= (boxes[index - 1]?.right ?? 0) && right <= innerWidth && bottom <= innerHeight;
    return labels.filter((_, index) => !isWhole(boxes[index] as DOMRect, index)).map((label) => label.textContent);
  });

/**
 * Texts that are cut off, lie over another text or leave the screen. Those shortened with "…" are meant to be.
 * Runs in the page.
 */
export function findBadTexts(): string[] {
  const isShortened = (element: Element) => getComputedStyle(element).textOverflow === 'ellipsis';
  const texts = [...document.querySelectorAll<HTMLElement>('[dir="auto"]')]
    .filter((element) => element.checkVisibility({ visibilityProperty: true }) && element.textContent)
    .map((element) => {
      const range = document.createRange();
      range.selectNodeContents(element);
      return { element, box: (isShortened(element) ? element : range).getBoundingClientRect() };
    });

  const isCut = ({ element, box }: (typeof texts)[number]) => {
    for (let around = element.parentElement; around; around = around.parentElement) {
      const { overflowX, overflowY } = getComputedStyle(around);
      if (overflowY === 'auto' || overflowY === 'scroll') return false;
      const clip = around.getBoundingClientRect();
      if (overflowX === 'hidden' && (box.left < clip.left - 1 || box.right > clip.right + 1)) return true;
      if (overflowY === 'hidden' && (box.top < clip.top - 4 || box.bottom > clip.bottom + 4)) return true;
    }
    return false;
  };
  const overlap = (a: DOMRect, b: DOMRect) =>
    Math.min(a.right, b.right) - Math.max(a.left, b.left) > 2 &&
    Math.min(a.bottom, b.bottom) - Math.max(a.top, b.top) > 6;
  return texts.flatMap((text) => {
    const { element, box } = text;
    const below = texts.find((other) => other.element !== element && overlap(box, other.box));
    return [
      isCut(text) && `cut: ${element.textContent}`,
      (box.left < -1 || box.right > innerWidth + 1) && `outside: ${element.textContent}`,
      below && `${element.textContent} over ${below.element.textContent}`,
    ].filter((fault) => typeof fault === 'string');
  });
}
