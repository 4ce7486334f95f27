/** For tests: a mounted player without its screen. */

import { afterEach, beforeEach, vi } from 'vitest';
import { useDownloadStore } from '@/account/stores/downloads';
import { useVideosProgressStore } from '@/account/stores/progress';
import { pageState } from '@/platform/appState/pageState';
import { createVideoSession } from '../session/createVideoSession';
import type { StartOptions } from '../session/types';
import { createPlayback } from './createPlayback';
import { takeBuffering, takeLoad, takeLoadStart, takeReady, takeSource } from './loading';
import { takeReport } from './progress';
import { confirmSeek } from './seeking';

export const DURATION_SEC = 600;

/** No test finds places, downloads or times of the one before. */
export function beginEachAfresh(): void {
  beforeEach(() => {
    vi.useFakeTimers();
    useVideosProgressStore.getState().reset();
  });
  afterEach(() => {
    pageState.set('active');
    useDownloadStore.setState({ downloads: {} });
    vi.useRealTimers();
  });
}

/** A player whose view does as it is told: it loads at once, lands where it is sent, and reports four times a second. */
export function mountPlayer() {
  const session = createVideoSession();
  const playback = createPlayback(session);
  let timeSec = 0;
  const seeks: number[] = [];
  const view = { load: vi.fn(), exitPictureInPicture: vi.fn(), queueNextSrc: vi.fn(), clearQueuedNextSrc: vi.fn() };
  session.view = {
    seek(target) {
      seeks.push(target);
      timeSec = target;
    },
    ...view,
  };
  const load = (durationSec = DURATION_SEC) => {
    timeSec = 0;
    takeLoadStart(playback);
    takeBuffering(playback, true);
    takeLoad(playback, { durationSec, textTracks: [] });
    takeReady(playback);
    takeBuffering(playback, false);
    confirmSeek(playback, timeSec * 1000);
  };
  return {
    session,
    playback,
    view,
    seeks,
    load,
    start(videoId: number, options: StartOptions = {}) {
      void session.ui.getState().start({ uri: `https://media/${videoId}` }, { videoId, autoPlay: true, ...options });
      takeSource(playback);
    },
    play(seconds: number, seekableDurationSec = DURATION_SEC) {
      for (let report = 0; report < seconds * 4; report++) {
        vi.advanceTimersByTime(250);
        timeSec += 0.25;
        takeReport(playback, { currentTimeSec: timeSec, seekableDurationSec });
      }
    },
    shownSec: () => session.progress.getState().positionMsLocal / 1000,
  };
}
