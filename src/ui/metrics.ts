// The measures every layout is built from, in layout units. Read once when the app loads: none of them follows a
// rotation or a new window size; a component that needs the live window asks `useWindowSize`.
import type { ImageStyle, TextStyle, ViewStyle } from 'react-native';
import { facts } from '@/platform/facts';
import { screen } from '@/platform/screen';

const { width, height } = screen.current();
const startedInLandscape = screen.orientation.current().startsWith('landscape');

/** The screen's sides as in portrait, however the device was held when the app started. */
export const APP_WIDTH = startedInLandscape ? height : width;
export const APP_HEIGHT = startedInLandscape ? width : height;
export const appWidth = APP_WIDTH;
export const APP_HEIGHT_NEG = -APP_HEIGHT;

/** The class of the device. Whether the window is as wide as a tablet's is another question: `useIsTablet`. */
export const isTabletDevice: boolean = facts.facts.isTablet;
export const isIOS = false;

export const DAY = 86_400_000; // ms

export const VYK_SPLASH_SCREEN_LOGO = 155;
export const SCALED_40 = 40;
export const HEADER_HEIGHT = 44;

export const GUTTER_VERTICAL = 30;
/** A button as large as a finger needs. */
export const TOUCH_TARGET = 44;
export const GUTTER_VERTICAL_SMALL = 14;
export const GUTTER_HORIZONTAL = 20;
export const GUTTER_HORIZONTAL_HALF = 10;
export const GUTTER_HORIZONTAL_SMALL = 16;

export const LIST_ITEM_HEIGHT = 50;
export const INPUT_HEIGHT = 36;

export const ICON_SIZE = 24;
export const ICON_STROKE = 1.5;
export const ICON_WIDTH_BIG = 28;
export const ICON_HEIGHT_BIG_SCALED = 28;
export const ICON_WIDTH_SMALL = 22;
export const ICON_HEIGHT_SMALL = 14;

export const BUTTON_MIN_WIDTH = isTabletDevice ? 132 : 120;
export const BUTTON_BASE_HEIGHT = 40;

export const AVATAR_SIZE = 46;
export const THUMB_WIDTH = 240;
export const VIDEO_THUMB_LARGE_WIDTH = 240;
export const VIDEO_THUMB_LARGE_HEIGHT = 135;
export const VIDEO_THUMB_SMALL_WIDTH = 160;
export const VIDEO_THUMB_SMALL_HEIGHT = 90;
export const VIDEO_THUMB_SMALLER_WIDTH = 123;
export const VIDEO_THUMB_SMALLER_HEIGHT = 69;
export const SNAP_INTERVAL = 256;
export const SNAP_INTERVAL_SMALL_THUMB = 192;

export const Z_INDEX_SPLASH = 9;
export const Z_INDEX_UNAVAILABLE = 8;
export const Z_INDEX_LOADING = 7;

export const IMAGE_PODCAST_DETAIL = isTabletDevice ? 300 : 140;

type AnyStyle = ViewStyle & TextStyle & ImageStyle;

/** Lowest screen height of each band, highest band first. */
const HEIGHT_BANDS = [
  [896, 'height896'],
  [812, 'height812'],
  [736, 'height736'],
  [667, 'height667'],
  [568, 'height568'],
  [480, 'height480'],
] as const;

type SelectKey =
  | 'android'
  | 'tablet'
  | (typeof HEIGHT_BANDS)[number][1]
  // Accepted from older style tables, without effect here.
  | 'iPad9_7'
  | 'iPad10_5'
  | 'iPad11'
  | 'iPad12_9';

export type SelectEntries<S> = { readonly [K in SelectKey]?: Partial<S> };

/** The style for this device: what all devices share, then the tablet's entry or that of the phone's height. */
export function select<S extends object = AnyStyle>(
  entries: SelectEntries<S>,
  base: Partial<S> = {},
  isTablet: boolean = isTabletDevice,
): Partial<S> {
  const style = { ...base, ...entries.android };
  if (isTablet) return { ...style, ...entries.tablet };
  const band = HEIGHT_BANDS.find(([lowest]) => APP_HEIGHT >= lowest);
  return band ? { ...style, ...entries[band[1]] } : style;
}

/** All of the above under one name. */
export const metrics = {
  APP_WIDTH,
  APP_HEIGHT,
  appWidth,
  APP_HEIGHT_NEG,
  isTabletDevice,
  isIOS,
  DAY,
  VYK_SPLASH_SCREEN_LOGO,
  SCALED_40,
  HEADER_HEIGHT,
  GUTTER_VERTICAL,
  GUTTER_VERTICAL_SMALL,
  GUTTER_HORIZONTAL,
  GUTTER_HORIZONTAL_HALF,
  GUTTER_HORIZONTAL_SMALL,
  LIST_ITEM_HEIGHT,
  INPUT_HEIGHT,
  ICON_SIZE,
  ICON_STROKE,
  ICON_WIDTH_BIG,
  ICON_HEIGHT_BIG_SCALED,
  ICON_WIDTH_SMALL,
  ICON_HEIGHT_SMALL,
  BUTTON_MIN_WIDTH,
  BUTTON_BASE_HEIGHT,
  AVATAR_SIZE,
  THUMB_WIDTH,
  VIDEO_THUMB_LARGE_WIDTH,
  VIDEO_THUMB_LARGE_HEIGHT,
  VIDEO_THUMB_SMALL_WIDTH,
  VIDEO_THUMB_SMALL_HEIGHT,
  VIDEO_THUMB_SMALLER_WIDTH,
  VIDEO_THUMB_SMALLER_HEIGHT,
  SNAP_INTERVAL,
  SNAP_INTERVAL_SMALL_THUMB,
  Z_INDEX_SPLASH,
  Z_INDEX_UNAVAILABLE,
  Z_INDEX_LOADING,
  IMAGE_PODCAST_DETAIL,
  select,
} as const;
