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
  let start = Number.POSITIVE_INFINITY;
  const way = async () => {
    const now = await media.evaluate((element) => (element as HTMLMediaElement).currentTime);
    start = Math.min(start, now); // another talk begins before the place of the last one
    return now - start;
  };
  await expect.poll(way).toBeGreaterThan(0.2);
}

/** The card at this place of a list. It stays this talk's card, whatever else comes into the list meanwhile. */
export async function cardAt(list: Locator, index = 0): Promise<{ readonly card: Locator; readonly id: string }> {
  const place = list.getByTestId(/^ContentThumb_\d+$/).nth(index);
  const name = (await place.getAttribute('data-testid')) ?? '';
  return { card: list.getByTestId(name), id: name.replace('ContentThumb_', '') };
}

/** The tabs whose names are not wholly on the screen, or touch the next one. */
export const findCutTabNames = (app: Page) =>
  app.getByTestId('TabLabel').evaluateAll((labels) => {
    const names = labels
      .map((label) => ({ text: label.textContent, box: label.getBoundingClientRect() }))
      .sort((a, b) => a.box.left - b.box.left);
    const isWhole = ({ left, right, bottom }: DOMRect, index: number) =>
      left >= (names[index - 1]?.box.right ?? 0) && right <= innerWidth && bottom <= innerHeight;
    return names.filter(({ box }, index) => !isWhole(box, index)).map(({ text }) => text);
  });

/**
 * Texts of the page in front that are cut off, lie over another text or leave the screen. Meant to be are those
 * shortened with "…", and those that a scroll or a swipe brings in. Runs in the page.
 */
export function findBadTexts(): string[] {
  const isShortened = (element: Element) => getComputedStyle(element).textOverflow === 'ellipsis';
  const isInFront = (element: Element) =>
    element.checkVisibility({ visibilityProperty: true }) && !element.closest('[aria-hidden=true], [inert]');
  const screen = { left: 0, right: innerWidth, top: Number.NEGATIVE_INFINITY, bottom: Number.POSITIVE_INFINITY };

  /** Where the text can be seen, and whether that is less than there is of it. */
  const look = (element: HTMLElement) => {
    const range = document.createRange();
    range.selectNodeContents(element);
    const { left, right, top, bottom } = (isShortened(element) ? element : range).getBoundingClientRect();
    const seen = { left, right, top, bottom };
    const cut = { x: false, y: false };
    const scrolls = { x: false, y: false };
    const clip = (edge: typeof seen, axis: 'x' | 'y', tolerance: number) => {
      const [start, end] = axis === 'x' ? (['left', 'right'] as const) : (['top', 'bottom'] as const);
      if (seen[start] < edge[start] - tolerance || seen[end] > edge[end] + tolerance) cut[axis] ||= !scrolls[axis];
      seen[start] = Math.max(seen[start], edge[start]);
      seen[end] = Math.min(seen[end], edge[end]);
    };
    for (let around = element.parentElement; around; around = around.parentElement) {
      const { overflowX, overflowY } = getComputedStyle(around);
      const edge = around.getBoundingClientRect();
      scrolls.x ||= /auto|scroll/.test(overflowX);
      scrolls.y ||= /auto|scroll/.test(overflowY);
      if (overflowX !== 'visible') clip(edge, 'x', 4); // a blank at the end of a line hangs over
      if (overflowY !== 'visible') clip(edge, 'y', 4);
    }
    clip(screen, 'x', 4);
    return { text: element.textContent, seen, isCut: cut.x || cut.y };
  };

  const texts = [...document.querySelectorAll<HTMLElement>('[dir="auto"]')]
    .filter((element) => element.textContent && isInFront(element))
    .map(look)
    .filter(({ seen }) => seen.left < seen.right && seen.top < seen.bottom);
  type Box = (typeof texts)[number]['seen'];
  const overlap = (a: Box, b: Box) =>
    Math.min(a.right, b.right) - Math.max(a.left, b.left) > 2 &&
    Math.min(a.bottom, b.bottom) - Math.max(a.top, b.top) > 6;
  return texts.flatMap((text) => {
    const below = texts.find((other) => other !== text && overlap(text.seen, other.seen));
    return [text.isCut && `cut: ${text.text}`, below && `${text.text} over ${below.text}`].filter(
      (fault) => typeof fault === 'string',
    );
  });
}

/**
 * Buttons of the page in front that can't be tapped where one sees them: something lies over them, or they are beyond an
 * edge and nothing scrolls. Runs in the page.
 */
export function findOutOfReach(): string[] {
  const { width, height } = window.visualViewport as VisualViewport;
  const canScroll = (element: Element) =>
    (/auto|scroll/.test(getComputedStyle(element).overflowY) && element.scrollHeight > element.clientHeight) ||
    (/auto|scroll/.test(getComputedStyle(element).overflowX) && element.scrollWidth > element.clientWidth);
  const isSteady = (element: Element) => {
    for (let around = element.parentElement; around; around = around.parentElement) if (canScroll(around)) return false;
    return true;
  };
  const BUTTONS = 'button, a, input, [role=button], [role=tab], [role=checkbox]';
  /** A large one may have smaller ones on it. */
  const isOn = (small: DOMRect | undefined, large: DOMRect) =>
    small !== undefined && small.width < large.width && small.top >= large.top && small.bottom <= large.bottom;
  return [...document.querySelectorAll<HTMLElement>(BUTTONS)]
    .filter((button) => button.checkVisibility({ visibilityProperty: true, opacityProperty: true }))
    .filter((button) => !button.closest('[aria-hidden=true], [inert]') && isSteady(button))
    .filter((button) => getComputedStyle(button).pointerEvents !== 'none')
    .filter((button) => {
      const box = button.getBoundingClientRect();
      const [x, y] = [box.x + box.width / 2, box.y + box.height / 2];
      if (box.width === 0 || x < 0 || x > width) return false; // a page that a swipe brings in
      const hit = document.elementFromPoint(x, y);
      if (y < 0 || y > height || !hit) return true;
      return !button.contains(hit) && !isOn(hit.closest(BUTTONS)?.getBoundingClientRect(), box);
    })
    .map((button) => `${button.dataset.testid ?? ''} ${button.ariaLabel ?? button.textContent}`);
}
