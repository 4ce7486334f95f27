import type { Frame } from '../session/types';
import { vocariTooltipTokens } from './tokens';

const { cardMaxWidth, sideMargin, arrowSize } = vocariTooltipTokens;
const ARROW_FROM_END = 40;
const GAP = 8;

interface Surroundings {
  readonly windowWidth: number;
  readonly isRtl: boolean;
}

/** A card below a button, reaching from it towards the middle of the screen. `start` counts from where reading starts. */
export function placeDownloadTooltip(anchor: Frame, { windowWidth, isRtl }: Surroundings) {
  const width = Math.min(cardMaxWidth, windowWidth - 2 * sideMargin);
  const centre = anchor.x + anchor.width / 2;
  const wanted = isRtl ? centre - ARROW_FROM_END : centre - width + ARROW_FROM_END;
  const left = Math.max(sideMargin, Math.min(wanted, windowWidth - sideMargin - width));
  const arrowLeft = Math.max(sideMargin, Math.min(centre - left, width - sideMargin));
  return {
    width,
    top: anchor.y + anchor.height + GAP,
    start: isRtl ? windowWidth - left - width : left,
    arrowStart: isRtl ? width - arrowLeft - 2 * arrowSize : arrowLeft,
  };
}
