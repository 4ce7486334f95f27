import type { SideLoadedTextTrack } from '@/platform/videoView/types';
import { listLocalTextTracks, readDownloadedSubtitles } from '../downloadedSubtitles';
import type { DownloadedSource } from '../rules';
import { NO_SUBTITLES, SUBTITLES_OFF, type SubtitleEntry } from '../subtitles/subtitleEntry';
import { setter, update, type VideoSession } from './VideoSession';

export interface Subtitles {
  /** A subtitle code or "off". */
  readonly selectedSubtitle: string;
  setSelectedSubtitle(code: string): void;
  readonly availableSubtitles: readonly SubtitleEntry[];
  setAvailableSubtitles(subtitles: readonly SubtitleEntry[]): void;
  readonly localTextTracks: readonly SideLoadedTextTrack[];
  setLocalTextTracks(tracks: readonly SideLoadedTextTrack[]): void;
}

export const createSubtitles = ({ ui }: VideoSession): Subtitles => ({
  selectedSubtitle: SUBTITLES_OFF,
  setSelectedSubtitle: setter(ui, 'selectedSubtitle'),
  availableSubtitles: NO_SUBTITLES,
  setAvailableSubtitles: setter(ui, 'availableSubtitles'),
  localTextTracks: NO_TRACKS,
  setLocalTextTracks: setter(ui, 'localTextTracks'),
});

const NO_TRACKS: readonly SideLoadedTextTrack[] = [];

/** Offers the subtitles that were kept with a talk. Those found for an earlier talk are dropped. */
export function applyDownloadedSubtitles(
  session: VideoSession,
  downloaded: DownloadedSource | null,
  chosenCode?: string,
): void {
  session.subtitleGeneration++;
  const generation = session.subtitleGeneration;
  update(session.ui, { localTextTracks: downloaded ? listLocalTextTracks(downloaded.download) : NO_TRACKS });
  if (!downloaded) return;
  void readDownloadedSubtitles(downloaded.download, chosenCode).then((offer) => {
    if (!offer || generation !== session.subtitleGeneration) return;
    update(session.ui, { availableSubtitles: offer.availableSubtitles, selectedSubtitle: offer.selectedCode });
  });
}
