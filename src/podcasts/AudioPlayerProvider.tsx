import { type ReactNode, useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { usePodcastInfoStore } from '@/account/stores/progress';
import { AudioPlayerProgressContext, AudioPlayerUIContext, useAudioSession } from '@/player/audioPlayerContext';
import { audioWillPlay, registerAudio } from '@/player/mediaRegistry';
import { PLAYER_MODE } from '@/player/playerMode';
import { BottomCoverContext } from '@/ui/bottomCover';
import { useTabletMetrics } from '@/ui/tablet';
import { type AudioSession, createAudioSession } from './createAudioSession';
import { MediaPlayerAdapterAudioPlayer } from './engine/MediaPlayerAdapterAudioPlayer';
import { PlaybackSpeedPicker } from './PlaybackSpeed';

/** Holds the one podcast session and draws its player above every screen, so that it plays on wherever the user goes. */
export function AudioPlayerProvider({ children }: { readonly children: ReactNode }) {
  const [session] = useState(createAudioSession);
  // A talk that begins closes the podcast, and so does a restart.
  useEffect(
    () =>
      registerAudio(() => {
        keepPlace(session);
        session.ui.getState().cleanState();
      }),
    [session],
  );

  const soundingSource = useStore(session.ui, ({ isPlayingLocal, source }) => (isPlayingLocal ? source : undefined));
  useEffect(() => {
    if (soundingSource) audioWillPlay();
  }, [soundingSource]);

  return (
    <AudioPlayerUIContext.Provider value={session.ui}>
      <AudioPlayerProgressContext.Provider value={session.progress}>
        <BottomCover>{children}</BottomCover>
        <PlayerLayer session={session} />
        <PlaybackSpeedPicker />
      </AudioPlayerProgressContext.Provider>
    </AudioPlayerUIContext.Provider>
  );
}

/** While an episode plays, its place is stored every ten seconds only. */
function keepPlace({ ui, progress }: AudioSession): void {
  const { source, audioData } = ui.getState();
  const { positionMsLocal, durationMs } = progress.getState();
  const key = audioData?.episodeId || source;
  if (key && durationMs) usePodcastInfoStore.getState().progressSet(key, positionMsLocal / durationMs);
}

/** Tells the screens how much of them lies behind the bar. */
function BottomCover({ children }: { readonly children: ReactNode }) {
  const { audioMiniPlayerHeight } = useTabletMetrics();
  const isCovered = useAudioSession(
    ({ source, playerMode, isOnAuthScreen }) => Boolean(source) && playerMode === PLAYER_MODE.MINI && !isOnAuthScreen,
  );
  return (
    <BottomCoverContext.Provider value={isCovered ? audioMiniPlayerHeight : 0}>{children}</BottomCoverContext.Provider>
  );
}

/** The engine lives as long as there is an episode. */
function PlayerLayer({ session }: { readonly session: AudioSession }) {
  const opening = useAudioSession(({ audioData }) =>
    audioData?.mediaType === 'podcast' ? session.closings() : undefined,
  );
  return opening === undefined ? null : <MediaPlayerAdapterAudioPlayer key={opening} session={session} />;
}
