import { GUTTER_HORIZONTAL } from '@/ui/metrics';

/** Beyond this the covers would be larger than their pictures. */
export const GRID_MAX_WIDTH = 795;
const TABLET_COVER_WIDTH = 245;

export interface CoverGrid {
  readonly columns: number;
  readonly coverWidth: number;
}

/** As many covers side by side as the window has room for, with equal gaps between and beside them. */
export function layOutCovers(windowWidth: number, isTablet: boolean): CoverGrid {
  const room = Math.floor((windowWidth - 2 * GUTTER_HORIZONTAL) / TABLET_COVER_WIDTH);
  const columns = isTablet ? Math.max(2, Math.min(3, room)) : 2;
  const width = isTablet ? Math.min(windowWidth, GRID_MAX_WIDTH) : windowWidth;
  return { columns, coverWidth: (width - GUTTER_HORIZONTAL * (columns + 1)) / columns };
}
