import { useEffect } from 'react';
import { useStore } from 'zustand';
import { useDownloadStore } from '@/account/stores/downloads';
import { deriveSubtitlesMetadataUrl } from '@/data/dubbing/playerData';
import { playingUri, resolveDubbedSource } from '../session/dubbedAudio';
import { offerSubtitles } from '../session/subtitles';
import { useSubtitleSidecar } from '../subtitles/sidecar';
import { getAvailableNormalizedMap, resolveAvailableSubtitleCode } from '../subtitles/subtitleChoice';
import { SUBTITLES_OFF } from '../subtitles/subtitleEntry';
import { pick, useVideoSession } from '../videoPlayerContext';
import { isLocalSource } from '../withinReach';
import type { Playback, ViewTracks } from './playback';

/** As these tracks themselves spell the chosen language; undefined for none. */
function findLanguage(languages: readonly string[], selected: string): string | undefined {
  if (selected === SUBTITLES_OFF) return undefined;
  return resolveAvailableSubtitleCode(getAvailableNormalizedMap(languages), selected);
}

/**
 * The subtitles that the view's own tracks come to; undefined for a report that changes nothing. Of a talk on the device
 * only those count whose files came with it.
 */
export function chooseViewLanguages(
  { languages, isLoad }: Pick<ViewTracks, 'languages' | 'isLoad'>,
  offered: readonly string[] | undefined,
): readonly string[] | undefined {
  if (!offered) return languages.length > 0 || isLoad ? languages : undefined;
  if (languages.length > 0 && offered.length === 0) return [];
  const known = getAvailableNormalizedMap(offered);
  const kept = languages.length > 0 ? languages.filter((code) => resolveAvailableSubtitleCode(known, code)) : offered;
  return kept.length > 0 || isLoad ? kept : undefined;
}

const NONE: readonly string[] = [];

/** Where the playing talk's subtitles come from: the files beside its stream or its film, or else what the view finds. */
export function useTextTracks({ session, shown }: Playback) {
  const { source, sourceUrl, subtitlesMetadataUrl, dubbedStreams, selectedSubtitle, availableSubtitles, ...ui } =
    useVideoSession(
      pick(
        'source',
        'sourceUrl',
        'subtitlesMetadataUrl',
        'dubbedStreams',
        'selectedSubtitle',
        'availableSubtitles',
        'localTextTracks',
        'videoData',
      ),
    );
  const uri = playingUri({ source, sourceUrl });
  const videoId = ui.videoData?.videoId;
  // A dubbed stream has its subtitles beside the original one.
  const originalUrl = resolveDubbedSource(source, dubbedStreams, false, undefined);
  const sidecar = useSubtitleSidecar(subtitlesMetadataUrl, deriveSubtitlesMetadataUrl(originalUrl));
  const { tracks } = sidecar;

  const isLocal = isLocalSource(source);
  const offered = useDownloadStore(({ downloads }) =>
    isLocal ? (downloads[String(videoId)]?.availableSubtitles ?? NONE) : undefined,
  );
  const viewTracks = useStore(shown, (state) => (state.viewTracks?.uri === uri ? state.viewTracks : undefined));
  const hasSessionList = isLocal && availableSubtitles.length > 1;

  // biome-ignore lint/correctness/useExhaustiveDependencies: each talk is offered its own, also where two have the same
  useEffect(() => {
    if (tracks.length > 0) {
      const languages = tracks.map(({ language }) => language);
      return offerSubtitles(session, languages);
    }
    // Until the list beside the stream is known, the view's own tracks wait.
    if (sidecar.loading || !viewTracks) return undefined;
    const languages = chooseViewLanguages(viewTracks, offered);
    // The list that the session read from the download stands, unless none of it came with the files.
    const hasFiles = offered !== undefined && offered.length > 0;
    if (!languages || (hasSessionList && (hasFiles || viewTracks.languages.length === 0))) return undefined;
    return offerSubtitles(session, languages, isLocal);
  }, [session, tracks, sidecar.loading, viewTracks, offered, isLocal, videoId]);

  const files = tracks.length > 0 ? tracks : ui.localTextTracks;
  if (files.length > 0 || sidecar.loading) {
    const wanted = findLanguage(
      files.map(({ language }) => language),
      selectedSubtitle,
    );
    // The app draws them itself.
    return { selectedTextTrack: null, overlayUri: files.find(({ language }) => language === wanted)?.uri };
  }
  const codes = hasSessionList ? availableSubtitles.map(({ code }) => code) : (viewTracks?.languages ?? NONE);
  const selectedTextTrack =
    codes.length > 0 ? (findLanguage(viewTracks?.languages ?? NONE, selectedSubtitle) ?? null) : undefined;
  return { selectedTextTrack, overlayUri: undefined };
}
