import { DEVICE_ORIENTATIONS } from '@/core/enums';
import { useOrientation } from '@/ui/useOrientation';
import { PLAYER_MODE } from '../playerMode';
import { useVideoSession } from '../videoPlayerContext';

/** Whether the talk fills a device that is held sideways. */
export function useLiesSideways(): boolean {
  const isFull = useVideoSession(({ playerMode }) => playerMode === PLAYER_MODE.FULL);
  return useOrientation() === DEVICE_ORIENTATIONS.LANDSCAPE && isFull;
}
