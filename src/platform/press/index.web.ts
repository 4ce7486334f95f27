import { page } from '../page';
import type { Press } from './types';

/** A browser reports a click after every drag that ends where it began. Keys make clicks too: those count as none. */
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
    // The button under the finger stops looking pressed, as when the window loses its focus.
    page?.dispatchEvent(new Event('blur'));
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
};
