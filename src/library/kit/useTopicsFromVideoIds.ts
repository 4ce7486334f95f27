/*
 * Turns a list of talk ids into filter entries: one for all talks, then one for each topic found,
 * by falling number of talks. findTopicEntries does the reading and grouping against the database;
 * the hook runs it for each new list or database and drops answers that come too late. Entries of
 * the former list stay until the new ones arrive, while an empty list or a failure clears them.
 */
import { useEffect, useState } from 'react';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import type { LiveStoreDatabase } from '@/data/database/schema';
import { findTopicTagsByIds } from '@/data/queries/topics';
import { useDatabase } from '@/data/queries/useDatabaseQuery';
import { getVideoTopicsByVideoIds } from '@/data/queries/videos';

export interface TopicFilterEntry {
  readonly id: string;
  readonly name: string;
  readonly slug: string;
  readonly count: number;
  readonly videoIds: readonly { readonly id: string }[];
}

type Id = string | number | null | undefined;

/**
 * One shared array, so that setting it again is no change of state and causes no further drawing.
 */
const NONE: readonly TopicFilterEntry[] = [];
export const ALL_TOPICS = { id: 'all', name: 'All' } as const;

/**
 * The slug of "Climate  Change" is "climate-change"; an entry without a name takes its id instead.
 */
const entryOf = (id: string, name: string, ids: readonly string[]): TopicFilterEntry => ({
  id,
  name,
  slug: name.toLowerCase().replace(/\s+/g, '-') || id,
  count: ids.length,
  videoIds: ids.map((each) => ({ id: each })),
});

/** Whole numbers first, in rising order, then the others as they came. */
function inKeyOrder(groups: ReadonlyMap<string, readonly string[]>): (readonly [string, readonly string[]])[] {
  // Numbers with leading zeros, such as 007, don't count as whole numbers here and stay among the
  // others.
  const isNumber = (id: string) => /^(0|[1-9]\d*)$/.test(id);
  const numbers = [...groups].filter(([id]) => isNumber(id)).sort(([a], [b]) => Number(a) - Number(b));
  return [...numbers, ...[...groups].filter(([id]) => !isNumber(id))];
}

/**
 * The topics of these talks, the largest first, after an entry for all of them. A talk counts for the one topic that its
 * card shows.
 */
export async function findTopicEntries(
  database: LiveStoreDatabase,
  videoIds: readonly Id[],
): Promise<readonly TopicFilterEntry[]> {
  // Null and undefined become empty text and are dropped. Repeated ids stay, and count each time.
  const ids = videoIds.map((id) => String(id ?? '')).filter(Boolean);
  if (ids.length === 0) return NONE;
  const topics = await getVideoTopicsByVideoIds(database, ids);
  const tags = await findTopicTagsByIds(database, [...new Set([...topics.values()].flat())]);
  const names = new Map(tags.map(({ id, name }) => [id, name ?? '']));
  const groups = new Map<string, string[]>();
  for (const id of ids) {
    const own = topics.get(id);
    // The order of the tags decides, not that of the talk's own topics: with tags 3, 1 and a talk
    // holding 1, 3, the talk goes to 3. A talk without a known tag joins no topic but still counts
    // under "All".
    const topic = own && tags.find((tag) => own.includes(tag.id))?.id;
    if (topic === undefined) continue;
    const group = groups.get(topic);
    if (group) group.push(id);
    else groups.set(topic, [id]);
  }
  const entries = inKeyOrder(groups).map(([id, talks]) => entryOf(id, names.get(id) ?? '', talks));
  // The sort is stable, so topics with equally many talks keep the order of inKeyOrder: 9 comes
  // before 10.
  return [entryOf(ALL_TOPICS.id, ALL_TOPICS.name, ids), ...entries.sort((a, b) => b.count - a.count)];
}

/** Starts anew for each new list: hand over the store's own, not a copy made while drawing. */
export function useTopicsFromVideoIds(videoIds: readonly Id[] | undefined): readonly TopicFilterEntry[] {
  const database = useDatabase();
  const [entries, setEntries] = useState(NONE);
  useEffect(() => {
    if (!database || !videoIds?.length) {
      setEntries(NONE);
      return;
    }
    let isCurrent = true;
    findTopicEntries(database, videoIds).then(
      (found) => isCurrent && setEntries(found),
      (error) => {
        if (!isCurrent) return;
        ErrorTracker.logError('LearningHub.useTopicsFromVideoIds', error, { videoIdCount: videoIds.length });
        setEntries(NONE);
      },
    );
    return () => {
      isCurrent = false;
    };
  }, [database, videoIds]);
  return entries;
}
