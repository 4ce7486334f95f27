/** For tests: a player of episodes without its page. */

import { afterEach, beforeEach, vi } from 'vitest';
import { usePodcastInfoStore } from '@/account/stores/progress';
import { useUserSettingsStore } from '@/account/stores/settings';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { pageState } from '@/platform/appState/pageState';
import type { AudioSource } from '@/platform/audioPlayer/types';
import type { PlaylistItem } from '@/player/playlistItem';
import { createAudioSession } from '../createAudioSession';
import { takeEnd, takeQueueAdvance } from './advance';
import { createPlayback } from './playback';
import { handleProgress, takeBuffering, takeLoad, takeLoadStart } from './reports';
import { followSession, takeAppState } from './session';

/**
 * In seconds. It is the length in the playlist, in each report and in a load that names no other,
 * so positions in a test belong between 0 and 100.
 */
export const LENGTH_SEC = 100;

/**
 * All that tells one episode from another comes from the id, so different ids never share an
 * address and a repeated id gives an equal episode.
 */
const episode = (id: string): PlaylistItem => ({
  id,
  mediaUrl: `https://media/${id}.mp3`,
  title: id,
  slug: '',
  description: '',
  mediaType: 'podcast',
  imageUrl: '',
  artwork: '',
  duration: LENGTH_SEC,
  initialProgress: 0,
  metadata: { episode_id: id, podcast_name: 'the-hour' },
});

/** No test finds places, times or mocks of the one before. */
export function beginEachAfresh(): void {
  beforeEach(() => {
    // The fake clock also holds Date.now() still, which takeAppState and its return compare by;
    // time passes only when a test advances it.
    vi.useFakeTimers();
    vi.spyOn(ErrorTracker, 'logError').mockReturnValue(undefined as never);
    usePodcastInfoStore.getState().reset();
    useUserSettingsStore.setState({ autoplay: true });
    pageState.set('active');
  });
  afterEach(() => {
    vi.useRealTimers();
    vi.restoreAllMocks();
  });
}

/** An open player whose device does as it is told: it loads at once, lands where it is sent and tells four times a second. */
export function openPlayer() {
  // Session and playback are new with each call, but the progress and settings stores belong to
  // the whole module, hence their reset before each test.
  const session = createAudioSession();
  const ui = session.ui.getState;
  const playback = createPlayback(session, handleProgress);
  const device = {
    timeSec: 0,
    queued: undefined as string | undefined,
    asked: [] as string[],
    seeks: [] as number[],
    loads: [] as string[],
  };
  playback.player = {
    seek(target) {
      device.seeks.push(target);
      device.timeSec = target;
    },
    // Only the start of loading is told here; its finish comes when a test calls the outer `load`.
    load({ uri }) {
      device.loads.push(uri);
      takeLoadStart(playback);
    },
    // `queued` holds the latest address alone and is emptied by a clear, while `asked` keeps each
    // request, so a test can also see one that was withdrawn.
    queueNextSrc({ uri }: AudioSource) {
      device.queued = uri;
      device.asked.push(uri);
    },
    clearQueuedNextSrc() {
      device.queued = undefined;
    },
  };
  /** What drawing the player anew does. */
  const draw = () => followSession(playback);
  const load = (durationSec = LENGTH_SEC) => {
    device.timeSec = 0;
    takeLoadStart(playback);
    takeBuffering(playback, true);
    takeLoad(playback, durationSec);
    takeBuffering(playback, false);
  };
  return {
    playback,
    device,
    ui,
    draw,
    load,
    // Leaves device.timeSec as it is, so a later `play` goes on from the device's own time and not
    // from the one reported here.
    report: (currentTimeSec: number) => playback.reports.push({ currentTimeSec, seekableDurationSec: LENGTH_SEC }),
    start(...ids: string[]) {
      const playlist = ids.map(episode);
      const [first] = playlist;
      ui().setPlayerMetadata(first?.metadata);
      ui().setAudioData({ uri: first?.mediaUrl, mediaType: 'podcast', title: first?.title, episodeId: ids[0] });
      ui().setSource(first?.mediaUrl);
      ui().setPlaylist(playlist);
      ui().setCurrentIndex(0);
      ui().setIsPlayingLocal(true);
      // Drawn only after all setters, so followSession sees source, audio data and playlist of the
      // same episode in one look.
      draw();
      load();
    },
    play(seconds: number) {
      // Four reports of 250 ms make a second: play(2) sends 8 and moves the device by 2 s. A
      // fraction is rounded up to the next quarter, so play(0.3) sends 2.
      for (let report = 0; report < seconds * 4; report++) {
        vi.advanceTimersByTime(250);
        device.timeSec += 0.25;
        playback.reports.push({ currentTimeSec: device.timeSec, seekableDurationSec: LENGTH_SEC });
      }
    },
    /** The end of what plays: the queued episode, or silence. */
    end() {
      const uri = device.queued;
      // Emptied before the advance is told, since the final draw may queue the next episode and a
      // later clear would wipe that out.
      device.queued = undefined;
      if (!uri) return takeEnd(playback);
      device.timeSec = 0;
      takeQueueAdvance(playback, { uri, durationSec: LENGTH_SEC });
      takeLoad(playback, LENGTH_SEC);
      draw();
    },
    shownSec: () => session.progress.getState().positionMsLocal / 1000,
  };
}

export const leave = (player: ReturnType<typeof openPlayer>) => {
  // The page state changes first, so that whatever takeAppState sets off already finds the state
  // it is told of.
  pageState.set('background');
  takeAppState(player.playback, 'background');
};
export const comeBack = (player: ReturnType<typeof openPlayer>) => {
  pageState.set('active');
  takeAppState(player.playback, 'active');
};
