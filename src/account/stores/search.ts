import { create } from 'zustand';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { createGenerationToken } from '@/core/stores/generationToken';
import { useRuntimeStore } from '@/core/stores/runtimeStore';
import { toError } from '@/core/toError';
import type { SearchResultRow } from '@/data/search/parseResponse';
import { searchVideosByText, waitForSearch } from '@/data/search/searchVideos';

interface SearchData {
  /** As typed. */
  readonly keywords: string;
  readonly topics: string;
  readonly results: readonly SearchResultRow[];
  /** Absent before the first search. */
  readonly isFinished?: boolean;
}

export interface SearchState extends SearchData {
  /** Searches for the text. A newer call supersedes it: a stale answer is dropped. Never rejects. */
  keywordsSet(keywords: string): Promise<void>;
  topicsSet(topics: string): Promise<void>;
  resultsSet(results: readonly SearchResultRow[]): void;
  finishedSet(): void;
  /** Supersedes a running search, too: its stale answer is not for the next user. */
  reset(): void;
}

const NOTHING: SearchData = { keywords: '', topics: '', results: [], isFinished: undefined };

let running = createGenerationToken();

function supersede() {
  running.invalidate();
  running = createGenerationToken();
  return running;
}

/** The text search of the talks. */
export const useSearchStore = create<SearchState>()((set, get) => ({
  ...NOTHING,
  async keywordsSet(keywords) {
    const search = supersede();
    const finishWith = (results: readonly SearchResultRow[]) => {
      if (search.isCurrent()) set({ results, isFinished: true });
    };
    set({ keywords, isFinished: false });
    if (!keywords.trim() || useRuntimeStore.getState().isConnected !== true) return finishWith([]);
    get().resultsSet([]);
    await waitForSearch();
    if (!search.isCurrent()) return;
    try {
      finishWith(await searchVideosByText(keywords));
    } catch (error) {
      if (search.isCurrent()) ErrorTracker.logError(toError(error));
      finishWith([]);
    }
  },
  async topicsSet(topics) {
    set({ topics, results: [], isFinished: true });
  },
  resultsSet: (results) => set({ results, isFinished: false }),
  finishedSet: () => set({ isFinished: true }),
  reset() {
    supersede();
    set(NOTHING);
  },
}));
