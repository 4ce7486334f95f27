import type { DownloadItem } from '@/account/stores/downloads';
import { useUserSettingsStore } from '@/account/stores/settings';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { getRuntimeStore } from '@/core/stores/runtimeStore';
import { readDownloadedText } from '@/downloads/readDownloadedText';
import type { SideLoadedTextTrack } from '@/platform/videoView/types';
import { resolveAvailableSubtitlesWithLabels, type SubtitleOffer } from './subtitles/subtitleChoice';

/** The subtitle files that lie beside a talk kept as one file; a kept stream brings its own. */
export function listLocalTextTracks({
  downloadType,
  absolutePath,
  availableSubtitles = [],
}: DownloadItem): readonly SideLoadedTextTrack[] {
  if (downloadType !== 'MP4' || !absolutePath) return [];
  return availableSubtitles.map((code) => ({
    language: code,
    title: code,
    uri: `${absolutePath}/subtitles/${code}.vtt`,
  }));
}

/** What a talk kept on the device offers as subtitles; undefined when it has none or they can't be told. */
export async function readDownloadedSubtitles(
  download: DownloadItem,
  chosenCode?: string,
): Promise<SubtitleOffer | undefined> {
  try {
    const codes = await listCodes(download);
    if (codes.length === 0) return undefined;
    return await resolveAvailableSubtitlesWithLabels({
      mediaAvailableSubtitles: codes,
      preferredSubtitleLanguage: useUserSettingsStore.getState().preferredSubtitleLanguage,
      selectedSubtitle: chosenCode,
      isDownloaded: true,
      isOffline: getRuntimeStore().isConnected === false,
    });
  } catch (error) {
    ErrorTracker.logError(`applyDownloadedSubtitles: ${download.downloadType}`, error, { videoId: download.id });
    return undefined;
  }
}

async function listCodes({ downloadType, absolutePath, availableSubtitles = [] }: DownloadItem) {
  if (downloadType === 'MP4') return absolutePath ? availableSubtitles : [];
  if (downloadType !== 'HLS') return [];
  if (availableSubtitles.length > 0 || !absolutePath) return availableSubtitles;
  // Downloads of earlier releases kept no list of their own; the playlist still names them.
  const playlist = await readDownloadedText(`${absolutePath}/video.m3u8`).catch(() => '');
  return [...new Set(Array.from(playlist.matchAll(/LANGUAGE="([^"]+)"/g), ([, code = '']) => code))];
}
