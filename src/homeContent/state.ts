/** What everyone may know of home's content: one record, replaced at every change. */

import { type HomeData, type HomeSnapshot, isHomeSnapshotDue } from './snapshot';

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

export const WITHDRAWN_OFFER = { promptReady: false, updateId: null } as const;
export const NO_CANDIDATE = {
  ...WITHDRAWN_OFFER,
  candidate: null,
  candidateIsPending: false,
  newContentAvailable: false,
} as const;

const INITIAL: HomePreparationState = {
  ...NOTHING_PREPARED,
  identity: null,
  locale: '',
  generation: 0,
  identityGeneration: 0,
  syncLoading: false,
};

export type HomeState = ReturnType<typeof createHomeState>;

export function createHomeState() {
  let state = INITIAL;
  const listeners = new Set<() => void>();

  /** Calls back after every change, within it. */
  const subscribe = (listener: () => void): (() => void) => {
    const own = () => listener();
    listeners.add(own);
    return () => void listeners.delete(own);
  };

  return {
    get: () => state,
    subscribe,
    /** Home is drawn anew at every change, so what only repeats itself is none. */
    publish(change: Partial<HomePreparationState>): void {
      const fields = Object.keys(change) as (keyof HomePreparationState)[];
      if (fields.every((field) => change[field] === state[field])) return;
      state = { ...state, ...change };
      for (const listener of [...listeners]) listener();
    },

    isOf: (identity: string | null): boolean => state.identity === identity,
    isSnapshotDue: (): boolean => state.snapshot !== null && isHomeSnapshotDue(state.snapshot),
    /** Old content is being renewed before home shows anything. */
    isColdStart: (): boolean => state.homeLoaderVisibility.dueLoader,

    /** For work that ends with its reader or language: to be asked after each wait. */
    generationGuard(): () => boolean {
      const { generation } = state;
      return () => state.generation === generation;
    },
    /** For work that outlives a change of language. */
    identityGuard(): () => boolean {
      const { identityGeneration } = state;
      return () => state.identityGeneration === identityGeneration;
    },

    /** Looks now and after every change, until the answer is other than undefined; false when the time is over. */
    wait(look: () => boolean | undefined, timeoutMs: number): Promise<boolean> {
      return new Promise((resolve) => {
        const check = () => {
          const answer = look();
          if (answer !== undefined) settle(answer);
        };
        const settle = (answer: boolean) => {
          clearTimeout(timer);
          unsubscribe();
          resolve(answer);
        };
        const timer = setTimeout(() => settle(false), timeoutMs);
        const unsubscribe = subscribe(check);
        check();
      });
    },
  };
}
