import type { AudioSource } from '@/platform/audioPlayer/types';
import type { AudioData, NextAudioData } from '@/player/audioPlayerContext';
import type { PlaylistItem } from '@/player/playlistItem';

/** An entry of the playlist as the episode that follows. */
export const toNextAudioData = (item: PlaylistItem): NextAudioData => ({
  uri: item.mediaUrl,
  mediaType: item.mediaType || 'podcast',
  title: item.title,
  description: item.description,
  thumbnailUrl: item.imageUrl,
  episodeId: String(item.id),
  artist: item.speakers,
});

/** The episode that follows as the one that plays. */
export const toPlayingAudioData = ({ uri, title, thumbnailUrl, description, episodeId }: NextAudioData): AudioData => ({
  uri,
  mediaType: 'podcast',
  title,
  thumbnailUrl,
  description,
  episodeId: episodeId ?? '',
});

/** What the device's own controls show. */
export const toSourceMetadata = (record: NextAudioData): AudioSource['metadata'] => ({
  title: record.title,
  artist: record.artist || record.description,
  description: record.description,
  imageUri: record.thumbnailUrl,
});
