import { page } from '../page';
import { createAim, type Touch } from './aim';
import type { Press } from './types';

/** "any" for tests, which press faster than fingers: each press counts, whatever it hits. */
const TEST_KEY = 'platform.press';

const aim = createAim<EventTarget | null>();
/** When the finger came down whose click is still to come. Some screen readers click without one. */
let downAt: number | undefined;

const isMissed = ({ target, clientX: x, clientY: y, timeStamp }: MouseEvent) => {
  const at = downAt ?? timeStamp;
  return aim.isMissed({ target, x, y, at }, at) && page?.localStorage.getItem(TEST_KEY) !== 'any';
};

let touchedAt = 0;
for (const name of ['pointerdown', 'wheel', 'keydown', 'click'] as const) {
  page?.addEventListener(
    name,
    () => {
      touchedAt = performance.now();
    },
    { capture: true, passive: true },
  );
}

/** The button under the finger stops looking pressed, as when the window loses its focus. */
const release = () => page?.dispatchEvent(new Event('blur'));

/** Once the finger is up the browser looks anew for what lies under it, which may have come since it went down. */
const guards = {
  pointerdown(event: MouseEvent) {
    downAt = event.timeStamp;
    if (isMissed(event)) setTimeout(release);
  },
  /** Would give a text field the focus. */
  mousedown(event: MouseEvent) {
    if (isMissed(event)) event.preventDefault();
  },
  /** Keys and screen readers make clicks too, and hit what they mean. */
  click(event: MouseEvent) {
    const isStray = event.detail > 0 && isMissed(event);
    downAt = undefined;
    if (!isStray) return;
    event.stopPropagation();
    event.preventDefault();
  },
} as const;
for (const [name, guard] of Object.entries(guards)) {
  page?.addEventListener(name as keyof typeof guards, guard, { capture: true });
}

/** A browser reports a click after every drag that ends where it began. */
const swallow = (event: MouseEvent) => {
  if (event.detail > 0) event.stopPropagation();
};

const SIDES = ['top', 'right', 'bottom', 'left'] as const;
const reaches = new Set<string>();

/** Behind what the button holds, so that a button within it keeps its own presses. */
function addReach({ document }: Window, reach: string): void {
  reaches.add(reach);
  const style = document.createElement('style');
  const inset = reach.replace(/\d+/g, '-$&px');
  style.textContent = `[data-reach="${reach}"]::after { content: ""; position: absolute; inset: ${inset}; z-index: -1 }`;
  document.head.append(style);
}

export const press: Press = {
  cancel() {
    release();
    page?.addEventListener('click', swallow, { capture: true });
    page?.addEventListener('pointerdown', () => page?.removeEventListener('click', swallow, { capture: true }), {
      capture: true,
      once: true,
    });
  },
  reach(slop) {
    if (!page || !slop) return {};
    const reach = SIDES.map((side) => (typeof slop === 'number' ? slop : (slop[side] ?? 0))).join(' ');
    if (!reaches.has(reach)) addReach(page, reach);
    return { dataSet: { reach } } as object;
  },
  note({ nativeEvent, currentTarget }) {
    // The Enter key presses what is no button to the browser, such as a checkbox, with an event of its own.
    if (!nativeEvent) return;
    const { detail, clientX: x, clientY: y, timeStamp: at } = nativeEvent as unknown as MouseEvent;
    const control = currentTarget as unknown as Node;
    if (detail === 0) return;
    // It may also have moved a little, and be hit again.
    const isThere = ({ target }: Touch<EventTarget | null>) =>
      control.contains(target as Node | null) || control.contains(document.elementFromPoint(x, y));
    aim.note({ x, y, at, isThere });
  },
  rest: aim.rest,
  touchedAt: () => touchedAt,
};
