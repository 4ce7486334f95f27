/** Whose home is prepared, in which language, and what is stored of it. */
import type { UserData } from '@/core/userTypes';
import { getCurrentLocale } from '@/i18n/locale';
import { recallFirstScreen } from './firstScreen';
import { FORCED_PHASE_DEADLINE_MS, memory } from './memory';
import { refreshHome } from './refresh';
import { ownerOf, resolveHomePreparation, wouldChange } from './resolve';
import { preparePendingSyncRound } from './round';
import { createLoginSnapshot, HOME_SNAPSHOT_ANONYMOUS, isHomeSnapshotDue, normalizeHomeLocale } from './snapshot';
import {
  clearStoredHome,
  purgeOtherAccounts,
  readAnonymousHome,
  readStoredHome,
  removeEarlierReleases,
  type StoredHome,
  writeLoginSnapshot,
} from './snapshotStorage';
import {
  currentFirstLogin,
  getHomePreparationState,
  isHomeIdentityCurrent,
  isSnapshotInForceDue,
  NOTHING_PREPARED,
  publish,
} from './state';

export { normalizeHomeLocale };

/** Whose home it is: "anonymous", or the account's id; null while a signed-in account has none. */
export function getHomeIdentity({
  isAuthenticated,
  profile,
}: Pick<UserData, 'isAuthenticated' | 'profile'>): string | null {
  if (!isAuthenticated) return HOME_SNAPSHOT_ANONYMOUS;
  const id = profile?.userVykIdInt || profile?.userVykId || profile?.id;
  return id ? String(id) : null;
}

interface Owner {
  readonly identity: string;
  readonly locale: string;
}

/** Start-up's word on whose home comes first: if its content is too old, home may wait for newer. */
let claim: (Owner & { readonly lapse: ReturnType<typeof setTimeout> }) | null = null;
let isClaimMade = false;
let hydration: Promise<void> = Promise.resolve();
let areEarlierReleasesRemoved = false;
let latestConfirmation = 0;

const isOwner = ({ identity, locale }: Owner): boolean => {
  const state = getHomePreparationState();
  return state.identity === identity && state.locale === locale;
};

/** Makes home this reader's; settles when what is stored for them has been read. Never rejects. */
export function ensureHomeIdentity(
  identity: string,
  options: { readonly locale?: string; readonly isFirstLogin?: boolean } = {},
): Promise<void> {
  const before = getHomePreparationState();
  const locale = normalizeHomeLocale(options.locale ?? (before.locale || getCurrentLocale()));
  const isSameIdentity = identity === before.identity;
  const identityGeneration = before.identityGeneration + (isSameIdentity ? 0 : 1);
  const isFirstLogin =
    options.isFirstLogin === true &&
    identity !== HOME_SNAPSHOT_ANONYMOUS &&
    memory.firstLogin?.identityGeneration !== identityGeneration;
  if (isSameIdentity && locale === before.locale && !isFirstLogin) return hydration;

  const generation = before.generation + 1;
  if (isFirstLogin) {
    memory.firstLogin = {
      identityGeneration,
      generation,
      appliedAt: Date.now(),
      baselinePending: true,
      offerPending: true,
      offerId: null,
      hasEnteredHome: false,
    };
  }
  forgetWork();
  // A reader without an account has no recommendations to wait for.
  memory.recommendedIds = identity === HOME_SNAPSHOT_ANONYMOUS ? [] : null;
  // A sync may have ended before anybody's home was there to profit from it.
  memory.round = memory.round?.generation === null ? { ...memory.round, generation } : null;

  publish({ ...NOTHING_PREPARED, identity, locale, generation, identityGeneration });
  const isLocaleOnly = isSameIdentity && locale !== before.locale;
  hydration = hydrate({ identity, locale }, generation).then(() => {
    if (isLocaleOnly && getHomePreparationState().generation === generation) void fetchRecommendationsAgain(identity);
  });
  // After the reading: home waits for that.
  if (!areEarlierReleasesRemoved) removeEarlierReleases();
  areEarlierReleasesRemoved = true;
  return hydration;
}

/** What was begun for an earlier reader ends without effect. */
function forgetWork(): void {
  memory.enrichmentAttempt += 1;
  memory.isEnrichmentRunning = false;
  memory.recommendationTokens = {};
  memory.refresh = null;
  memory.coldStart = null;
}

async function fetchRecommendationsAgain(identity: string): Promise<void> {
  if (!memory.requestEnrichment || identity === HOME_SNAPSHOT_ANONYMOUS) return;
  try {
    await memory.requestEnrichment(identity);
    await resolveHomePreparation();
  } catch {
    // Home shows what it has; the next sync asks again.
  }
}

