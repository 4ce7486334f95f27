/*
 * Builds the state that the handlers of one player share, and connects it to the outside while the
 * player is mounted. Progress reports pass through a throttle, whose interval depends on the
 * playback speed, to handleProgress. Mounting registers the seek function and the store listeners;
 * the function it returns undoes both, stores the position and stops the timers.
 */
import { createStore } from 'zustand';
import { useUserSettingsStore } from '@/account/stores/settings';
import { useRuntimeStore } from '@/core/stores/runtimeStore';
import { appState } from '@/platform/appState';
import type { VideoProgress } from '@/platform/videoView/types';
import { scaleProgressIntervalMs } from '../progressInterval';
import type { VideoSession } from '../session/types';
import { takeAppState } from './appState';
import { newAddress, newLoad, newTalk, type Playback, type ShownPlayback } from './playback';
import { handleProgress } from './progress';
import { syncQueue } from './queue';
import { takeNetworkReturn } from './recovery';
import { flushProgress } from './saving';
import { seekToTime } from './seeking';
import { createThrottle } from './throttle';
import { createTimers } from './timers';

export function createPlayback(session: VideoSession): Playback {
  // The report handler names playback while it is still being built, so no report may be handled
  // before this object is complete.
  const playback: Playback = {
    session,
    shown: createStore<ShownPlayback>(() => ({
      viewTracks: undefined,
      isBuffering: true,
      isReloading: false,
      playbackReady: false,
      showWatchNext: false,
      reloadKey: 0,
    })),
    reports: createThrottle<VideoProgress>(
      (report) => handleProgress(playback, report),
      () => scaleProgressIntervalMs(session.ui.getState().playbackSpeed),
    ),
    rawTimeMs: { current: 0 },
    talk: newTalk(),
    address: newAddress(),
    load: newLoad(),
    advance: undefined,
    timers: createTimers(),
  };
  return playback;
}

/** What a playback hears of while its player is mounted; returns the way to stop, which stores the position. */
export function mountPlayback(playback: Playback): () => void {
  const { session } = playback;
  const seek = (seconds: number) => seekToTime(playback, seconds);
  session.seekFunctionRef.current = seek;
  const stopListening = [
    appState.subscribe((next) => takeAppState(playback, next)),
    ...[session.ui, useUserSettingsStore, appState, useRuntimeStore].map(({ subscribe }) =>
      subscribe(() => syncQueue(playback)),
    ),
    useRuntimeStore.subscribe(({ isConnected }, previous) => {
      // Only the step from offline to online counts; other changes of this store while connected
      // pass by.
      if (isConnected && !previous.isConnected) takeNetworkReturn(playback);
    }),
  ];
  return () => {
    for (const stop of stopListening) stop();
    // If another seek function has taken the place since, it stays.
    if (session.seekFunctionRef.current === seek) session.seekFunctionRef.current = null;
    flushProgress(playback.talk);
    playback.reports.cancel();
    // The address and the load are read now, not at mounting, because another source replaces
    // both, together with their timers.
    for (const { timers } of [playback, playback.address, playback.load]) timers.stopAll();
  };
}
