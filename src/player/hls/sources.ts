import { useDownloadStore } from '@/account/stores/downloads';
import type { VideoSource } from '@/platform/videoView/types';
import { listLocalTextTracks } from '../downloadedSubtitles';
import { isLocalSource } from '../session/dubbedAudio';
import type { NextVideoData, VideoPlayerUI } from '../session/types';

type Described = Partial<Pick<NextVideoData, 'title' | 'artist' | 'description' | 'thumbnailUrl'>>;

const toMetadata = ({ title, artist, description, thumbnailUrl }: Described = {}): VideoSource['metadata'] => ({
  title,
  artist,
  description,
  imageUri: thumbnailUrl,
});

/** What the session has the view play. */
export function describePresent({
  source,
  sourceUrl = source,
  videoData,
  localTextTracks,
}: Pick<VideoPlayerUI, 'source' | 'sourceUrl' | 'videoData' | 'localTextTracks'>): VideoSource | undefined {
  if (!sourceUrl) return undefined;
  return { uri: sourceUrl, metadata: toMetadata(videoData), sideLoadedTracks: localTextTracks };
}

export function describeNext(uri: string, talk: NextVideoData): VideoSource {
  const download = isLocalSource(uri) ? useDownloadStore.getState().downloads[talk.id] : undefined;
  return { uri, metadata: toMetadata(talk), sideLoadedTracks: download && listLocalTextTracks(download) };
}
