import { useSyncExternalStore } from 'react';
import { screen } from '@/platform/screen';
import { GUTTER_HORIZONTAL, GUTTER_HORIZONTAL_SMALL, VIDEO_THUMB_SMALL_WIDTH } from './metrics';

const LARGE_TEXT = 1.5; // too large for any phone
const LONG_WORD = 90; // "TECHNOLOGY" above a talk's title, in the usual text size
const BESIDE_WORDS = VIDEO_THUMB_SMALL_WIDTH + 2 * GUTTER_HORIZONTAL + 2 * GUTTER_HORIZONTAL_SMALL;

/** A narrow phone has no room for words that are only somewhat enlarged. */
function readIsCramped(): boolean {
  const { width, fontScale } = screen.current();
  return fontScale >= LARGE_TEXT || (fontScale > 1 && fontScale * LONG_WORD > width - BESIDE_WORDS);
}

/** Whether the user's text size would break words that stand beside a picture or a note: they go below it then. */
export function useIsCramped(): boolean {
  return useSyncExternalStore(screen.subscribe, readIsCramped, readIsCramped);
}
