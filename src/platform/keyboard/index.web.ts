import { createSource } from '../observable';
import { page } from '../page';
import type { Keyboard } from './types';

// On a phone the visible part of the page shrinks while the keyboard is up, and may be moved down to the focused field;
// on a desk nothing ever covers it.
const height = createSource(0);
const visible = page?.visualViewport;
const measure = () => {
  if (!visible) return;
  const covered = visible.scale === 1 ? (page?.innerHeight ?? 0) - visible.offsetTop - visible.height : 0;
  height.set(Math.max(0, Math.round(covered)));
};
visible?.addEventListener('resize', measure);
visible?.addEventListener('scroll', measure);

export const keyboard: Keyboard = {
  current: height.current,
  subscribe: height.subscribe,
  dismiss() {
    (page?.document.activeElement as HTMLElement | null | undefined)?.blur();
  },
};
