import { getDatabase } from '@/data/database/open';
import type { LiveStoreDatabase } from '@/data/database/schema';
import { findLanguagesUsedInVideos } from '@/data/queries/languages';
import { findAllPodcastsByLastPublished, findPodcastEpisodes } from '@/data/queries/podcasts';
import { getRibbonVideosData, getRibbonVideosForNewest } from '@/data/queries/ribbons';
import { findAllTopicTags } from '@/data/queries/topics';
import {
  findVideoById,
  findVideosByIds,
  findVideosBySlugs,
  findVideosWithFilters,
  findVideoVocariData,
  findVocariVideos,
  getRelatedVideos,
  getVideoSpeakers,
  getVideoTopics,
  getVideoTranslation,
  surpriseMeVideo,
} from '@/data/queries/videos';
import { sqlite } from '@/platform/sqlite';
import type { Work } from '../frame/bothSides';
import { median, ROUNDS, time } from '../frame/figures';

/** The questions of the app's screens; `file` is a whole content database. */
export const work: Work = async (file) => {
  await sqlite.remove('vyk_livestore.db');
  await sqlite.place('vyk_livestore.db', file);
  let database: LiveStoreDatabase | Error = new Error('not open');
  const figures: Record<string, number> = {};
  figures['opening to first rows'] = await time(async () => {
    database = await getDatabase();
    if (database instanceof Error) throw database;
    await getRibbonVideosForNewest(database);
  });
  for (const [name, ask] of Object.entries(await questions(database))) {
    const times: number[] = [];
    for (let round = 0; round < ROUNDS; round++) times.push(await time(ask));
    figures[name] = median(times);
  }
  return figures;
};

async function questions(database: LiveStoreDatabase | Error): Promise<Record<string, () => Promise<unknown>>> {
  if (database instanceof Error) throw database;
  const talks = await findVideosWithFilters(database);
  const some = talks.filter((_, place) => place % Math.ceil(talks.length / 50) === 0);
  const ids = some.map(({ id }) => id);
  const slugs = some.map(({ slug }) => slug);
  const id = ids[1] ?? '';
  const [topicTag] = await findAllTopicTags(database);
  const [podcast] = await findAllPodcastsByLastPublished(database);
  const [language] = await findLanguagesUsedInVideos(database);
  return {
    'one talk': () => findVideoById(database, id),
    '50 talks by id': () => findVideosByIds(database, ids),
    '50 talks by slug': () => findVideosBySlugs(database, slugs),
    'newest talks': () => getRibbonVideosForNewest(database),
    'ribbon of talks': () => getRibbonVideosData(database, 'newest'),
    'related talks': async () => findVideosByIds(database, await getRelatedVideos(database, id)),
    'speakers and topics of a talk': () => Promise.all([getVideoSpeakers(database, id), getVideoTopics(database, id)]),
    'translation of a talk': () => getVideoTranslation(database, id, language?.id ?? ''),
    'random talk': () => surpriseMeVideo(database),
    '20 dubbed talks': () => findVocariVideos(database),
    'dubbed streams of a talk': () => findVideoVocariData(database, id),
    'episodes of a podcast': () => findPodcastEpisodes(database, podcast?.id ?? ''),
    'languages of subtitles': () => findLanguagesUsedInVideos(database),
    'whole archive': () => findVideosWithFilters(database),
    'archive of one topic': () => findVideosWithFilters(database, { topicTags: [topicTag?.id ?? ''] }),
    'archive of a language and length': () =>
      findVideosWithFilters(database, { languageId: language?.id, durationFilters: ['180-360'] }),
  };
}

if (typeof window !== 'undefined') window.work = work;
