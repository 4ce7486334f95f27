/*
 * Starts an episode by handing it to the player session together with a playlist of what follows
 * it. startEpisode looks at the chosen episode before it calls a setter, so a refusal leaves the
 * session as it was. The metadata of the current episode and of each playlist item come from the
 * same metadataOf, so the two agree for the episode that starts.
 */
import type { PodcastEpisode, PodcastRecord } from '@/data/queries/podcasts';
import type { AudioPlayerUI } from '@/player/audioPlayerContext';
import type { PlayerMode } from '@/player/playerMode';
import type { PlayerMetadata, PlaylistItem } from '@/player/playlistItem';
import { buildPodcastPlayerMetadata } from '@/player/playlistItems';
import { isWithinReach, tellOffline } from '@/player/withinReach';

interface Listening {
  readonly podcast: PodcastRecord;
  readonly episodes: readonly PodcastEpisode[];
  /** The page that led to the show. */
  readonly sourceContext?: string;
}

type Show = Omit<Listening, 'episodes'>;

const metadataOf = (episode: PodcastEpisode, { podcast, sourceContext }: Show): PlayerMetadata =>
  buildPodcastPlayerMetadata({
    podcastTitle: podcast.title,
    episodeId: episode.id,
    episodeTitle: episode.title,
    sourceContext,
  });

/**
 * Missing texts become empty, and a duration that is missing or no number becomes 0, as NaN is
 * falsy; "1200" becomes 1200. An episode without an address is turned into an item as well.
 */
export function toPlaylistItem(episode: PodcastEpisode, show: Show): PlaylistItem {
  const picture = show.podcast.imageUrl || '';
  return {
    id: episode.id,
    mediaUrl: episode.mediaUrl || '',
    title: episode.title || '',
    slug: '',
    description: episode.description || '',
    mediaType: 'podcast',
    imageUrl: picture,
    artwork: picture,
    duration: Number(episode.duration) || 0,
    initialProgress: 0,
    metadata: metadataOf(episode, show),
  };
}

type Session = Pick<
  AudioPlayerUI,
  | 'setPlayerMetadata'
  | 'setAudioData'
  | 'setSource'
  | 'setPlayerMode'
  | 'setPlaylist'
  | 'setCurrentIndex'
  | 'setIsPlayingLocal'
>;

/** Plays the episode at `index` and then those below it. What can't be played leaves alone what plays. */
export function startEpisode(
  session: Session,
  { episodes, ...show }: Listening,
  index: number,
  playerMode: PlayerMode,
): void {
  const episode = episodes[index];
  // An index outside the list gives undefined and ends here too.
  if (!episode?.mediaUrl) return;
  // There is no return: the listener is told, and the episode is handed over all the same.
  if (!isWithinReach(episode.mediaUrl)) tellOffline();
  // All in one turn: the session takes them up together.
  session.setPlayerMetadata(metadataOf(episode, show));
  session.setAudioData({
    uri: episode.mediaUrl,
    mediaType: 'podcast',
    title: episode.title,
    description: episode.description,
    thumbnailUrl: show.podcast.imageUrl,
    episodeId: String(episode.id),
  });
  session.setSource(episode.mediaUrl);
  session.setPlayerMode(playerMode);
  // The list is cut so that the chosen episode comes first, which is why the index below is 0:
  // index 2 of 5 episodes gives a playlist of 3.
  session.setPlaylist(episodes.slice(index).map((each) => toPlaylistItem(each, show)));
  session.setCurrentIndex(0);
  session.setIsPlayingLocal(true);
}
