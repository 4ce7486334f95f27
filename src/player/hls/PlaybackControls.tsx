/*
 * Draws the controls of one player from its session and progress stores, and turns presses and
 * drags back into seeks, mode changes and log events. Stored milliseconds become seconds here,
 * which is what the overlay and the seek functions work with. A drag raises the scrubbing flag in
 * the session when it starts and lowers it when it ends, just before the seek is sent. The
 * subtitle and speed buttons only open pickers that live in a store of their own.
 */
import { useEffect } from 'react';
import { MediaPlayerAdapterHLSControlsPlayback } from '../controls/ControlsOverlay';
import { PLAYER_MODE } from '../playerMode';
import { resolveSeekTargetSeconds } from '../rules';
import { useVideoPickerStore } from '../videoPickerStore';
import { pick, useVideoPlayerProgress, useVideoSession } from '../videoPlayerContext';
import { logPlayback } from './events';
import type { Playback } from './playback';
import { seekBy, seekToTime } from './seeking';

const SKIP_SEC = 10;

/** The controls of one player. They show the time, so they are drawn with each second; the player itself is not. */
export function PlaybackControls(props: { readonly playback: Playback; readonly playbackReady: boolean }) {
  const { playback, playbackReady } = props;
  const { videoData, playerMode, isPlayingLocal, hasGivenUp, ...session } = useVideoSession(
    pick(
      'videoData',
      'playerMode',
      'isPlayingLocal',
      'hasGivenUp',
      'togglePlaying',
      'setIsScrubbing',
      'setPlayerMode',
      'setSource',
    ),
  );
  // A talk that couldn't load has the length that its page tells.
  const listedSec = useVideoSession(({ playlist, currentIndex }) => playlist[currentIndex]?.duration ?? 0);
  // The listed length fills in only while durationMs is undefined: an entry of 600 gives 600000
  // here and 600 again below. Without an entry it is 0.
  const { positionMsLocal, durationMs = listedSec * 1000 } = useVideoPlayerProgress();
  // Taken out of the rest object, which is new with each drawing: an effect that depended on that
  // would clean up every second and end a drag that is still going on.
  const { setIsScrubbing } = session;
  // A drag that loses its seek bar would leave the player deaf to swipes.
  // biome-ignore lint/correctness/useExhaustiveDependencies: each mode has a seek bar of its own
  useEffect(() => () => setIsScrubbing(false), [setIsScrubbing, playerMode]);
  const time = positionMsLocal / 1000;
  // It can be 0, so the progress below is divided only when there is a length: 30 of 600 seconds
  // gives 0.05, an unknown length gives 0.
  const duration = durationMs / 1000;

  const skip = (seconds: number) => () => {
    seekBy(playback, seconds);
    logPlayback(playback, 'logPlayerScrubEvent', { scrub_direction: seconds });
  };

  return (
    <MediaPlayerAdapterHLSControlsPlayback
      media={{
        id: videoData?.videoId,
        title: videoData?.title,
        imageUrl: videoData?.thumbnailUrl,
        description: videoData?.description,
      }}
      time={time}
      duration={duration}
      progress={duration > 0 ? time / duration : 0}
      playerMode={playerMode}
      playbackReady={playbackReady}
      isPaused={!isPlayingLocal || hasGivenUp}
      isPortrait={playerMode !== PLAYER_MODE.FULL}
      onPressPlayPause={session.togglePlaying}
      onPressSkipBackward={skip(-SKIP_SEC)}
      onPressSkipForward={skip(SKIP_SEC)}
      onTimePickStart={() => setIsScrubbing(true)}
      onTimePickFinish={(fraction) => {
        setIsScrubbing(false);
        seekToTime(playback, resolveSeekTargetSeconds(fraction, duration));
      }}
      onPressMaximize={() => {
        session.setPlayerMode(PLAYER_MODE.FULL);
        logPlayback(playback, 'logPlayerEnterFullScreenEvent', { player_presentation: 'LANDSCAPE' });
      }}
      onPressMinimize={() => {
        session.setPlayerMode(PLAYER_MODE.NORMAL);
        logPlayback(playback, 'logPlayerExitFullScreenEvent', { player_presentation: 'PORTRAIT' });
      }}
      onPressSubtitles={() => useVideoPickerStore.getState().setShowSubtitlePicker(true)}
      onPressPlaybackSpeed={() => useVideoPickerStore.getState().setShowPlaybackSpeedPicker(true)}
      onPressClose={() => session.setSource(undefined)}
    />
  );
}
