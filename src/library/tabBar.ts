export interface PillPlace {
  readonly x: number;
  readonly width: number;
}

interface Bar {
  readonly viewportWidth: number;
  readonly contentWidth: number;
  readonly offset: number;
}

/** How far the bar scrolls. */
export const lastOffset = ({ contentWidth, viewportWidth }: Omit<Bar, 'offset'>) =>
  Math.max(0, contentWidth - viewportWidth);

/** Where the bar scrolls to so that a pill stands in its middle, as far as it goes; null where it stays. */
export function nextTabBarOffset({ tab, ...bar }: Bar & { readonly tab: PillPlace | undefined }): number | null {
  if (!tab || tab.width <= 0 || bar.viewportWidth <= 0 || bar.contentWidth <= 0) return null;
  const centred = tab.x + tab.width / 2 - bar.viewportWidth / 2;
  const target = Math.min(Math.max(centred, 0), lastOffset(bar));
  return target === bar.offset ? null : target;
}

/** The offset of a bar whose row of pills has become shorter; null while it is still within the row. */
export function clampedTabBarOffset(bar: Bar): number | null {
  if (bar.viewportWidth <= 0) return null;
  const last = lastOffset(bar);
  return bar.offset > last ? last : null;
}
