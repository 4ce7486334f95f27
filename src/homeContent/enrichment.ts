/** The personal part of home: attempts to fetch an account's recommendations, and the waits for what comes of them. */

import { enrichmentWaiters, FORCED_PHASE_DEADLINE_MS, memory } from './memory';
import { resolveHomePreparation } from './resolve';
import { isUsableHome } from './snapshot';
import {
  currentFirstLogin,
  getHomePreparationState,
  hasUsableHomeSnapshot,
  isColdStart,
  isHomeIdentityCurrent,
  NO_CANDIDATE,
  publish,
  waitForHomeState,
} from './state';

/** The number of the attempt, with which its end is told; -1 when home is no longer this reader's. */
export function beginHomeEnrichment(identity: string): number {
  if (!isHomeIdentityCurrent(identity)) return -1;
  const { generation, promptReady } = getHomePreparationState();
  const firstLogin = currentFirstLogin();
  // The offer was made before anybody could see it: it comes again with what this attempt brings.
  if (firstLogin && !firstLogin.hasEnteredHome && promptReady) firstLogin.offerPending = true;
  memory.recommendedIds = null;
  memory.isEnrichmentRunning = true;
  memory.enrichmentAttempt += 1;
  const attempt = memory.enrichmentAttempt;
  if (memory.round?.generation === generation) memory.round = { ...memory.round, enrichmentAttempt: attempt };
  publish(NO_CANDIDATE);
  enrichmentWaiters.lookAgain();
  return attempt;
}

const isLatestAttempt = (identity: string, attempt: number): boolean =>
  isHomeIdentityCurrent(identity) && attempt === memory.enrichmentAttempt;

export function completeHomeEnrichment(
  identity: string,
  attempt: number,
  ids: readonly (string | number)[],
  tokens: Readonly<Record<string, string>> = {},
): void {
  if (!isLatestAttempt(identity, attempt)) return;
  memory.isEnrichmentRunning = false;
  memory.recommendedIds = [...new Set(ids.map(String))];
  memory.recommendationTokens = tokens;
  enrichmentWaiters.lookAgain();
  void resolveHomePreparation();
}

/** What home shows stays; what was to replace it goes. */
export function failHomeEnrichment(identity: string, attempt: number): void {
  if (!isLatestAttempt(identity, attempt)) return;
  memory.failedAttempt = attempt;
  memory.isEnrichmentRunning = false;
  memory.recommendedIds = null;
  memory.round = null;
  publish(NO_CANDIDATE);
  enrichmentWaiters.lookAgain();
}

/** True once the recommendations are known, whoever fetches them; asks for them once where nobody does. */
export function waitForEnrichmentOutcome(
  identity: string,
  generation: number,
  isActive: () => boolean,
): Promise<boolean> {
  let hasAsked = false;
  return enrichmentWaiters.wait(() => {
    const state = getHomePreparationState();
    if (!isActive() || state.identity !== identity || state.generation !== generation) return false;
    if (memory.isEnrichmentRunning) return undefined;
    if (memory.recommendedIds) return true;
    if (memory.failedAttempt === memory.enrichmentAttempt) return false;
    if (!hasAsked && memory.requestEnrichment) {
      hasAsked = true;
      memory.requestEnrichment(identity).catch(() => {}); // the attempt that it began says so too
    }
    return undefined;
  });
}

/** Until home shows this reader something, be it the general part alone. */
export function waitForGenericHome(identity: string, timeoutMs = FORCED_PHASE_DEADLINE_MS): Promise<boolean> {
  return waitForHome(identity, timeoutMs, () => {
    const { hydrated, displayed } = getHomePreparationState();
    return isHomeIdentityCurrent(identity) && hydrated && displayed !== null && isUsableHome(displayed);
  });
}

/** Until this reader has a home of their own. */
export function waitForPersonalizedHome(identity: string, timeoutMs = FORCED_PHASE_DEADLINE_MS): Promise<boolean> {
  if (!isColdStart() || !memory.coldStart || !isHomeIdentityCurrent(identity)) {
    return waitForHome(identity, timeoutMs, () => hasUsableHomeSnapshot(identity));
  }
  const { result } = memory.coldStart;
  return new Promise((resolve) => {
    const timer = setTimeout(() => resolve(false), timeoutMs);
    void result.then(({ success }) => {
      clearTimeout(timer);
      resolve(success);
    });
  });
}

function waitForHome(identity: string, timeoutMs: number, isReady: () => boolean): Promise<boolean> {
  if (isReady()) return Promise.resolve(true);
  const { generation } = getHomePreparationState();
  const outcome = waitForHomeState(() => {
    if (getHomePreparationState().generation !== generation || !isHomeIdentityCurrent(identity)) return false;
    return isReady() || undefined;
  }, timeoutMs);
  void resolveHomePreparation();
  return outcome;
}
