/** Where things stand in home's top row: the wordmark, the settings button, and the free band between them. */
import { layoutDirection } from '@/platform/layoutDirection';
import { screen } from '@/platform/screen';
import type { Insets } from '@/platform/screen/types';
import { useObservable } from '@/platform/useObservable';
import { GUTTER_HORIZONTAL, ICON_SIZE, TOUCH_TARGET } from '@/ui/metrics';

export const HOME_HEADER_LOGO_WIDTH = (ICON_SIZE / 25) * 74; // the wordmark is drawn in a box of 74 by 25
export const HOME_HEADER_SETTINGS_TARGET = TOUCH_TARGET;
export const HOME_HEADER_GUTTER = GUTTER_HORIZONTAL;
export const HOME_HEADER_BAND_GAP = 8;

export interface HeaderBand {
  /** From the side where reading begins. */
  readonly start: number;
  /** Negative where the window has no room for a band. */
  readonly width: number;
}

/** What is free between the wordmark and the settings button. */
export function getHomeHeaderBand(
  windowWidth: number,
  insets: Pick<Insets, 'left' | 'right'>,
  isRTL: boolean,
): HeaderBand {
  const [leading, trailing] = isRTL ? [insets.right, insets.left] : [insets.left, insets.right];
  const start = leading + HOME_HEADER_GUTTER + HOME_HEADER_LOGO_WIDTH + HOME_HEADER_BAND_GAP;
  const end = windowWidth - trailing - HOME_HEADER_GUTTER - HOME_HEADER_SETTINGS_TARGET - HOME_HEADER_BAND_GAP;
  return { start, width: end - start };
}

export function useHomeHeaderBand(): HeaderBand {
  const { width, insets } = useObservable(screen);
  return getHomeHeaderBand(width, insets, layoutDirection.isRtl());
}
