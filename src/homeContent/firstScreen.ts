/**
 * What home's first screen has read from the database. It is kept beside the stored home, so that a start shows it whole,
 * in the reader's language, while the database is still being opened.
 */
import { type DehydratedState, dehydrate, hydrate, type Query, type QueryClient } from '@tanstack/react-query';
import { isDatabaseQuery } from '@/data/queries/useDatabaseQuery';
import type { VideoRecord } from '@/data/queries/videos';
import type { AppStateFacility } from '@/platform/appState/types';
import type { KeyValue } from '@/platform/keyValue/types';
import { getHomeSnapshotStorageKey, type HomeData } from './snapshot';
import type { HomeState } from './state';
import type { HomeStorage } from './storage';

/** Drawn at random: read anew, it would change under the reader's eyes. */
const DUBBED_TALKS = 'vocariVideos';
const RIBBONS = 2;
const CARDS_EACH = 3;
/** By then what was missing has come from the services. */
const SETTLED_MS = 10_000;

const storageKey = (identity: string, locale: string) => `${getHomeSnapshotStorageKey(identity, locale)}:screen`;

interface Partners {
  readonly home: HomeState;
  readonly storage: HomeStorage;
  readonly keyValue: KeyValue;
  readonly queryClient: QueryClient;
  readonly appState: Pick<AppStateFacility, 'subscribe'>;
}

export type FirstScreen = ReturnType<typeof createFirstScreen>;

export function createFirstScreen({ home, storage, keyValue, queryClient, appState }: Partners) {
  async function keep(): Promise<void> {
    const { identity, locale, displayed } = home.get();
    if (identity === null || !displayed) return;
    const isWanted = isOfFirstScreen(displayed, queryClient);
    const { queries } = dehydrate(queryClient, {
      shouldDehydrateMutation: () => false,
      shouldDehydrateQuery: (query) => isDatabaseQuery(query) && isWanted(query),
    });
    if (queries.length === 0) return;
    await storage
      .serialize(async () => {
        // Whoever has signed out meanwhile leaves nothing behind.
        if (home.get().displayed !== displayed) return;
        await keyValue.set(storageKey(identity, locale), JSON.stringify({ queries }));
      })
      .catch(() => {});
  }

  let shown: HomeData | null = null;
  let settling: ReturnType<typeof setTimeout> | undefined;
  function keepSoon(): void {
    clearTimeout(settling);
    settling = setTimeout(() => void keep(), SETTLED_MS);
  }
  home.subscribe(() => {
    const { displayed } = home.get();
    if (displayed === shown) return;
    shown = displayed;
    keepSoon();
  });
  appState.subscribe((present) => {
    if (present === 'background') void keep();
  });

  return {
    /** To be called after each sync: what it has withdrawn would come back with the next start. */
    keepSoon,
    /** Never rejects: the database tells all of it again. */
    async recall(identity: string, locale: string): Promise<void> {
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
    },
  };
}

function isOfFirstScreen(home: HomeData, queryClient: QueryClient): (query: Query) => boolean {
  const { videosFromNewest, userRecommendedVideos, ribbons, ribbonContents } = home;
  const dubbed = queryClient.getQueriesData<readonly VideoRecord[]>({ queryKey: [DUBBED_TALKS] });
  const lists = [
    videosFromNewest,
    userRecommendedVideos,
    ...dubbed.map(([, talks]) => talks ?? []),
    ...ribbons.slice(0, RIBBONS).map(({ id }) => ribbonContents[id] ?? []),
  ];
  const talks = new Set(lists.flatMap((list) => list.slice(0, CARDS_EACH)).map(({ id }) => id));
  return ({ queryKey: [subject, name, fact], state }) => {
    if (state.status !== 'success') return false;
    if (subject === 'video')
      return talks.has(String(name)) && ['topics', 'translation', 'viewCount'].includes(`${fact}`);
    return subject === DUBBED_TALKS || subject === 'language' || (name === 'subtitled' && fact === 'exists');
  };
}
