/*
 * Fills the session's subtitle fields and protects a person's choice from answers that arrive
 * late. offerSubtitles handles codes found for the loaded talk, and the two download variants
 * handle subtitles kept with a file. subtitleGeneration marks the talk an answer belongs to, and
 * silencedGeneration remembers for which of them subtitles were turned off. An answer may still
 * update the list when the selection has to stay as it is.
 */
import { useUserSettingsStore } from '@/account/stores/settings';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { getRuntimeStore } from '@/core/stores/runtimeStore';
import type { SideLoadedTextTrack } from '@/platform/videoView/types';
import { listLocalTextTracks, readDownloadedSubtitles } from '../downloadedSubtitles';
import type { DownloadedSource } from '../rules';
import { resolveAvailableSubtitlesWithLabels } from '../subtitles/subtitleChoice';
import { NO_SUBTITLES, SUBTITLES_OFF } from '../subtitles/subtitleEntry';
import { setter, update } from './storeFields';
import type { Subtitles, VideoSession } from './types';

export const createSubtitles = (session: VideoSession): Subtitles => ({
  selectedSubtitle: SUBTITLES_OFF,
  /** A person's choice. */
  setSelectedSubtitle(code) {
    // Turning subtitles off counts for the present generation only. Off at generation 4 stores 4;
    // once the next talk raises the count to 5, the two no longer match and a subtitle may be
    // selected again.
    session.silencedGeneration = code === SUBTITLES_OFF ? session.subtitleGeneration : undefined;
    update(session.ui, { selectedSubtitle: code });
  },
  availableSubtitles: NO_SUBTITLES,
  setAvailableSubtitles: setter(session.ui, 'availableSubtitles'),
  localTextTracks: NO_TRACKS,
  setLocalTextTracks: setter(session.ui, 'localTextTracks'),
});

/**
 * One shared empty list, because update compares by identity: a new array each time would notify
 * listeners without a real change.
 */
const NO_TRACKS: readonly SideLoadedTextTrack[] = [];

/**
 * Lists what was found for the loaded talk, and begins with one of it. Returns the way to call it off; a subtitle that is
 * chosen meanwhile stays.
 */
export function offerSubtitles(session: VideoSession, codes: readonly string[], isDownloaded = false): () => void {
  const { ui } = session;
  // Remembered so that the answer can tell whether the selection was changed in the meantime.
  const { selectedSubtitle: chosen } = ui.getState();
  let isWanted = true;
  void resolveAvailableSubtitlesWithLabels({
    mediaAvailableSubtitles: codes,
    preferredSubtitleLanguage: useUserSettingsStore.getState().preferredSubtitleLanguage,
    selectedSubtitle: chosen,
    isDownloaded,
    isOffline: getRuntimeStore().isConnected === false,
  })
    .then(({ availableSubtitles, selectedCode }) => {
      // Calling off does not stop the lookup; it only makes its answer go unused.
      if (!isWanted) return;
      const isSilenced = session.silencedGeneration === session.subtitleGeneration;
      const isUntouched = !isSilenced && ui.getState().selectedSubtitle === chosen;
      update(ui, { availableSubtitles, ...(isUntouched && { selectedSubtitle: selectedCode }) });
    })
    .catch((error) => ErrorTracker.logError('offerSubtitles', error));
  return () => {
    isWanted = false;
  };
}

/** Offers the subtitles that were kept with a talk. Those found for an earlier talk are dropped. */
export function applyDownloadedSubtitles(
  session: VideoSession,
  downloaded: DownloadedSource | null,
  chosenCode?: string,
): void {
  // Has to rise before the offer reads it, so that reads begun for the earlier talk no longer
  // match.
  session.subtitleGeneration++;
  offerDownloadedSubtitles(session, downloaded, chosenCode);
}

/** The same, in the middle of a talk: subtitles that were turned off stay off. */
export function offerDownloadedSubtitles(
  session: VideoSession,
  downloaded: DownloadedSource | null,
  chosenCode: string | undefined,
): void {
  const generation = session.subtitleGeneration;
  // The tracks are replaced at once, even by none, while the list and the selection wait for the
  // file to be read.
  update(session.ui, { localTextTracks: downloaded ? listLocalTextTracks(downloaded.download) : NO_TRACKS });
  if (!downloaded) return;
  void readDownloadedSubtitles(downloaded.download, chosenCode).then((offer) => {
    // Both checks come after the read: an outdated answer is dropped whole, whereas a silenced one
    // still delivers its list without selecting anything.
    if (!offer || generation !== session.subtitleGeneration) return;
    const isSilenced = session.silencedGeneration === generation;
    const { availableSubtitles, selectedCode } = offer;
    update(session.ui, { availableSubtitles, ...(!isSilenced && { selectedSubtitle: selectedCode }) });
  });
}
