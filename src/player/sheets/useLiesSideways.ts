import { useOrientationStore } from '@/ui/orientationStore';
import { PLAYER_MODE } from '../playerMode';
import { useVideoPlayerUI } from '../videoPlayerContext';

/** Whether the talk fills a device that is held sideways. */
export function useLiesSideways(): boolean {
  const { playerMode } = useVideoPlayerUI();
  const isLandscape = useOrientationStore((state) => state.current === 'LANDSCAPE');
  return isLandscape && playerMode === PLAYER_MODE.FULL;
}
