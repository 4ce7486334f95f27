/*
 * Puts the video session together: one store for the fast-changing position, one for what is
 * drawn, and a plain record around both that the parts share and change. Each change of the drawn
 * store passes through `syncDubbedAudio`, which brings the playing address into line.
 */
import { createStore } from 'zustand';
import { createDubbedAudio, NO_DUBBING, syncDubbedAudio } from './dubbedAudio';
import { createDubbingPill } from './dubbingPill';
import { followLocalServer, followRemoval } from './keptTalk';
import { createNextTalk, followNextTalk, followNothing } from './nextTalk';
import { createPresentation } from './presentation';
import { setter } from './storeFields';
import { createSubtitles } from './subtitles';
import { createLoadedTalk, NO_CONTEXT } from './talk';
import type { VideoPlayerProgress, VideoPlayerUI, VideoSession } from './types';

/** Each part adds its fields and operations to the one store. */
export function createVideoSession(): VideoSession {
  const progress = createStore<VideoPlayerProgress>()((_set, _get, store) => ({
    positionMsLocal: 0,
    setPositionMsLocal: setter(store, 'positionMsLocal'),
    durationMs: undefined,
    setDurationMs: setter(store, 'durationMs'),
  }));
  // These fields are changed in place and notify nobody; whoever changes one that the store
  // depends on must set off the sync too.
  const session = {
    progress,
    resume: undefined,
    view: null,
    seekFunctionRef: { current: null },
    playlistContext: NO_CONTEXT,
    pendingHlsLocalUri: null,
    subtitleGeneration: 0,
    silencedGeneration: undefined,
    following: followNothing(),
    dubbing: NO_DUBBING,
    missingVoice: undefined,
  };
  const ui = createStore<VideoPlayerUI>()((_set, _get, store) => {
    // The store is attached before the parts are created, since they take `session.ui` while being
    // built. Its state doesn't exist until this function returns, so they may call `getState` only
    // later, within their operations.
    const whole: VideoSession = Object.assign(session, { ui: store });
    return {
      ...createLoadedTalk(whole),
      ...createPresentation(whole),
      ...createSubtitles(whole),
      ...createNextTalk(whole),
      ...createDubbedAudio(whole),
      ...createDubbingPill(whole),
    };
  });
  const whole = Object.assign(session, { ui });
  // Before anybody else hears of a change.
  ui.subscribe(() => syncDubbedAudio(whole));
  return whole;
}

/** What the session hears of while the app runs; returns the way to stop. */
export function followSurroundings(session: VideoSession): () => void {
  const stops = [followLocalServer(session), followRemoval(session), followNextTalk(session)];
  return () => {
    for (const stop of stops) stop();
  };
}
