/** Whose home is prepared, in which language, and what is stored of it. */
import { createTurns } from '@/core/turns';
import { getCurrentLocale } from '@/i18n/locale';
import type { Enrichment } from './enrichment';
import type { HomeEntry } from './entry';
import type { FirstLoginRecord } from './firstLogin';
import type { FirstScreen } from './firstScreen';
import type { Offers } from './offers';
import { FORCED_PHASE_DEADLINE_MS, type Refreshes } from './refresh';
import type { Resolution } from './resolve';
import type { SyncRounds } from './round';
import {
  createLoginSnapshot,
  HOME_SNAPSHOT_ANONYMOUS,
  type HomeSnapshot,
  isHomeSnapshotDue,
  isUsableHome,
  normalizeHomeLocale,
} from './snapshot';
import { type HomeState, NOTHING_PREPARED } from './state';
import type { HomeStorage } from './storage';
import type { Surroundings } from './surroundings';

interface Owner {
  readonly identity: string;
  readonly locale: string;
}

interface Partners {
  readonly home: HomeState;
  readonly storage: HomeStorage;
  readonly firstScreen: FirstScreen;
  readonly surroundings: Surroundings;
  readonly firstLogin: FirstLoginRecord;
  readonly offers: Offers;
  readonly enrichment: Enrichment;
  readonly resolution: Resolution;
  readonly refreshes: Refreshes;
  readonly rounds: SyncRounds;
  readonly entry: HomeEntry;
}

