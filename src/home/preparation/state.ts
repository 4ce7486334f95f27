/** What everyone may know of home's content: one record, replaced at every change. */
import type { HomeData, HomeSnapshot } from '../snapshot';

export interface HomePreparationState {
  /** "anonymous", an account's id, or null while nobody's home is prepared. */
  readonly identity: string | null;
  readonly locale: string;
  /** Rises with every change of identity or locale: work begun before it is stale. */
  readonly generation: number;
  /** Rises with every change of identity alone. */
  readonly identityGeneration: number;
  /** The stored snapshot has been read. */
  readonly hydrated: boolean;
  readonly snapshot: HomeSnapshot | null;
  /** What home shows; null makes it show its loader. */
  readonly displayed: HomeData | null;
  /** Newer content, prepared out of sight. */
  readonly candidate: HomeData | null;
  readonly candidateIsPending: boolean;
  /** The reader would see a difference. */
  readonly newContentAvailable: boolean;
  /** The new content may be offered. */
  readonly promptReady: boolean;
  /** Names the offer. */
  readonly updateId: number | null;
  readonly refreshing: boolean;
  readonly syncLoading: boolean;
  /** Home is the screen in front. */
  readonly visible: boolean;
  readonly homeLoaderVisibility: {
    readonly pullAtom: boolean;
    /** Content that has become too old is renewed before home shows anything. */
    readonly dueLoader: boolean;
  };
}

/** What a change of identity or locale puts back. */
export const NOTHING_PREPARED = {
  hydrated: false,
  snapshot: null,
  displayed: null,
  candidate: null,
  candidateIsPending: false,
  newContentAvailable: false,
  promptReady: false,
  updateId: null,
  refreshing: false,
  visible: false,
  homeLoaderVisibility: { pullAtom: false, dueLoader: false },
} as const satisfies Partial<HomePreparationState>;

let state: HomePreparationState = {
  ...NOTHING_PREPARED,
  identity: null,
  locale: '',
  generation: 0,
  identityGeneration: 0,
  syncLoading: false,
};
const listeners = new Set<() => void>();

export const getHomePreparationState = (): HomePreparationState => state;

/** Calls back after every change, within it. */
export function subscribeHomePreparation(listener: () => void): () => void {
  const own = () => listener();
  listeners.add(own);
  return () => void listeners.delete(own);
}

export function publish(change: Partial<HomePreparationState>): void {
  state = { ...state, ...change };
  for (const listener of [...listeners]) listener();
}

export const isHomeIdentityCurrent = (identity: string | null): boolean => state.identity === identity;
