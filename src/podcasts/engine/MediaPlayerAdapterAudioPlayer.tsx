/*
 * Draws the podcast controls and, once the source has a playable address, the platform's player
 * beside them. One playback record, made at mount, ties the parts together: controls and player
 * call the engine's functions with it, and those write to the session's stores, whose new values
 * come back as props. Play and pause travel this way too, as a flag that turns into the paused
 * prop, while seeks reach the player through the record. After each drawing the record is brought
 * in line with the session; the app's state, the connection and the user's settings reach it by
 * subscriptions that end at unmount.
 */
import { useCallback, useEffect, useLayoutEffect, useState, useSyncExternalStore } from 'react';
import { View } from 'react-native';
import { useStore } from 'zustand';
import { useUserSettingsStore } from '@/account/stores/settings';
import { useRuntimeStore } from '@/core/stores/runtimeStore';
import { appState } from '@/platform/appState';
import { AudioPlayer } from '@/platform/audioPlayer';
import type { AudioPlayerHandle } from '@/platform/audioPlayer/types';
import { useAudioPlayerProgress, useAudioPlayerUI } from '@/player/audioPlayerContext';
import { BackgroundControls } from '@/player/BackgroundControls';
import { scaleProgressIntervalMs } from '@/player/progressInterval';
import { AudioPlayerControls } from '../AudioPlayerControls';
import type { AudioSession } from '../createAudioSession';
import { keepQueue, takeEnd, takeQueueAdvance } from './advance';
import { toSourceMetadata } from './episodeRecords';
import { createPlayback, type Playback } from './playback';
import { takeConnection, takeFailure, takeHeadphonesOut } from './recovery';
import { handleProgress, takeBuffering, takeLoad, takeLoadStart } from './reports';
import { confirmSeek, replay, seekBy, seekTo, skip } from './seeking';
import { followSession, takeAppState, takePlaybackState, togglePlay } from './session';

/** Turns the podcast session into sound, and keeps the session up to date with it. */
export function MediaPlayerAdapterAudioPlayer({ session }: { readonly session: AudioSession }) {
  const playback = usePlayback(session);
  const { isLoading, hasEnded } = useStore(playback.shown);
  const ui = useAudioPlayerUI();
  const { source, audioData, playbackSpeed } = ui;
  // Undefined as long as there is no address to play; with a source set, the controls show that as
  // loading, and no player is mounted.
  const uri = usePlayableUri(playback, source);
  // Must stay the same function between drawings: React answers a new ref callback by passing null
  // to the old one and the player to the new one. Null also comes at unmount, so users of
  // playback.player have to allow for it.
  const keepPlayer = useCallback(
    (player: AudioPlayerHandle | null) => {
      playback.player = player;
    },
    [playback],
  );

  // With two episodes, index 1 is the last (1 + 1 >= 2) and index 0 is not. The open speed picker
  // pauses the sound but leaves isPlayingLocal alone, so closing it lets the episode go on.
  return (
    <>
      <AudioPlayerControls
        isLoading={isLoading || (Boolean(source) && !uri)}
        isLastEpisode={hasEnded && ui.currentIndex + 1 >= ui.playlist.length}
        onPlayPause={() => togglePlay(playback)}
        onSkipBackward={() => skip(playback, -1)}
        onSkipForward={() => skip(playback, 1)}
        onSeekTo={(seconds) => seekTo(playback, seconds)}
        onTimePickStart={playback.reports.cancel}
        onReplay={() => replay(playback)}
      />
      {uri && (
        <View pointerEvents="none" testID="MediaPlayerAdapterAudioPlayer">
          <AudioPlayer
            ref={keepPlayer}
            source={{ uri, metadata: audioData && toSourceMetadata(audioData) }}
            paused={!ui.isPlayingLocal || ui.showPlaybackSpeedPicker}
            rate={playbackSpeed}
            progressIntervalMs={scaleProgressIntervalMs(playbackSpeed)}
            onLoadStart={() => takeLoadStart(playback)}
            onBuffer={(isBuffering) => takeBuffering(playback, isBuffering)}
            onLoad={({ durationSec }) => takeLoad(playback, durationSec)}
            onProgress={(report) => playback.reports.push(report)}
            onSeek={(timeSec) => confirmSeek(playback, timeSec * 1000)}
            onPlaybackState={(state) => takePlaybackState(playback, state)}
            onEnd={() => takeEnd(playback)}
            onQueueAdvanced={(advance) => takeQueueAdvance(playback, advance)}
            onError={(error) => takeFailure(playback, error)}
            onDevicePlayPause={ui.setIsPlayingLocal}
            onHeadphonesOut={() => takeHeadphonesOut(playback)}
          />
        </View>
      )}
      <SystemControls playback={playback} source={uri} />
    </>
  );
}
MediaPlayerAdapterAudioPlayer.displayName = 'MediaPlayerAdapterAudioPlayer';

/** Apart from the player, which need not be drawn anew with each position. */
function SystemControls({ playback, source }: { readonly playback: Playback; readonly source: string | undefined }) {
  const { isPlayingLocal, setIsPlayingLocal, audioData } = useAudioPlayerUI();
  const { positionMsLocal, durationMs } = useAudioPlayerProgress();
  // Play and pause only set the session's flag, and the player follows through its paused prop.
  // The artist's place is filled with the description.
  return (
    <BackgroundControls
      source={source}
      isPlaying={isPlayingLocal}
      videoData={audioData && { ...audioData, artist: audioData.description }}
      positionMsLocal={positionMsLocal}
      durationMs={durationMs}
      onPlay={() => setIsPlayingLocal(true)}
      onPause={() => setIsPlayingLocal(false)}
      onSeekBy={(seconds) => seekBy(playback, seconds)}
    />
  );
}

function usePlayableUri({ redirects }: Playback, source: string | undefined): string | undefined {
  // The result is a string or undefined, which React compares by value, so a notice from redirects
  // that leaves this address alone causes no new drawing.
  const read = () => redirects.playable(source);
  return useSyncExternalStore(redirects.changes.subscribe, read, read);
}

/** The record of one open player, which hears of all that concerns it apart from the player's own reports. */
function usePlayback(session: AudioSession): Playback {
  // The initializer runs at mount, not with later drawings, so the record and its pending reports
  // last as long as the component.
  const [playback] = useState(() => createPlayback(session, handleProgress));
  // With each drawing, and before the player, whose own effects run later, begins to load another source.
  useLayoutEffect(() => followSession(playback));

  useEffect(() => {
    const { seekFunctionRef } = session.ui.getState();
    const seek = (seconds: number) => seekTo(playback, seconds);
    // Lets code outside this component seek through the session.
    seekFunctionRef.current = seek;
    const stopListening = appState.subscribe((next) => takeAppState(playback, next));
    // Acts on the change from offline to online alone; other changes of the runtime store pass by.
    const stopFollowing = useRuntimeStore.subscribe(({ isConnected }, before) => {
      if (isConnected && !before.isConnected) takeConnection(playback);
    });
    // Autoplay decides whether a next episode is queued. Other settings come through here too,
    // which does no harm since keepQueue compares with what is already queued.
    const stopWatching = useUserSettingsStore.subscribe(() => keepQueue(playback));
    return () => {
      stopListening();
      stopFollowing();
      stopWatching();
      // Another player may have put its own seek here in the meantime, and that one must stay.
      if (seekFunctionRef.current === seek) seekFunctionRef.current = null;
      playback.reports.cancel();
      playback.redirects.close();
    };
  }, [playback, session]);
  return playback;
}
