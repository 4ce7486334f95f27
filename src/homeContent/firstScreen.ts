/**
 * What home's first screen has read from the database. It is kept beside the stored home, so that a start shows it whole,
 * in the reader's language, while the database is still being opened.
 */
import { type DehydratedState, dehydrate, hydrate, type Query } from '@tanstack/react-query';
import { queryClient } from '@/data/queries/client';
import { isDatabaseQuery } from '@/data/queries/useDatabaseQuery';
import type { VideoRecord } from '@/data/queries/videos';
import { appState } from '@/platform/appState';
import { keyValue } from '@/platform/keyValue';
import { getHomeSnapshotStorageKey, type HomeData } from './snapshot';
import { serialize } from './snapshotStorage';
import { getHomePreparationState, subscribeHomePreparation } from './state';

/** Drawn at random: read anew, it would change under the reader's eyes. */
const DUBBED_TALKS = 'vocariVideos';
const RIBBONS = 2;
const CARDS_EACH = 3;
/** By then what was missing has come from the services. */
const SETTLED_MS = 10_000;

const storageKey = (identity: string, locale: string) => `${getHomeSnapshotStorageKey(identity, locale)}:screen`;

/** Never rejects: the database tells all of it again. */
export async function recallFirstScreen(identity: string, locale: string): Promise<void> {
  try {
    const text = await keyValue.get(storageKey(identity, locale));
    if (!text) return;
    const { queries }: DehydratedState = JSON.parse(text);
    hydrate(queryClient, {
      queries: queries.map((query) => ({
        ...query,
        state: { ...query.state, isInvalidated: query.queryKey[0] !== DUBBED_TALKS },
      })),
    });
  } catch {
    // Unreadable is the same as absent.
  }
}

function isOfFirstScreen({ videosFromNewest, userRecommendedVideos, ribbons, ribbonContents }: HomeData) {
  const dubbed = queryClient.getQueriesData<readonly VideoRecord[]>({ queryKey: [DUBBED_TALKS] });
  const lists = [
    videosFromNewest,
    userRecommendedVideos,
    ...dubbed.map(([, talks]) => talks ?? []),
    ...ribbons.slice(0, RIBBONS).map(({ id }) => ribbonContents[id] ?? []),
  ];
  const talks = new Set(lists.flatMap((list) => list.slice(0, CARDS_EACH)).map(({ id }) => id));
  return ({ queryKey: [subject, name, fact], state }: Query): boolean => {
    if (state.status !== 'success') return false;
    if (subject === 'video')
      return talks.has(String(name)) && ['topics', 'translation', 'viewCount'].includes(`${fact}`);
    return subject === DUBBED_TALKS || subject === 'language' || (name === 'subtitled' && fact === 'exists');
  };
}

async function keepFirstScreen(): Promise<void> {
  const { identity, locale, displayed } = getHomePreparationState();
  if (identity === null || !displayed) return;
  const isWanted = isOfFirstScreen(displayed);
  const { queries } = dehydrate(queryClient, {
    shouldDehydrateMutation: () => false,
    shouldDehydrateQuery: (query) => isDatabaseQuery(query) && isWanted(query),
  });
  if (queries.length === 0) return;
  await serialize(async () => {
    // Whoever has signed out meanwhile leaves nothing behind.
    if (getHomePreparationState().displayed !== displayed) return;
    await keyValue.set(storageKey(identity, locale), JSON.stringify({ queries }));
  }).catch(() => {});
}

let shown: HomeData | null = null;
let settling: ReturnType<typeof setTimeout> | undefined;

subscribeHomePreparation(() => {
  const { displayed } = getHomePreparationState();
  if (displayed === shown) return;
  shown = displayed;
  clearTimeout(settling);
  if (displayed) settling = setTimeout(() => void keepFirstScreen(), SETTLED_MS);
});
appState.subscribe((present) => {
  if (present === 'background') void keepFirstScreen();
});
