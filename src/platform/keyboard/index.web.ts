import { createSource } from '../observable';
import { page } from '../page';
import type { Keyboard } from './types';

// On a phone the visible part of the page shrinks while the keyboard is up; on a desk nothing ever covers it.
const height = createSource(0);
const visible = page?.visualViewport;
visible?.addEventListener('resize', () => {
  const covered = visible.scale === 1 ? (page?.innerHeight ?? 0) - visible.height : 0;
  height.set(Math.max(0, Math.round(covered)));
});

export const keyboard: Keyboard = {
  current: height.current,
  subscribe: height.subscribe,
  dismiss() {
    (page?.document.activeElement as HTMLElement | null | undefined)?.blur();
  },
};