export function createHomeOwner(partners: Partners) {
  const { home, storage, firstScreen, surroundings, firstLogin } = partners;
  const { offers, enrichment, resolution, refreshes, rounds, entry } = partners;

  /** Start-up's word on whose home comes first: if its content is too old, home may wait for newer. */
  let claim: (Owner & { readonly lapse: ReturnType<typeof setTimeout> }) | null = null;
  let isClaimMade = false;
  let hydration: Promise<void> = Promise.resolve();
  let areEarlierReleasesRemoved = false;
  /** Home has been in front with more than its loader. */
  let hasBeenSeen = false;
  home.subscribe(() => {
    const { visible, displayed } = home.get();
    hasBeenSeen ||= visible && displayed !== null;
  });
  const confirmations = createTurns();

  const isOwner = ({ identity, locale }: Owner): boolean => home.isOf(identity) && home.get().locale === locale;

  const dropClaim = (): void => {
    clearTimeout(claim?.lapse);
    claim = null;
  };

  /** Makes home this reader's; settles when what is stored for them has been read. Never rejects. */
  function ensure(
    identity: string,
    options: { readonly locale?: string; readonly isFirstLogin?: boolean } = {},
  ): Promise<void> {
    const before = home.get();
    const locale = normalizeHomeLocale(options.locale ?? (before.locale || getCurrentLocale()));
    const isSameIdentity = identity === before.identity;
    const identityGeneration = before.identityGeneration + (isSameIdentity ? 0 : 1);
    const isFirstLogin =
      options.isFirstLogin === true && identity !== HOME_SNAPSHOT_ANONYMOUS && !firstLogin.isKnown(identityGeneration);
    if (isSameIdentity && locale === before.locale && !isFirstLogin) return hydration;

    const generation = before.generation + 1;
    if (isFirstLogin) firstLogin.begin(generation, identityGeneration);
    // A reader without an account has no recommendations to wait for.
    enrichment.reset(identity === HOME_SNAPSHOT_ANONYMOUS ? [] : null);
    offers.passRoundTo(generation);
    refreshes.forget();

    home.publish({ ...NOTHING_PREPARED, identity, locale, generation, identityGeneration });
    const isSameHome = home.generationGuard();
    const isLocaleOnly = isSameIdentity && locale !== before.locale;
    hydration = hydrate({ identity, locale }, isSameHome).then(() => {
      // A renewal asks for them by itself.
      if (isLocaleOnly && isSameHome() && !home.isColdStart()) void fetchRecommendationsAgain(identity);
    });
    // After the reading: home waits for that.
    if (!areEarlierReleasesRemoved) storage.removeEarlierReleases();
    areEarlierReleasesRemoved = true;
    return hydration;
  }

  async function fetchRecommendationsAgain(identity: string): Promise<void> {
    if (!surroundings.requestEnrichment || identity === HOME_SNAPSHOT_ANONYMOUS) return;
    try {
      await surroundings.requestEnrichment(identity);
      await resolution.resolve();
    } catch {
      // Home shows what it has; the next sync asks again.
    }
  }

  async function hydrate(owner: Owner, isCurrent: () => boolean): Promise<void> {
    const [snapshot] = await Promise.all([
      firstLogin.present() ? readForSignIn(owner, isCurrent) : storage.read(owner.identity, owner.locale, isCurrent),
      firstScreen.recall(owner.identity, owner.locale),
    ]);
    if (!isCurrent()) return;

    const isClaimed = claim?.identity === owner.identity && claim.locale === owner.locale;
    if (isClaimed) dropClaim();
    // A start that was slow already isn't held up any further; whoever comes back in a running app is.
    const mayWait = isClaimed || hasBeenSeen || firstLogin.present() !== undefined;
    const dueLoader = mayWait && snapshot !== null && isHomeSnapshotDue(snapshot) && surroundings.isOnline !== false;
    home.publish({
      snapshot,
      displayed: dueLoader ? null : (snapshot?.data ?? null),
      hydrated: true,
      homeLoaderVisibility: { pullAtom: false, dueLoader },
    });
    if (dueLoader) entry.startColdStart();
    void rounds.prepare();
    void resolution.resolve();
  }

  /**
   * Whoever signs in finds the home that they left. Where that is too old, or there is none, they begin with the general
   * part of what a guest has seen since, unless that is too old itself, and else with the catalogue's.
   */
  async function readForSignIn({ identity, locale }: Owner, isCurrent: () => boolean): Promise<HomeSnapshot | null> {
    const own = await storage.read(identity, locale, isCurrent);
    const guest = await storage.read(HOME_SNAPSHOT_ANONYMOUS, locale, isCurrent);
    const login = firstLogin.present();
    if (!login || !isCurrent()) return null;
    const isGuestCurrent = guest !== null && isUsableHome(guest.data) && !isHomeSnapshotDue(guest);
    const isOwnOutdated = !own || (isHomeSnapshotDue(own) && own.appliedAt < (guest?.appliedAt ?? 0));
    login.baselinePending = !own && !isGuestCurrent;
    if (!isGuestCurrent || !isOwnOutdated) return own;
    const snapshot = createLoginSnapshot(identity, locale, login.appliedAt, guest.data);
    void storage.writeLogin(snapshot, home.identityGuard());
    return snapshot;
  }

  return {
    ensure,

    /** Start-up knows whose home comes first. Counts once a start, and for a few seconds. */
    claimForStart({ identity, locale }: Owner): void {
      if (isClaimMade) return;
      isClaimMade = true;
      const owner = { identity, locale: normalizeHomeLocale(locale) };
      const lapse = setTimeout(() => {
        // A reading that has begun still takes the claim when it ends.
        if (!isOwner(owner) || home.get().hydrated) claim = null;
      }, FORCED_PHASE_DEADLINE_MS);
      claim = { ...owner, lapse };
      const { hydrated, homeLoaderVisibility } = home.get();
      if (!isOwner(owner) || !hydrated) return;
      dropClaim();
      if (!home.isSnapshotDue() || surroundings.isOnline === false) return;
      home.publish({ displayed: null, homeLoaderVisibility: { ...homeLoaderVisibility, dueLoader: true } });
      entry.startColdStart();
    },

    /** The services know this account: the homes of other accounts leave the device. Never rejects. */
    async confirm(identity: string, _authenticationGeneration?: number): Promise<void> {
      if (identity === HOME_SNAPSHOT_ANONYMOUS || !home.isOf(identity)) return;
      const isLatest = confirmations.take();
      const isSameIdentity = home.identityGuard();
      await storage.purgeOtherAccounts(identity, () => isLatest() && isSameIdentity());
    },

    /** Nobody's home any more. The stored content stays for the next sign-in where `preserveSnapshot` is set. Never rejects. */
    async clear(
      options: { readonly identity?: string | null; readonly preserveSnapshot?: boolean } = {},
    ): Promise<void> {
      const { identity, generation, identityGeneration } = home.get();
      dropClaim();
      enrichment.reset(null);
      offers.dropRound();
      refreshes.forget();
      home.publish({
        ...NOTHING_PREPARED,
        identity: null,
        locale: '',
        generation: generation + 1,
        identityGeneration: identityGeneration + 1,
      });
      await storage.clear(options.identity ?? identity, options.preserveSnapshot === true);
    },
  };
}
