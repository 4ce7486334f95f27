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

export const scrolling: Scrolling = {
  wantDownwardDrags(view, isWanted) {
    if (!page) return;
    addStyle(page);
    (view as unknown as HTMLElement | null)?.toggleAttribute(MARK, isWanted);
  },
  wantSidewaysDrags(list) {
    if (!page) return;
    addStyle(page);
    (list?.getNativeScrollRef() as unknown as HTMLElement | null)?.setAttribute(SIDEWAYS, '');
  },
  leftEnd: (range) => (layoutDirection.isRtl() ? -range : 0),
};
