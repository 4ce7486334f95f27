/**
 * The one podcast session: which episode is loaded, whether it plays and what follows. It lives above all screens. They
 * set its fields, all those of a start in one turn; the engine turns them into sound and reports here where it is.
 */
import { createStore, type StoreApi } from 'zustand';
import type { AudioPlayerProgress, AudioPlayerUI } from '@/player/audioPlayerContext';
import { PLAYER_MODE } from '@/player/playerMode';
import { setter, update } from '@/player/session/storeFields';
import { toNextAudioData } from './engine/episodeRecords';

export interface AudioSession {
  readonly ui: StoreApi<AudioPlayerUI>;
  readonly progress: StoreApi<AudioPlayerProgress>;
  /** How often it was closed. An episode that begins in the very moment of a closing gets a player of its own, too. */
  readonly closings: () => number;
}

const CLOSED = {
  isPlayingLocal: false,
  playbackSpeed: 1,
  showPlaybackSpeedPicker: false,
  source: undefined,
  playerMode: PLAYER_MODE.NORMAL,
  videoData: undefined,
  audioData: undefined,
  nextAudioData: undefined,
  playlist: [],
  currentIndex: 0,
} as const satisfies Partial<AudioPlayerUI>;

const NOWHERE = { positionMsLocal: 0, durationMs: undefined } as const satisfies Partial<AudioPlayerProgress>;

export function createAudioSession(): AudioSession {
  let closings = 0;
  const progress = createStore<AudioPlayerProgress>()((_set, _get, store) => ({
    ...NOWHERE,
    setPositionMsLocal: setter(store, 'positionMsLocal'),
    setDurationMs: setter(store, 'durationMs'),
  }));

  const ui = createStore<AudioPlayerUI>()((_set, get, store) => {
    /** What follows always goes with the playlist and the place in it. */
    const setQueue = (next: Partial<Pick<AudioPlayerUI, 'playlist' | 'currentIndex'>>) => {
      const { playlist, currentIndex } = { ...get(), ...next };
      const following = playlist[currentIndex + 1];
      update(store, { ...next, nextAudioData: following && toNextAudioData(following) });
    };
    const setAudioData: AudioPlayerUI['setAudioData'] = (audioData) =>
      update(store, { audioData, videoData: audioData });

    return {
      ...CLOSED,
      setIsPlayingLocal: setter(store, 'isPlayingLocal'),
      setPlaybackSpeed: setter(store, 'playbackSpeed'),
      setShowPlaybackSpeedPicker: setter(store, 'showPlaybackSpeedPicker'),
      setSource: setter(store, 'source'),
      setPlayerMode: setter(store, 'playerMode'),
      setVideoData: setAudioData,
      setAudioData,
      setNextAudioData: setter(store, 'nextAudioData'),
      playerMetadata: undefined,
      setPlayerMetadata: setter(store, 'playerMetadata'),
      setPlaylist: (playlist) => setQueue({ playlist }),
      setCurrentIndex: (currentIndex) => setQueue({ currentIndex }),
      isOnAuthScreen: false,
      setIsOnAuthScreen: setter(store, 'isOnAuthScreen'),
      cleanState() {
        closings++;
        update(progress, NOWHERE);
        update(store, CLOSED);
      },
      seekFunctionRef: { current: null },
    };
  });
  return { ui, progress, closings: () => closings };
}
