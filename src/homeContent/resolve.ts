/** From the catalogue to content that home could show, and from there onto the page. */

import { replaceEqualDeep } from '@tanstack/react-query';
import { type HomeDataResolver, type HomeRefreshResult, memory, nextOfferId } from './memory';
import {
  createLoginSnapshot,
  HOME_SNAPSHOT_ANONYMOUS,
  HOME_SNAPSHOT_SCHEMA_VERSION,
  type HomeData,
  type HomeSnapshot,
  isUsableHome,
} from './snapshot';
import { writeAdoptedSnapshot, writeLoginSnapshot, writePendingCopy } from './snapshotStorage';
import {
  currentFirstLogin,
  getHomePreparationState,
  isColdStart,
  isSnapshotInForceDue,
  publish,
  WITHDRAWN_OFFER,
} from './state';
import { type HomeOverlays, isVisibleHomeChange } from './visibleHome';

export const FAILED: HomeRefreshResult = { success: false, contentUpdated: false };

/** Prepares content anew, or joins who is doing so for the same reader and recommendations. Never rejects. */
export function resolveHomePreparation(): Promise<boolean> {
  const { identity, generation, hydrated } = getHomePreparationState();
  const { resolveData, enrichmentAttempt: attempt, resolution: running } = memory;
  if (!resolveData || !hydrated || identity === null) return Promise.resolve(false);
  if (running?.generation === generation && running.attempt === attempt) return running.promise;
  const promise = performHomeResolution(identity, resolveData)
    .catch(() => false)
    .finally(() => {
      if (memory.resolution === started) memory.resolution = null;
    });
  const started = { generation, attempt, promise };
  memory.resolution = started;
  return promise;
}

/** False when nothing came of it. */
async function performHomeResolution(identity: string, resolveData: HomeDataResolver): Promise<boolean> {
  const { locale, generation, identityGeneration } = getHomePreparationState();
  const { enrichmentAttempt: attempt, recommendedIds } = memory;
  const isCurrent = () => getHomePreparationState().generation === generation && memory.enrichmentAttempt === attempt;

  const resolved = await resolveData(recommendedIds ?? []);
  if (!isCurrent() || !isUsableHome(resolved)) return false;
  const candidate = withTokens(resolved);

  const firstLogin = currentFirstLogin();
  if (firstLogin?.baselinePending) {
    firstLogin.baselinePending = false;
    const snapshot = createLoginSnapshot(identity, locale, firstLogin.appliedAt, candidate);
    publish({ snapshot, displayed: snapshot.data });
    await writeLoginSnapshot(snapshot, ownerOf(identity, identityGeneration));
    if (!isCurrent()) return false;
  }

  if (isComplete(candidate, recommendedIds)) {
    holdReady(candidate, isCurrent);
    // It goes onto the page by itself only where nothing was ever stored.
    if (!getHomePreparationState().snapshot && !memory.refresh)
      await adopt(candidate, { generation, consumeRound: false });
    if (isCurrent()) offer();
  } else if (getHomePreparationState().displayed === null && !isColdStart()) {
    publish({ displayed: { ...candidate, userRecommendedVideos: [] } });
  }
  // No longer joinable: a later call may bring newer recommendations and needs a resolution of its own.
  if (isCurrent()) memory.resolution = null;
  return true;
}

let latest: { readonly resolved: HomeData; readonly candidate: HomeData } | undefined;

/** The same record for the same content, so that preparing it again changes nothing. */
function withTokens(resolved: HomeData): HomeData {
  const { recommendationTokens } = memory;
  if (latest?.resolved !== resolved || latest.candidate.recommendationTokens !== recommendationTokens) {
    // What is the same as on the page stays the same record, so that only what differs is drawn anew.
    const { displayed } = getHomePreparationState();
    latest = { resolved, candidate: replaceEqualDeep(displayed, { ...resolved, recommendationTokens }) };
  }
  return latest.candidate;
}

/** Says whether home is still this reader's. */
export const ownerOf = (identity: string, identityGeneration: number) => () => {
  const state = getHomePreparationState();
  return state.identity === identity && state.identityGeneration === identityGeneration;
};

/** The catalogue is current, and every recommended talk is in it. */
function isComplete({ userRecommendedVideos }: HomeData, recommendedIds: readonly string[] | null): boolean {
  if (memory.syncStatus !== 'success' || !recommendedIds) return false;
  const found = new Set(userRecommendedVideos.map(({ id }) => String(id)));
  return recommendedIds.every((id) => found.has(id));
}

