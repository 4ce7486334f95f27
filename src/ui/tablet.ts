/*
 * Tells from the current window size whether the tablet layout applies and gives the heights of
 * the bars for it. The hooks follow the platform's screen source, so a resized window can change
 * the answer while the app runs.
 */
import { useMemo, useSyncExternalStore } from 'react';
import { screen } from '@/platform/screen';

interface WindowSize {
  readonly width: number;
  readonly height: number;
}

/** Heights of the app's bars. */
export interface TabletMetrics {
  readonly navbarHeight: number;
  readonly tabHeight: number;
  readonly miniPlayerHeight: number;
  readonly miniPlayerBarHeight: number;
  readonly audioMiniPlayerHeight: number;
}

export const TABLET_MIN_SHORT_SIDE = 600;
const MINI_PLAYER_PROGRESS_HEIGHT = 3;

export function isTabletWindow({ width, height }: WindowSize): boolean {
  // The shorter side decides, so turning the device does not change the class; exactly 600 is a
  // tablet.
  return Math.min(width, height) >= TABLET_MIN_SHORT_SIDE;
}

export function getTabletMetrics(isTablet: boolean): TabletMetrics {
  const miniPlayerHeight = isTablet ? 50 : 30;
  return {
    navbarHeight: isTablet ? 44 : 56,
    tabHeight: isTablet ? 50 : 54,
    miniPlayerHeight,
    miniPlayerBarHeight: miniPlayerHeight + MINI_PLAYER_PROGRESS_HEIGHT,
    audioMiniPlayerHeight: isTablet ? 80 : 60,
  };
}

const readIsTablet = () => isTabletWindow(screen.current());

/** Whether the window has room for a tablet's layout now. The class of the device is `isTabletDevice`. */
export function useIsTablet(): boolean {
  // The snapshot is a boolean: a resize that stays on one side of the limit renders nothing anew.
  return useSyncExternalStore(screen.subscribe, readIsTablet, readIsTablet);
}

export function useTabletMetrics(): TabletMetrics {
  const isTablet = useIsTablet();
  // The same object is handed out until the class changes, so it can serve as a dependency of
  // other hooks.
  return useMemo(() => getTabletMetrics(isTablet), [isTablet]);
}
