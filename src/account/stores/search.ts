import { create } from 'zustand';

export interface SearchResultRow {
  /** The talk's. */
  readonly id: string;
  /** "speaker: title". */
  readonly label: string;
}

interface SearchData {
  /** As typed. */
  readonly keywords: string;
  readonly topics: string;
  readonly results: readonly SearchResultRow[];
  /** Absent before the first search. */
  readonly isFinished?: boolean;
}

export interface SearchState extends SearchData {
  reset(): void;
}

const NOTHING: SearchData = { keywords: '', topics: '', results: [], isFinished: undefined };

// not built yet: the search itself, which fills these fields.
export const useSearchStore = create<SearchState>()((set) => ({ ...NOTHING, reset: () => set(NOTHING) }));
