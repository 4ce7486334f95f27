import { useEffect, useState } from 'react';
import { DEVICE_ORIENTATIONS } from '@/core/enums';
import { screen } from '@/platform/screen';
import type { Orientation } from '@/platform/screen/types';

const nameOf = (orientation: Orientation): DEVICE_ORIENTATIONS =>
  orientation.startsWith('landscape') ? DEVICE_ORIENTATIONS.LANDSCAPE : DEVICE_ORIENTATIONS.PORTRAIT;

/** How the device is held; turning it over to the other side draws nothing anew. */
export function useOrientation(): DEVICE_ORIENTATIONS {
  const [orientation, setOrientation] = useState(() => nameOf(screen.orientation.current()));
  useEffect(() => {
    const update = (next: Orientation) => setOrientation(nameOf(next));
    const stop = screen.orientation.subscribe(update);
    // It may have turned between the first drawing and here.
    update(screen.orientation.current());
    return stop;
  }, []);
  return orientation;
}
