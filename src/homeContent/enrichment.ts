/** The personal part of home: attempts to fetch an account's recommendations, and what the latest one has brought. */
import type { Offers } from './offers';
import { type HomeState, NO_CANDIDATE } from './state';
import type { Surroundings } from './surroundings';

export type Enrichment = ReturnType<typeof createEnrichment>;

export function createEnrichment(home: HomeState, offers: Offers, surroundings: Surroundings) {
  let attempt = 0;
  let phase: 'idle' | 'running' | 'failed' = 'idle';
  /** null while unknown. */
  let recommendedIds: readonly string[] | null = null;
  let tokens: Readonly<Record<string, string>> = {};

  const isLatest = (identity: string, number: number) => home.isOf(identity) && number === attempt;

  return {
    attempt: () => attempt,
    isRunning: () => phase === 'running',
    hasFailed: () => phase === 'failed',
    recommendedIds: () => recommendedIds,
    tokens: () => tokens,
    /** For work on what the present attempt brings; a change of reader or language ends that attempt, too. */
    attemptGuard(): () => boolean {
      const present = attempt;
      return () => present === attempt;
    },

    /** What was begun for an earlier reader ends without effect. */
    reset(ids: readonly string[] | null): void {
      attempt += 1;
      phase = 'idle';
      recommendedIds = ids;
      tokens = {};
    },
    /** The number of the attempt, with which its end is told; -1 when home is no longer this reader's. */
    begin(identity: string): number {
      if (!home.isOf(identity)) return -1;
      attempt += 1;
      phase = 'running';
      recommendedIds = null;
      const own = attempt;
      offers.waitFor(own);
      home.publish(NO_CANDIDATE);
      surroundings.lookAgain();
      return own;
    },
    /** Whether it was the latest attempt's end, and home can be prepared with it. */
    complete(
      identity: string,
      number: number,
      ids: readonly (string | number)[],
      tokensById: Readonly<Record<string, string>> = {},
    ): boolean {
      if (!isLatest(identity, number)) return false;
      phase = 'idle';
      recommendedIds = [...new Set(ids.map(String))];
      tokens = tokensById;
      surroundings.lookAgain();
      return true;
    },
    /** What home shows stays; what was to replace it goes. True when it was the latest attempt's end. */
    fail(identity: string, number: number): boolean {
      if (!isLatest(identity, number)) return false;
      phase = 'failed';
      recommendedIds = null;
      offers.dropRound();
      home.publish(NO_CANDIDATE);
      surroundings.lookAgain();
      return true;
    },

    /** True once the recommendations are known, whoever fetches them; asks for them once where nobody does. */
    waitForOutcome(identity: string, isActive: () => boolean): Promise<boolean> {
      let hasAsked = false;
      return surroundings.wait(() => {
        if (!isActive()) return false;
        if (phase === 'running') return undefined;
        if (recommendedIds) return true;
        if (phase === 'failed') return false;
        if (!hasAsked && surroundings.requestEnrichment) {
          hasAsked = true;
          surroundings.requestEnrichment(identity).catch(() => {}); // the attempt that it began says so too
        }
        return undefined;
      });
    },
  };
}
