import { asc, inArray, notInArray, type SQL, sql } from 'drizzle-orm';
import { type LiveStoreDatabase, topics, topicTags } from '../database/schema';

/** A popular topic or a topic tag, in the shape of a list's option. */
export type TopicTagRecord = typeof topicTags.$inferSelect & { readonly label: string; readonly value: string };

const toOption = (row: typeof topicTags.$inferSelect): TopicTagRecord => ({ ...row, label: row.name, value: row.id });

/** The popular topics. */
export async function findAllTopics(database: LiveStoreDatabase): Promise<TopicTagRecord[]> {
  return (await database.select().from(topics).orderBy(asc(topics.index))).map(toOption);
}

export function findAllTopicTags(database: LiveStoreDatabase): Promise<TopicTagRecord[]> {
  return findTags(database);
}

export function findTopicTagsWithoutPopular(database: LiveStoreDatabase): Promise<TopicTagRecord[]> {
  return findTags(database, notInArray(topicTags.id, database.select({ id: topics.id }).from(topics)));
}

/** In the order of the table, each once. */
export async function findTopicTagsByIds(
  database: LiveStoreDatabase,
  topicTagIds: readonly string[],
): Promise<TopicTagRecord[]> {
  if (topicTagIds.length === 0) return [];
  const rows = await database
    .select()
    .from(topicTags)
    .where(inArray(topicTags.id, [...topicTagIds]))
    .orderBy(sql`rowid`);
  return rows.map(toOption);
}

async function findTags(database: LiveStoreDatabase, condition?: SQL): Promise<TopicTagRecord[]> {
  return (await database.select().from(topicTags).where(condition).orderBy(asc(topicTags.index))).map(toOption);
}
