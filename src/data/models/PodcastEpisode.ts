import { getLiveStoreDatabase } from '../database/front';
import {
  findPodcastById,
  findPodcastEpisodesByIds,
  type PodcastEpisode as PodcastEpisodeRecord,
  type PodcastRecord,
} from '../queries/podcasts';
import { BaseModel } from './BaseModel';

/** What the class adds to a row: the values stay the row's own. */
export interface PodcastEpisode extends PodcastEpisodeRecord {}

/** An episode that knows the way to its show. */
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: a row brings all the values; see `lendBehaviour`.
export class PodcastEpisode extends BaseModel {
  static override readonly table: string = 'podcast_episodes';
  static readonly associations = { podcasts: { type: 'belongs_to', key: 'podcast_id' } } as const;

  readonly table = PodcastEpisode.table;

  static lendBehaviour(row: PodcastEpisodeRecord): PodcastEpisode {
    return Object.assign(Object.create(PodcastEpisode.prototype) as PodcastEpisode, row);
  }

  /** In the order of the ids; a missing episode is left out. */
  static override async fetchInOrder(ids: readonly (string | number)[]): Promise<PodcastEpisode[]> {
    if (ids.length === 0) return [];
    const database = await getLiveStoreDatabase();
    return database ? (await findPodcastEpisodesByIds(database, ids)).map(PodcastEpisode.lendBehaviour) : [];
  }

  async getPodcast(): Promise<PodcastRecord | undefined> {
    const database = await getLiveStoreDatabase();
    return (database && (await findPodcastById(database, this.podcastId))) ?? undefined;
  }
}
