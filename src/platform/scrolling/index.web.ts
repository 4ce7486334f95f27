import { layoutDirection } from '../layoutDirection';
import { page } from '../page';
import type { Scrolling } from './types';

const MARK = 'data-downward-drags';
const SIDEWAYS = 'data-sideways-drags';
const STYLE_ID = 'vyk-wanted-drags';

/**
 * Each scroll view decides for the fingers over it: a ribbon within the page needs the rule for downward drags as well,
 * and keeps its own sideways scrolling.
 */
function addStyle({ document }: Window): void {
  if (document.getElementById(STYLE_ID)) return;
  const style = document.createElement('style');
  style.id = STYLE_ID;
  style.textContent = `
    [${MARK}], [${MARK}] * { touch-action: pan-x pan-down !important; }
    [${SIDEWAYS}] { touch-action: pan-y !important; }
    [${MARK}] [${SIDEWAYS}] { touch-action: pan-down !important; }`;
  document.head.append(style);
}

// Firefox and Safari know no `pan-down`, drop the rules that name it, and scroll unless a finger's first move is kept from
// them. They wait for such a listener before they scroll, so a view has it only while it wants the drags.
const knowsPanDown = page?.CSS.supports('touch-action', 'pan-down') ?? true;
let start: Touch | undefined;
const noteStart = ({ touches }: TouchEvent) => {
  start = touches[0];
};
const keepDownwardMove = (event: TouchEvent) => {
  const [finger, second] = event.touches;
  if (!start || !finger || second) return;
  if (finger.clientY - start.clientY > Math.abs(finger.clientX - start.clientX)) event.preventDefault();
};
if (!knowsPanDown) page?.addEventListener('touchstart', noteStart, { capture: true, passive: true });

export const scrolling: Scrolling = {
  wantDownwardDrags(view, isWanted) {
    if (!page) return;
    addStyle(page);
    const element = view as unknown as HTMLElement | null;
    element?.toggleAttribute(MARK, isWanted);
    if (knowsPanDown) return;
    if (isWanted) element?.addEventListener('touchmove', keepDownwardMove, { passive: false });
    else element?.removeEventListener('touchmove', keepDownwardMove);
  },
  wantSidewaysDrags(list) {
    if (!page) return;
    addStyle(page);
    (list?.getNativeScrollRef() as unknown as HTMLElement | null)?.setAttribute(SIDEWAYS, '');
  },
  leftEnd: (range) => (layoutDirection.isRtl() ? -range : 0),
};
