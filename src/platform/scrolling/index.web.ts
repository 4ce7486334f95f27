import { layoutDirection } from '../layoutDirection';
import { page } from '../page';
import type { Scrolling } from './types';

const MARK = 'data-downward-drags';
const STYLE_ID = 'vyk-downward-drags';

/** Each scroll view decides for the fingers over it, so a ribbon within the page needs the rule as well. */
function addStyle({ document }: Window): void {
  if (document.getElementById(STYLE_ID)) return;
  const style = document.createElement('style');
  style.id = STYLE_ID;
  style.textContent = `[${MARK}], [${MARK}] * { touch-action: pan-x pan-down !important; }`;
  document.head.append(style);
}

export const scrolling: Scrolling = {
  wantDownwardDrags(view, isWanted) {
    if (!page) return;
    addStyle(page);
    (view as unknown as HTMLElement | null)?.toggleAttribute(MARK, isWanted);
  },
  leftEnd: (range) => (layoutDirection.isRtl() ? -range : 0),
};