async function hydrate(owner: Owner, generation: number): Promise<void> {
  const isCurrent = () => getHomePreparationState().generation === generation;
  const [{ snapshot, pending }] = await Promise.all([
    currentFirstLogin()
      ? takeOverAnonymousHome(owner, isCurrent)
      : readStoredHome(owner.identity, owner.locale, isCurrent),
    recallFirstScreen(owner.identity, owner.locale),
  ]);
  if (!isCurrent()) return;

  const isClaimed = claim?.identity === owner.identity && claim.locale === owner.locale;
  if (isClaimed) dropClaim();
  const dueLoader = isClaimed && snapshot !== null && isHomeSnapshotDue(snapshot) && memory.isOnline !== false;
  // Before the content is known, so that nobody takes it for what home will show.
  if (dueLoader) startColdStartPhase(generation);
  publish({
    snapshot,
    displayed: dueLoader ? null : (snapshot?.data ?? null),
    hydrated: true,
    homeLoaderVisibility: { pullAtom: false, dueLoader },
    candidateIsPending: pending !== null,
    newContentAvailable: pending !== null && wouldChange(snapshot?.data ?? null, pending),
    ...(pending && { candidate: pending }),
  });
  void preparePendingSyncRound();
  void resolveHomePreparation();
}

/** The general part of home is the same for everyone, so a new account starts with what was on the screen. */
async function takeOverAnonymousHome({ identity, locale }: Owner, isCurrent: () => boolean): Promise<StoredHome> {
  const data = await readAnonymousHome(locale);
  const firstLogin = currentFirstLogin();
  if (!data || !firstLogin || !isCurrent()) return { snapshot: null, pending: null };
  const snapshot = createLoginSnapshot(identity, locale, firstLogin.appliedAt, data);
  void writeLoginSnapshot(snapshot, ownerOf(identity, firstLogin.identityGeneration));
  firstLogin.baselinePending = false;
  return { snapshot, pending: null };
}

function dropClaim(): void {
  clearTimeout(claim?.lapse);
  claim = null;
}

/** Start-up knows whose home comes first. Counts once a start, and for a few seconds. */
export function markHomeStartupIdentityReady({ identity, locale }: Owner): void {
  if (isClaimMade) return;
  isClaimMade = true;
  const owner = { identity, locale: normalizeHomeLocale(locale) };
  const lapse = setTimeout(() => {
    // A reading that has begun still takes the claim when it ends.
    if (!isOwner(owner) || getHomePreparationState().hydrated) claim = null;
  }, FORCED_PHASE_DEADLINE_MS);
  claim = { ...owner, lapse };
  const { hydrated, generation, homeLoaderVisibility } = getHomePreparationState();
  if (!isOwner(owner) || !hydrated) return;
  dropClaim();
  if (!isSnapshotInForceDue() || memory.isOnline === false) return;
  publish({ displayed: null, homeLoaderVisibility: { ...homeLoaderVisibility, dueLoader: true } });
  startColdStartPhase(generation);
}

/** Home shows its loader while old content is renewed; if that fails, the old content. */
function startColdStartPhase(generation: number): void {
  const phase = { generation, result: refreshHome('forced') };
  memory.coldStart = phase;
  void phase.result.then(({ success }) => {
    if (memory.coldStart === phase) memory.coldStart = null;
    const { generation: present, homeLoaderVisibility, snapshot } = getHomePreparationState();
    if (present !== generation) return;
    publish({
      homeLoaderVisibility: { ...homeLoaderVisibility, dueLoader: false },
      ...(!success && { displayed: snapshot?.data ?? null }),
    });
  });
}

/** The services know this account: the homes of other accounts leave the device. Never rejects. */
export async function confirmHomeAccount(identity: string, _authenticationGeneration?: number): Promise<void> {
  if (identity === HOME_SNAPSHOT_ANONYMOUS || !isHomeIdentityCurrent(identity)) return;
  latestConfirmation += 1;
  const confirmation = latestConfirmation;
  const isOwned = ownerOf(identity, getHomePreparationState().identityGeneration);
  await purgeOtherAccounts(identity, () => confirmation === latestConfirmation && isOwned());
}

/** Nobody's home any more. The stored content stays for the next sign-in where `preserveSnapshot` is set. Never rejects. */
export async function clearHomePreparation(
  options: { readonly identity?: string | null; readonly preserveSnapshot?: boolean } = {},
): Promise<void> {
  const state = getHomePreparationState();
  const identity = options.identity ?? state.identity;
  dropClaim();
  forgetWork();
  memory.recommendedIds = null;
  memory.round = null;
  publish({
    ...NOTHING_PREPARED,
    identity: null,
    locale: '',
    generation: state.generation + 1,
    identityGeneration: state.identityGeneration + 1,
  });
  await clearStoredHome(identity, options.preserveSnapshot === true);
}
