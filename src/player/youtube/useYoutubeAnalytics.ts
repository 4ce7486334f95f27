/*
 * Turns a YouTube player's reports and the session's changes of mode into analytics events. The
 * callbacks share one record of what was told, the last state and the last speed, so one set of
 * them serves one talk. Each event is described from the session and progress as they stand when
 * it is logged.
 */
import { useEffect, useState } from 'react';
import type { StoreApi } from 'zustand';
import { IMediaPlayerPlaybackState } from '@/core/enums';
import { describeVideo, logPlayerEvent, type PlaybackProgress, type PlayerEvent } from '../playerEvents';
import { PLAYER_MODE } from '../playerMode';
import { NEAR_END } from '../rules';
import type { VideoPlayerUI } from '../session/types';

/** The events of one YouTube talk. `progress` is where the talk is, whenever it is read. */
export function createYoutubeAnalytics(ui: StoreApi<VideoPlayerUI>, progress: PlaybackProgress) {
  const told = new Set<PlayerEvent>();
  let lastState: IMediaPlayerPlaybackState | undefined;
  let lastRate = 1;

  const log = (event: PlayerEvent, more: Readonly<Record<string, unknown>> = {}) => {
    // `more` is spread last, so a caller's value wins over the described one, as with `progress:
    // 1` at the end.
    const { stream_host: _, ...properties } = describeVideo(ui.getState(), progress);
    logPlayerEvent(event, { ...properties, ...more });
  };
  const logOnce: typeof log = (event, more) => {
    // Nothing empties the set: playing again after the end tells no second start.
    if (told.has(event)) return;
    told.add(event);
    log(event, more);
  };
  const onStart = () => logOnce('logPlayerStartEvent');

  return {
    onStart,
    onProgress({ currentProgress }: { readonly currentProgress: number }) {
      // While the length is 0, a time of 12 gives 12 / 0, Infinity, which the comparison alone
      // would let through.
      if (Number.isFinite(currentProgress) && currentProgress >= NEAR_END)
        logOnce('logPlayer95ProgressTimeEvent', { progress: NEAR_END });
    },
    onChangePlaybackState(state: IMediaPlayerPlaybackState) {
      const before = lastState;
      lastState = state;
      if (state === IMediaPlayerPlaybackState.PLAYING) onStart();
      // Only an unbroken repeat is dropped: paused, buffering, paused counts as two pauses.
      if (state === IMediaPlayerPlaybackState.PAUSED && before !== state) log('logPlayerPausedEvent');
      if (state === IMediaPlayerPlaybackState.ENDED) logOnce('logPlayerCompleteEvent', { progress: 1 });
    },
    onPlaybackRateChange(rate: number) {
      if (!Number.isFinite(rate) || rate === lastRate) return;
      lastRate = rate;
      log('logPlayerSetPlaybackSpeedEvent', { playback_rate: rate });
    },
    /** Returns the way to stop. Whoever leaves full screen for another page takes the player away at the same moment. */
    followFullscreen: () =>
      ui.subscribe(({ playerMode }, { playerMode: before }) => {
        if (playerMode === before) return;
        if (playerMode === PLAYER_MODE.FULL) log('logPlayerEnterFullScreenEvent', { player_presentation: 'LANDSCAPE' });
        else if (before === PLAYER_MODE.FULL) log('logPlayerExitFullScreenEvent', { player_presentation: 'PORTRAIT' });
      }),
  };
}

export function useYoutubeAnalytics(ui: StoreApi<VideoPlayerUI>, progress: PlaybackProgress) {
  // The first `ui` and `progress` are kept for as long as the component is mounted; later
  // arguments change nothing.
  const [analytics] = useState(() => createYoutubeAnalytics(ui, progress));
  useEffect(() => analytics.followFullscreen(), [analytics]);
  return analytics;
}
