import { useEffect } from 'react';
import { screen } from '@/platform/screen';
import type { Orientation } from '@/platform/screen/types';
import { isTabletDevice } from '@/ui/metrics';
import { useOrientationStore } from '@/ui/orientationStore';

// Before the first screen is drawn, so that a phone held sideways doesn't show it turning.
if (!isTabletDevice) void screen.orientation.lock('portrait');

/** Keeps phones upright and the orientation store true. Only a video in full screen turns a phone. */
export function OrientationProvider(): null {
  useEffect(() => {
    const store = (orientation: Orientation) =>
      useOrientationStore.getState().setOrientation(orientation.toUpperCase());
    if (isTabletDevice) store(screen.orientation.current());
    else void screen.orientation.lock('portrait');
    return screen.orientation.subscribe(store);
  }, []);
  return null;
}

export default OrientationProvider;
