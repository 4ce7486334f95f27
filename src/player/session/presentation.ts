/*
 * Holds the player's mode and lets each request pass through decideMode before it is stored. The
 * decision depends on the route in front and the talk that plays, and its outcome is logged and
 * reported. The user's own minimizing is kept in a closure, not in the store, so changing it
 * notifies no listener and it has to be asked for by calling isMinimizedByUser.
 */
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { NavigationService } from '@/core/navigation/NavigationService';
import { logWithColor } from '@/data/database/log';
import { PLAYER_MODE } from '../playerMode';
import { resolvePlayerModeRequest } from '../rules';
import { setter, update } from './storeFields';
import type { PlayerModeRequest, Presentation, VideoPlayerUI, VideoSession } from './types';

export function createPresentation({ ui }: VideoSession): Presentation {
  let isMinimizedByUser = false;
  return {
    playerMode: PLAYER_MODE.NORMAL,
    setPlayerMode: (request) => {
      const playerMode = decideMode(request, ui.getState());
      // Judged by the mode that was granted, not the one requested: any result other than MINI
      // ends the user's minimizing.
      if (playerMode !== PLAYER_MODE.MINI) isMinimizedByUser = false;
      update(ui, { playerMode });
    },
    setMinimizedByUser: (isMinimized) => {
      isMinimizedByUser = isMinimized;
    },
    isMinimizedByUser: () => isMinimizedByUser,
    isOnAuthScreen: false,
    setIsOnAuthScreen: setter(ui, 'isOnAuthScreen'),
  };
}

function decideMode(request: PlayerModeRequest, { playerMode, videoData }: VideoPlayerUI) {
  // A request may be a function of the present mode, so it is worked out first; the guard and the
  // log see a plain mode.
  const requestedMode = typeof request === 'function' ? request(playerMode) : request;
  const current = NavigationService.getCurrentRoute();
  const route = current && { name: current.name, videoIdParam: current.params?.id };
  const playingVideoId = videoData?.videoId;
  const { mode, vetoed, reason } = resolvePlayerModeRequest({ requestedMode, route, playingVideoId });
  const line =
    `[PlayerModeGuard] requested=${requestedMode} route=${route?.name ?? 'unknown'}/${route?.videoIdParam ?? '-'} ` +
    `playing=${playingVideoId ?? '-'} -> ${vetoed ? 'vetoed' : 'allowed'} (${reason})`;
  logWithColor(line, vetoed ? 'yellow' : 'green');
  ErrorTracker.logMessageInfo(line, {
    requested: requestedMode,
    routeName: route?.name,
    routeId: route?.videoIdParam,
    playingVideoId,
    resolvedMode: mode,
    vetoed,
    reason,
  });
  return mode;
}
