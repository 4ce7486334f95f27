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
  /** Absent before the first search; true once it was answered, or there was nothing to ask for. */
  readonly isFinished?: boolean;
  /** The last try was not answered. */
  readonly hasFailed: boolean;
}

export interface SearchState extends SearchData {
  /** Searches for the text. A newer call supersedes it: a stale answer is dropped. Never rejects. */
  keywordsSet(keywords: string): Promise<void>;
  /** Searches for the same text again. False when there was no answer. */
  searchAgain(): Promise<boolean>;
  topicsSet(topics: string): Promise<void>;
  resultsSet(results: readonly SearchResultRow[]): void;
  finishedSet(): void;
  /** Supersedes a running search, too: its stale answer is not for the next user. */
  reset(): void;
}

const NOTHING: SearchData = { keywords: '', topics: '', results: [], isFinished: undefined, hasFailed: false };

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
    supersede();
    const isBlank = !keywords.trim();
    set({ keywords, results: [], isFinished: isBlank, hasFailed: false });
    if (!isBlank) await get().searchAgain();
  },
  async searchAgain() {
    const search = supersede();
    const { keywords } = get();
    let results: readonly SearchResultRow[] | null = null;
    if (useRuntimeStore.getState().isConnected === true) {
      await waitForSearch();
      if (!search.isCurrent()) return true;
      results = await searchVideosByText(keywords).catch((error) => {
        if (search.isCurrent() && !get().hasFailed) ErrorTracker.logError(toError(error));
        return null;
      });
    }
    if (search.isCurrent()) set(results ? { results, isFinished: true, hasFailed: false } : { hasFailed: true });
    return results !== null;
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
