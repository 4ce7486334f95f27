/** What everyone may know of home's content: one record, replaced at every change. */

import { memory } from './memory';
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

/** Home is drawn anew at every change, so what only repeats itself is none. */
export function publish(change: Partial<HomePreparationState>): void {
  const fields = Object.keys(change) as (keyof HomePreparationState)[];
  if (fields.every((field) => change[field] === state[field])) return;
  state = { ...state, ...change };
  for (const listener of [...listeners]) listener();
}

export const isHomeIdentityCurrent = (identity: string | null): boolean => state.identity === identity;

/** Old content is being renewed before home shows anything. */
export const isColdStart = (): boolean => memory.coldStart?.generation === state.generation;

/** Something was stored for this reader and may be shown. */
export const hasUsableHomeSnapshot = (identity: string | null): boolean =>
  isHomeIdentityCurrent(identity) && state.snapshot !== null && !isColdStart();

export const needsHomeResolution = (): boolean =>
  state.displayed === null || (memory.recommendedIds !== null && state.candidate === null);

export const isSnapshotInForceDue = (): boolean => state.snapshot !== null && isHomeSnapshotDue(state.snapshot);

/** The first sign-in that opened the present generation. */
export const currentFirstLogin = () =>
  memory.firstLogin?.generation === state.generation ? memory.firstLogin : undefined;

export const WITHDRAWN_OFFER = { promptReady: false, updateId: null } as const;
export const NO_CANDIDATE = {
  ...WITHDRAWN_OFFER,
  candidate: null,
  candidateIsPending: false,
  newContentAvailable: false,
} as const;

export function setHomeSyncLoading(syncLoading: boolean): void {
  if (syncLoading !== state.syncLoading) publish({ syncLoading });
}

/** Home came to the front, or left it. */
export function setHomeVisible(visible: boolean): void {
  const firstLogin = currentFirstLogin();
  if (visible && firstLogin) firstLogin.hasEnteredHome = true;
  if (visible === state.visible) return;
  const { homeLoaderVisibility } = state;
  publish(visible ? { visible } : { visible, homeLoaderVisibility: { ...homeLoaderVisibility, pullAtom: false } });
}

export function setHomePullAtomVisible(identity: string | null, pullAtom: boolean): void {
  const { homeLoaderVisibility } = state;
  if (!isHomeIdentityCurrent(identity) || pullAtom === homeLoaderVisibility.pullAtom) return;
  publish({ homeLoaderVisibility: { ...homeLoaderVisibility, pullAtom } });
}

/** Looks now and after every change, until the answer is other than undefined; false when the time is over. */
export function waitForHomeState(look: () => boolean | undefined, timeoutMs: number): Promise<boolean> {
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
    const unsubscribe = subscribeHomePreparation(check);
    check();
  });
}
