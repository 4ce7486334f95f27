/*
 * Works out how much room headers and tabs take and shares it through a context. Safe-area insets,
 * orientation, screen size and the tablet flag flow into the provider, which gathers their changes
 * for one frame and then publishes a single new record. Readers outside a provider get a fixed
 * fallback, so the hook never returns null.
 */
import { createContext, type ReactNode, useContext, useEffect, useRef, useState } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { DEVICE_ORIENTATIONS } from '@/core/enums';
import { screen } from '@/platform/screen';
import type { Insets } from '@/platform/screen/types';
import { metrics } from '@/ui/metrics';
import { getTabletMetrics, useIsTablet } from '@/ui/tablet';
import { useOrientation } from '@/ui/useOrientation';

type Orientation = (typeof DEVICE_ORIENTATIONS)[keyof typeof DEVICE_ORIENTATIONS];

interface Size {
  readonly width: number;
  readonly height: number;
}

/** The room that headers and tabs take, the safe area counted in, and the screen's sides as it is held now. */
export interface NavDimensions extends Insets, Size {
  readonly orientation: Orientation;
  readonly header: number;
  readonly tabs: number;
}

const FRAME_MS = 16;

/**
 * Orientation alone decides which side is the width; the order within `size` doesn't matter. A
 * size of 800 by 400 in portrait gives width 400 and height 800, which keeps the record consistent
 * when the size arrives before the orientation. Anything but portrait counts as landscape.
 */
export function calculateNavDimensions(
  insets: Insets,
  orientation: Orientation,
  onResult?: (dimensions: NavDimensions) => void,
  size: Size = { width: metrics.APP_WIDTH, height: metrics.APP_HEIGHT },
  isTablet: boolean = metrics.isTabletDevice,
): NavDimensions {
  const { navbarHeight, tabHeight } = getTabletMetrics(isTablet);
  const short = Math.min(size.width, size.height);
  const long = Math.max(size.width, size.height);
  const isPortrait = orientation === DEVICE_ORIENTATIONS.PORTRAIT;
  const dimensions = {
    top: insets.top,
    right: insets.right,
    bottom: insets.bottom,
    left: insets.left,
    orientation,
    width: isPortrait ? short : long,
    height: isPortrait ? long : short,
    header: navbarHeight + insets.top,
    tabs: tabHeight + insets.bottom,
  };
  // Runs before the return, in the same call.
  onResult?.(dimensions);
  return dimensions;
}

const NavDimensionsContext = createContext<NavDimensions | null>(null);

/**
 * Computed once at load with no insets, in portrait; it doesn't follow the device.
 */
const OUTSIDE = calculateNavDimensions({ top: 0, right: 0, bottom: 0, left: 0 }, DEVICE_ORIENTATIONS.PORTRAIT);

export const useNavHeights = (): NavDimensions => useContext(NavDimensionsContext) ?? OUTSIDE;

export function useScreenDimensions(): Size {
  const [size, setSize] = useState<Size>(() => screen.current());
  useEffect(() => {
    // Keeping the known object when both sides are equal avoids a new drawing, and the provider
    // below compares sizes by identity.
    const update = ({ width, height }: Size) =>
      setSize((known) => (known.width === width && known.height === height ? known : { width, height }));
    const stop = screen.subscribe(update);
    // It may have turned between the first drawing and here.
    update(screen.current());
    return stop;
  }, []);
  return size;
}

export function NavDimensionsContextProvider({ children }: { readonly children: ReactNode }) {
  const insets = useSafeAreaInsets();
  const orientation = useOrientation();
  const size = useScreenDimensions();
  const isTablet = useIsTablet();
  const [dimensions, setDimensions] = useState(() =>
    calculateNavDimensions(insets, orientation, undefined, size, isTablet),
  );
  // The inputs that the shown or pending record is built from. On mount they equal those of the
  // initial state, so the first effect run starts no timer.
  const inputs = useRef({ insets, orientation, size, isTablet });
  const timer = useRef<ReturnType<typeof setTimeout> | undefined>(undefined);

  // A rotation changes insets, size and orientation one after the other: one new record a frame is enough.
  useEffect(() => {
    const seen = inputs.current;
    if (
      seen.insets === insets &&
      seen.orientation === orientation &&
      seen.size === size &&
      seen.isTablet === isTablet
    ) {
      return;
    }
    inputs.current = { insets, orientation, size, isTablet };
    // A running timer is kept, not restarted: changes at 0, 5 and 10 ms all end in one calculation
    // at about 16 ms. It reads the ref when it fires, so the last values win.
    timer.current ??= setTimeout(() => {
      timer.current = undefined;
      const latest = inputs.current;
      setDimensions(calculateNavDimensions(latest.insets, latest.orientation, undefined, latest.size, latest.isTablet));
    }, FRAME_MS);
  }, [insets, orientation, size, isTablet]);
  // Kept apart from the effect above, whose cleanup would cancel the pending update at each change
  // of an input.
  useEffect(
    () => () => {
      clearTimeout(timer.current);
      // Without this, effects that run again after a cleanup, as in React's strict mode, would
      // find the old id and never start another timer.
      timer.current = undefined;
    },
    [],
  );

  return <NavDimensionsContext.Provider value={dimensions}>{children}</NavDimensionsContext.Provider>;
}
