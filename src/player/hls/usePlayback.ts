import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useUserSettingsStore } from '@/account/stores/settings';
import { describeVideo } from '../playerEvents';
import type { VideoSession } from '../session/types';
import { pick, useVideoSession } from '../videoPlayerContext';
import { createPlayback, mountPlayback } from './createPlayback';
import { endOfferInBar } from './endOfTalk';
import { logPlayback } from './events';
import { takeLanguageSwitchEnd, takeSource } from './loading';
import type { Playback } from './playback';
import { startAfresh } from './recovery';
import { flushProgress } from './saving';

/** The record of one mounted player, which hears of all that concerns it apart from the view's own reports. */
export function usePlayback(session: VideoSession): Playback {
  const [playback] = useState(() => createPlayback(session));
  const { source, sourceUrl, isPlayingLocal, hasGivenUp, isSwitchingLanguage } = useVideoSession(
    pick('source', 'sourceUrl', 'isPlayingLocal', 'hasGivenUp', 'isSwitchingLanguage'),
  );

  // Before the view, whose own effects run later, begins to load the new source.
  // biome-ignore lint/correctness/useExhaustiveDependencies: the step reads both addresses from the session.
  useLayoutEffect(() => takeSource(playback), [playback, source, sourceUrl]);

  useChange(isPlayingLocal, (isPlaying) => {
    if (isPlaying) {
      startAfresh(playback);
      endOfferInBar(playback);
      return;
    }
    if (playback.shown.getState().playbackReady) logPlayback(playback, 'logPlayerPausedEvent');
    flushProgress(playback.talk);
  });
  useChange(hasGivenUp, (isFailure) => {
    if (!isFailure) startAfresh(playback);
  });
  useChange(isSwitchingLanguage, (isSwitching) => {
    if (!isSwitching) takeLanguageSwitchEnd(playback);
  });

  useEffect(() => {
    const { setVocariAnalyticsGetter } = session.ui.getState();
    setVocariAnalyticsGetter(() => ({
      ...describeVideo(session.ui.getState(), playback.talk),
      autoplay_state: useUserSettingsStore.getState().autoplay,
      talk_language: session.ui.getState().originalLanguage,
    }));
    return () => setVocariAnalyticsGetter(undefined);
  }, [playback, session]);
  useEffect(() => mountPlayback(playback), [playback]);

  return playback;
}

/** Counts the views that the player needed: another talk gets a new one, unless the present view went on to it. */
export function useViewCount(playback: Playback, source: string | undefined): number {
  const view = useRef({ source, count: 0 });
  const { source: before, count } = view.current;
  if (source !== before) view.current = { source, count: source === playback.advance?.uri ? count : count + 1 };
  return view.current.count;
}

/** Calls back when the value is another than at the last drawing. */
function useChange<T>(value: T, onChange: (value: T) => void): void {
  const previous = useRef(value);
  useLayoutEffect(() => {
    if (Object.is(previous.current, value)) return;
    previous.current = value;
    onChange(value);
  });
}
