/** From the catalogue to content that home could show, and from there onto the page. */
import { replaceEqualDeep } from '@tanstack/react-query';
import type { Enrichment } from './enrichment';
import type { FirstLoginRecord } from './firstLogin';
import type { Offers } from './offers';
import type { Sight } from './sight';
import {
  createLoginSnapshot,
  HOME_SNAPSHOT_ANONYMOUS,
  HOME_SNAPSHOT_SCHEMA_VERSION,
  type HomeData,
  type HomeSnapshot,
  isUsableHome,
} from './snapshot';
import type { HomeState } from './state';
import type { HomeStorage } from './storage';
import type { HomeDataResolver, Surroundings } from './surroundings';

export interface HomeRefreshResult {
  readonly success: boolean;
  /** Home shows something else than before. */
  readonly contentUpdated: boolean;
}

export const FAILED: HomeRefreshResult = { success: false, contentUpdated: false };

interface Adoption {
  /** For how long it is good; as long as what it replaces unless told. */
  readonly maxAgeKind?: HomeSnapshot['maxAgeKind'];
  readonly isValid?: () => boolean;
  /** Takes back the offer that this content answers. */
  readonly consumeRound?: boolean;
}

interface Partners {
  readonly home: HomeState;
  readonly storage: HomeStorage;
  readonly surroundings: Surroundings;
  readonly firstLogin: FirstLoginRecord;
  readonly offers: Offers;
  readonly enrichment: Enrichment;
  readonly sight: Sight;
}

export type Resolution = ReturnType<typeof createResolution>;