/** Keeps complete content for the moment when the reader wants it. */
function holdReady(candidate: HomeData, isCurrent: () => boolean): void {
  const { snapshot, displayed, candidate: known } = getHomePreparationState();
  // While home waits with its loader, the old content stands ready to come back.
  const shown = displayed ?? snapshot?.data ?? null;
  publish({ candidate, candidateIsPending: true, newContentAvailable: wouldChange(shown, candidate) });
  if (snapshot && candidate !== known && isSnapshotInForceDue()) writePendingCopy(snapshot, candidate, isCurrent);
}

/** Once a sync, and once after a first sign-in. */
function offer(): void {
  const { generation, newContentAvailable } = getHomePreparationState();
  const { round } = memory;
  const firstLogin = currentFirstLogin();
  const isRoundReady = round?.generation === generation && round.enrichmentAttempt === memory.enrichmentAttempt;
  if (!isRoundReady && !firstLogin?.offerPending) return;
  const updateId = isRoundReady ? round.id : (firstLogin?.offerId ?? nextOfferId());
  if (firstLogin?.offerPending) {
    firstLogin.offerPending = false;
    firstLogin.offerId = updateId;
  }
  if (isRoundReady) memory.round = null;
  if (newContentAvailable) publish({ promptReady: true, updateId });
}

/** Whether a reader who looks at `shown` would see a difference. */
export const wouldChange = (shown: HomeData | null, candidate: HomeData): boolean =>
  !shown || isVisibleHomeChange(shown, candidate, currentOverlays());

function currentOverlays(): HomeOverlays {
  let overlays: Partial<HomeOverlays> | undefined;
  try {
    overlays = memory.provideOverlays?.();
  } catch {
    // The titles and pictures of the catalogue itself will do for the comparison.
  }
  return { translatedTitles: overlays?.translatedTitles ?? {}, downloadedImages: overlays?.downloadedImages ?? {} };
}

interface Adoption {
  readonly generation: number;
  /** Fetched for a snapshot that was due: good for the longer time. */
  readonly isFresh?: boolean;
  readonly isValid?: () => boolean;
  /** Takes back the offer that this content answers. */
  readonly consumeRound?: boolean;
}

/** Puts content onto the page and keeps it for the next start. Without the second there is no first. */
export async function adopt(
  data: HomeData,
  { generation, isFresh = false, isValid = () => true, consumeRound = true }: Adoption,
): Promise<HomeRefreshResult> {
  const { identity, locale, snapshot: before, displayed, updateId } = getHomePreparationState();
  const isCurrent = () => getHomePreparationState().generation === generation && isValid();
  if (getHomePreparationState().generation !== generation || identity === null) return FAILED;
  const offerInView = memory.round?.id ?? updateId;
  const contentUpdated = !displayed || contentSignature(displayed) !== contentSignature(data);
  const usualAge = identity === HOME_SNAPSHOT_ANONYMOUS ? 'normal' : 'short';
  const snapshot: HomeSnapshot = {
    schemaVersion: HOME_SNAPSHOT_SCHEMA_VERSION,
    identity,
    locale,
    appliedAt: Date.now(),
    maxAgeKind: isFresh ? 'normal' : (before?.maxAgeKind ?? usualAge),
    data,
  };
  try {
    await writeAdoptedSnapshot(snapshot, isCurrent);
  } catch {
    return FAILED;
  }
  if (!isCurrent()) return FAILED;
  if (consumeRound && memory.round?.id === offerInView) memory.round = null;
  const isOfferAnswered = consumeRound && getHomePreparationState().updateId === offerInView;
  publish({
    snapshot,
    displayed: data,
    candidate: data,
    candidateIsPending: false,
    newContentAvailable: false,
    ...(isOfferAnswered && WITHDRAWN_OFFER),
  });
  return { success: true, contentUpdated };
}

const PASSING_FIELDS = new Set(['recommendationTokens', 'createdAt', 'updatedAt']);

/** Equal for contents that say the same, whenever they were written. */
const contentSignature = (data: HomeData): string =>
  JSON.stringify(data, (name, value) => (PASSING_FIELDS.has(name) ? undefined : value));
