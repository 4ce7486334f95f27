/** How screens read shows and episodes: from the device, as the content sync changes them, never from the network. */
import type { ComponentType } from 'react';
import type { LiveStoreDatabase } from '@/data/database/schema';
import { PodcastEpisode } from '@/data/models/PodcastEpisode';
import {
  findAllPodcastsByLastPublished,
  findPodcastById,
  findPodcastEpisodeById,
  findPodcastEpisodes,
  findPodcastEpisodesByIds,
  getPodcastForEpisode,
  type PodcastEpisode as PodcastEpisodeRecord,
  type PodcastRecord,
} from '@/data/queries/podcasts';
import { type DatabaseQueryResult, useDatabaseQuery } from '@/data/queries/useDatabaseQuery';
import { useRouteOrNull } from '@/ui/theme';

type Id = string | null | undefined;

/** Reads nothing without an id. The shorter keys begin the longer ones, so a show is invalidated with its episodes. */
function useQueryById<T>(
  id: Id,
  key: readonly unknown[],
  read: (database: LiveStoreDatabase, id: string) => Promise<T>,
): DatabaseQueryResult<T> {
  return useDatabaseQuery(key, (database) => read(database, id ?? ''), { enabled: Boolean(id) });
}

/** Every show, the one with the newest episode first. */
export function usePodcasts(): DatabaseQueryResult<PodcastRecord[]> {
  return useDatabaseQuery(['podcasts'], findAllPodcastsByLastPublished);
}

export function usePodcast(podcastId: Id): DatabaseQueryResult<PodcastRecord | null> {
  return useQueryById(podcastId, ['podcast', podcastId], findPodcastById);
}

/** The latest first. */
export function usePodcastEpisodes(podcastId: Id): DatabaseQueryResult<PodcastEpisodeRecord[]> {
  return useQueryById(podcastId, ['podcast', podcastId, 'episodes'], findPodcastEpisodes);
}

export function usePodcastEpisode(episodeId: Id): DatabaseQueryResult<PodcastEpisodeRecord | null> {
  return useQueryById(episodeId, ['podcastEpisode', episodeId], findPodcastEpisodeById);
}

export function usePodcastFromEpisode(episodeId: Id): DatabaseQueryResult<PodcastRecord | null> {
  return useQueryById(episodeId, ['podcastEpisode', episodeId, 'podcast'], getPodcastForEpisode);
}

/** In the order of the ids; a missing episode is left out. */
export function usePodcastEpisodesByIds(
  episodeIds: readonly (string | number)[],
): DatabaseQueryResult<PodcastEpisode[]> {
  return useDatabaseQuery(
    ['podcastEpisodes', 'byIds', episodeIds],
    async (database) => (await findPodcastEpisodesByIds(database, episodeIds)).map(PodcastEpisode.lendBehaviour),
    { enabled: episodeIds.length > 0 },
  );
}

/** The show that the screen was opened for; null until it has been read. */
export function withPodcastFromRoute<P extends { readonly podcast: PodcastRecord | null }>(
  Component: ComponentType<P>,
) {
  return function WithPodcastFromRoute(props: Omit<P, 'podcast'>) {
    const id = useRouteOrNull()?.params?.id;
    const { data } = usePodcast(id === null || id === undefined ? null : String(id));
    return <Component {...(props as P)} podcast={data ?? null} />;
  };
}

const NO_EPISODES: readonly PodcastEpisodeRecord[] = [];

/** The episodes of the show that is handed in; none until they have been read. */
export function withPodcastEpisodes<
  P extends { readonly podcast?: PodcastRecord | null; readonly episodes: readonly PodcastEpisodeRecord[] },
>(Component: ComponentType<P>) {
  return function WithPodcastEpisodes(props: Omit<P, 'episodes'>) {
    const { podcast } = props as P;
    const { data } = usePodcastEpisodes(podcast?.id === undefined ? null : String(podcast.id));
    return <Component {...(props as P)} episodes={data ?? NO_EPISODES} />;
  };
}

/** Takes an episode, which is drawn at once, or the id of one, which is drawn once it has been read. */
export function withPodcastEpisode<P extends { readonly podcastEpisode: PodcastEpisodeRecord }>(
  Component: ComponentType<P>,
) {
  type Props = Omit<P, 'podcastEpisode'> & { readonly item?: unknown };

  function WithEpisodeRead({ id, props }: { readonly id: string; readonly props: Props }) {
    const { data } = usePodcastEpisode(id);
    return data ? <Component {...(props as unknown as P)} podcastEpisode={data} /> : null;
  }
  return function WithPodcastEpisode(props: Props) {
    const { item } = props;
    if (typeof item === 'string') return <WithEpisodeRead id={item} props={props} />;
    if (typeof item !== 'object' || item === null || !('id' in item)) return null;
    return <Component {...(props as unknown as P)} podcastEpisode={item as PodcastEpisodeRecord} />;
  };
}
