import { screen } from '@/platform/screen';

export const DEFAULT_SPRING_CONFIG = { damping: 50, stiffness: 400, mass: 0.8, overshootClamping: false } as const;
export const DEFAULT_TIMING_CONFIG = { duration: 250 } as const;

/** A bar of 4 with 12 above and below it. */
export const HANDLE_HEIGHT = 28;

/** The window's height when the app loaded; percentages of snap points are of this. */
export const SCREEN_HEIGHT = screen.current().height;

/** Content scrolled no further than this counts as being at its top. */
export const SCROLL_TOP_THRESHOLD = 1;