export function createResolution({ home, storage, surroundings, firstLogin, offers, enrichment, sight }: Partners) {
  let running: { readonly isCurrent: () => boolean; readonly promise: Promise<boolean> } | null = null;
  let latest: { readonly resolved: HomeData; readonly candidate: HomeData } | undefined;
  /** What was last kept for the next start, and the snapshot that it would replace. */
  let pending: { readonly data: HomeData; readonly snapshot: HomeSnapshot } | undefined;

  /** Prepares content anew, or joins who is doing so for the same reader and recommendations. Never rejects. */
  function resolve(): Promise<boolean> {
    const { identity, hydrated } = home.get();
    const { resolveData } = surroundings;
    if (!resolveData || !hydrated || identity === null) return Promise.resolve(false);
    if (running?.isCurrent()) return running.promise;
    const isCurrent = enrichment.attemptGuard();
    const promise = perform(identity, resolveData, isCurrent)
      .catch(() => false)
      .finally(() => {
        if (running === started) running = null;
      });
    const started = { isCurrent, promise };
    running = started;
    return promise;
  }

  /** False when nothing came of it. */
  async function perform(identity: string, resolveData: HomeDataResolver, isCurrent: () => boolean): Promise<boolean> {
    const { locale } = home.get();
    const attempt = enrichment.attempt();
    const recommendedIds = enrichment.recommendedIds();
    const candidate = await read(resolveData, recommendedIds);
    if (!isCurrent() || !candidate) return false;

    const isSynced = surroundings.syncStatus === 'success';
    const { snapshot: stored, refreshing } = home.get();
    const login = firstLogin.present();
    if (login?.baselinePending && (!stored || (isSynced && !refreshing))) {
      login.baselinePending = !isSynced;
      // The catalogue that came with the app may be months old: what it gives is due, and made anew after the sync.
      const snapshot = createLoginSnapshot(identity, locale, isSynced ? login.appliedAt : 0, candidate);
      home.publish({ snapshot, displayed: onPage(snapshot.data) });
      await storage.writeLogin(snapshot, home.identityGuard());
      if (!isCurrent()) return false;
    }

    if (isSynced && hasAll(candidate, recommendedIds)) {
      holdReady(candidate);
      await adoptFirst(candidate, isCurrent);
      if (isCurrent()) offers.make(attempt);
    } else {
      if (isSynced && enrichment.hasFailed()) {
        // Good enough for the next start, but no news to offer.
        await adoptFirst(candidate, isCurrent);
        if (isCurrent()) keepPending(candidate);
      }
      if (isCurrent() && home.get().displayed === null && !home.isColdStart())
        home.publish({ displayed: { ...candidate, userRecommendedVideos: [] } });
    }
    // No longer joinable: a later call may bring newer recommendations and needs a resolution of its own.
    if (isCurrent()) running = null;
    return true;
  }

  /** Today's catalogue with these recommendations, or with those shown so far while no others are known. */
  async function read(resolveData: HomeDataResolver, ids: readonly string[] | null): Promise<HomeData | null> {
    const { displayed, snapshot } = home.get();
    const shown = displayed ?? snapshot?.data;
    const tokens = ids ? enrichment.tokens() : shown?.recommendationTokens;
    const resolved = await resolveData(ids ?? shown?.userRecommendedVideos.map(({ id }) => id) ?? []);
    return isUsableHome(resolved) ? withTokens(resolved, tokens) : null;
  }

  /** The same record for the same content, so that preparing it again changes nothing. */
  function withTokens(resolved: HomeData, recommendationTokens: HomeData['recommendationTokens']): HomeData {
    if (latest?.resolved !== resolved || latest.candidate.recommendationTokens !== recommendationTokens) {
      // What is the same as on the page stays the same record, so that only what differs is drawn anew.
      const { displayed } = home.get();
      latest = { resolved, candidate: replaceEqualDeep(displayed, { ...resolved, recommendationTokens }) };
    }
    return latest.candidate;
  }

  /** Keeps complete content for the moment when the reader wants it. */
  function holdReady(candidate: HomeData): void {
    home.publish({ candidate, candidateIsPending: true, newContentAvailable: sight.wouldChange(candidate) });
    keepPending(candidate);
  }

  /** For the next start, should it come before a reader has taken up the newer content. */
  function keepPending(data: HomeData): void {
    const { snapshot } = home.get();
    if (!snapshot || !home.isSnapshotDue() || (pending?.data === data && pending.snapshot === snapshot)) return;
    pending = { data, snapshot };
    storage.writePending(snapshot, data, home.generationGuard());
  }

  /** Content goes onto the page by itself only where nothing was ever stored. */
  async function adoptFirst(data: HomeData, isCurrent: () => boolean): Promise<void> {
    const { snapshot, refreshing } = home.get();
    if (snapshot || refreshing) return;
    await adopt(data, { consumeRound: false });
    // A full device keeps no content, but there still is some to show.
    if (isCurrent() && home.get().displayed === null) home.publish({ displayed: data, newContentAvailable: false });
  }

  /** What home shows once `data` has come without anybody's asking. */
  const onPage = (data: HomeData): HomeData => (sight.isBeingRead() && home.get().displayed) || data;

  /** Puts content onto the page and keeps it for the next start. Without the second there is no first. */
  async function adopt(
    data: HomeData,
    { maxAgeKind, isValid = () => true, consumeRound = true }: Adoption,
  ): Promise<HomeRefreshResult> {
    const { identity, locale, snapshot: before, displayed } = home.get();
    if (identity === null) return FAILED;
    const isSameHome = home.generationGuard();
    const isCurrent = () => isSameHome() && isValid();
    const offer = offers.latestId();
    const contentUpdated = !displayed || contentSignature(displayed) !== contentSignature(data);
    const usualAge = identity === HOME_SNAPSHOT_ANONYMOUS ? 'normal' : 'short';
    const snapshot: HomeSnapshot = {
      schemaVersion: HOME_SNAPSHOT_SCHEMA_VERSION,
      identity,
      locale,
      appliedAt: Date.now(),
      maxAgeKind: maxAgeKind ?? before?.maxAgeKind ?? usualAge,
      data,
    };
    try {
      await storage.writeAdopted(snapshot, isCurrent);
    } catch {
      return FAILED;
    }
    if (!isCurrent()) return FAILED;
    const login = firstLogin.present();
    if (login) login.baselinePending = false;
    const shown = onPage(data);
    home.publish({
      snapshot,
      displayed: shown,
      candidate: data,
      candidateIsPending: false,
      newContentAvailable: sight.wouldChange(data, shown),
      ...(consumeRound && offers.answer(offer)),
    });
    return { success: true, contentUpdated };
  }

  return {
    resolve,
    adopt,
    /** Today's general part, for a reader whose recommendations can't be had; null where there is none. */
    readGeneral: async (): Promise<HomeData | null> =>
      surroundings.resolveData ? read(surroundings.resolveData, null) : null,
  };
}

/** Every recommended talk is in the catalogue. */
function hasAll({ userRecommendedVideos }: HomeData, recommendedIds: readonly string[] | null): boolean {
  if (!recommendedIds) return false;
  const found = new Set(userRecommendedVideos.map(({ id }) => String(id)));
  return recommendedIds.every((id) => found.has(id));
}

const PASSING_FIELDS = new Set(['recommendationTokens', 'createdAt', 'updatedAt']);

/** Equal for contents that say the same, whenever they were written. */
const contentSignature = (data: HomeData): string =>
  JSON.stringify(data, (name, value) => (PASSING_FIELDS.has(name) ? undefined : value));
