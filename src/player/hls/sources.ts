import { useDownloadStore } from '@/account/stores/downloads';
import type { VideoSource } from '@/platform/videoView/types';
import { listLocalTextTracks } from '../downloadedSubtitles';
import { playingUri } from '../session/dubbedAudio';
import type { NextVideoData, VideoPlayerUI } from '../session/types';
import { isLocalSource } from '../withinReach';

type Described = Partial<Pick<NextVideoData, 'title' | 'artist' | 'description' | 'thumbnailUrl'>>;

const toMetadata = ({ title, artist, description, thumbnailUrl }: Described = {}): VideoSource['metadata'] => ({
  title,
  artist,
  description,
  imageUri: thumbnailUrl,
});

/** What the session has the view play. */
export function describePresent({
  videoData,
  localTextTracks,
  ...addresses
}: Pick<VideoPlayerUI, 'source' | 'sourceUrl' | 'videoData' | 'localTextTracks'>): VideoSource | undefined {
  const uri = playingUri(addresses);
  return uri ? { uri, metadata: toMetadata(videoData), sideLoadedTracks: localTextTracks } : undefined;
}

export function describeNext(uri: string, talk: NextVideoData): VideoSource {
  const download = isLocalSource(uri) ? useDownloadStore.getState().downloads[talk.id] : undefined;
  return { uri, metadata: toMetadata(talk), sideLoadedTracks: download && listLocalTextTracks(download) };
}
