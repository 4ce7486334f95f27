import { type NavigateToVideoOptions, NavigationService } from '@/core/navigation/NavigationService';
import { PLAYER_MODE } from './playerMode';
import type { VideoPlayerUI } from './session/types';

type Session = Pick<VideoPlayerUI, 'videoData' | 'setPlayerMode' | 'setMinimizedByUser'>;

/** From the bar back to the talk's page, which takes the running player over. */
export function openPlayingTalk(
  { videoData, setPlayerMode, setMinimizedByUser }: Session,
  options: NavigateToVideoOptions,
): void {
  const id = videoData?.videoId;
  const route = NavigationService.getCurrentRoute();
  const isOnItsPage = route?.name === 'VideoScreen' && String(route.params?.id) === String(id);
  if (id === undefined || isOnItsPage) {
    setPlayerMode(PLAYER_MODE.NORMAL);
    return;
  }
  // A page that is still open leaves a player alone that was swiped away from it.
  setMinimizedByUser(false);
  NavigationService.navigateToVideo(String(id), options);
}
