import { useRef } from 'react';
import { homeEntryTiming } from '@/analytics/timing/homeEntryTiming';
import type { AnyRoute } from '@/core/navigation/NavigationService';
import { useAudioSessionStore } from '@/player/audioPlayerContext';
import { PLAYER_MODE } from '@/player/playerMode';
import { useVideoSessionStore } from '@/player/videoPlayerContext';

// Signing up ends on the name screen while the app already loads behind it, so that one isn't among them.
const AUTH_SCREENS: readonly string[] = [
  'WelcomeScreen',
  'SignInScreen',
  'SignInPasswordScreen',
  'SignUpScreen',
  'TopicsScreen',
  'ForgotPasswordScreen',
  'ForgotPasswordSuccessScreen',
];

/**
 * A talk shrinks to the bar when any page but its own comes. Under a sign-in screen it stays as it is, unless it fills the
 * whole screen, where it would hide that one.
 */
export function shouldCollapseToMini(
  route: AnyRoute | undefined,
  playerMode: string,
  loadedTalkId: number | undefined,
): boolean {
  if (playerMode === PLAYER_MODE.MINI) return false;
  if (route?.name !== 'VideoScreen')
    return playerMode === PLAYER_MODE.FULL || !AUTH_SCREENS.includes(route?.name ?? '');
  const pageId = route.params?.id;
  return Boolean(pageId) && Boolean(loadedTalkId) && String(pageId) !== String(loadedTalkId);
}

export function usePlayersFollowRoute(): (route: AnyRoute | undefined) => void {
  const videoSession = useVideoSessionStore();
  const audioSession = useAudioSessionStore();
  const lastPage = useRef<string>(undefined);
  return (route) => {
    const isAuthScreen = AUTH_SCREENS.includes(route?.name ?? '');
    if (isAuthScreen) homeEntryTiming.cancelColdForHumanRoute();
    // As they are now: the page of the next talk comes at the same moment as the talk itself.
    const video = videoSession.getState();
    const audio = audioSession.getState();
    video.setIsOnAuthScreen(isAuthScreen);
    audio.setIsOnAuthScreen(isAuthScreen);
    if (isAuthScreen) {
      if (video.source) video.setIsPlayingLocal(false);
      if (audio.source) audio.setIsPlayingLocal(false);
    }
    // A page that a link has opened would come unseen behind the one to listen on.
    if (!isAuthScreen && route?.key !== lastPage.current) {
      lastPage.current = route?.key;
      if (audio.source) {
        audio.setPlayerMode(PLAYER_MODE.MINI);
        audio.setShowPlaybackSpeedPicker(false);
      }
    }
    if (shouldCollapseToMini(route, video.playerMode, video.videoData?.videoId)) video.setPlayerMode(PLAYER_MODE.MINI);
  };
}
