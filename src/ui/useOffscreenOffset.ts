import { useScreenDimensions } from './navigation/navDimensions';

/** How far away a sheet waits so that it can't be seen, however the device is held. */
export function useOffscreenOffset(): number {
  const { width, height } = useScreenDimensions();
  return Math.max(width, height);
}
