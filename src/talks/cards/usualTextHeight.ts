import { MENU_ROOM } from '@/talks/engagement/ContentDropDown';
import { fontStyles } from '@/ui/fontStyles';
import { MAX_FONT_SCALE } from '@/ui/Typography';
import { useFontScale } from '@/ui/useFontScale';

const { h3, subHeader2, caption } = fontStyles.styles;

const SIZES = {
  large: { titleLine: h3.lineHeight, linesBelow: 1, gap: 4 },
  small: { titleLine: subHeader2.lineHeight, linesBelow: 2, gap: 6 },
};

/** How high a card's text is with a title of two lines, as most have, and all that is told of the talk below it. */
export function useUsualTextHeight(size: keyof typeof SIZES): number {
  const scale = Math.min(useFontScale(), MAX_FONT_SCALE);
  const { titleLine = 0, linesBelow, gap } = SIZES[size];
  return MENU_ROOM.height + gap + scale * (2 * titleLine + linesBelow * (caption.lineHeight ?? 0)) + gap;
}
