export const DROPDOWN_WIDTH = 150;
/** What stays free between the menu and the edges of the screen. */
export const DROPDOWN_INSET = 8;

interface Place {
  readonly iconX: number;
  readonly iconWidth?: number;
  readonly screenWidth: number;
  readonly isRTL: boolean;
  readonly width?: number;
}

/** How far from the start of a line the menu begins: it ends where its button begins, or where the screen has room. */
export function getDropdownLeft({ iconX, iconWidth = 0, screenWidth, isRTL, width = DROPDOWN_WIDTH }: Place): number {
  const wanted = (isRTL ? screenWidth - (iconX + iconWidth) : iconX) - width;
  return Math.max(DROPDOWN_INSET, Math.min(wanted, screenWidth - width - DROPDOWN_INSET));
}
