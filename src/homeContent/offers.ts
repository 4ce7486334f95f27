/** What may be offered to the reader: once what each content sync brought, and once an account's own content. */
import type { FirstLoginRecord } from './firstLogin';
import { type HomeState, WITHDRAWN_OFFER } from './state';

/** One successful content sync on its way to an offer. */
interface SyncRound {
  readonly id: number;
  /** null while nobody's home is prepared; the first identity takes the round over. */
  generation: number | null;
  /** The attempt to fetch recommendations that the round waits for; null until there is one. */
  attempt: number | null;
  /** The round has asked for recommendations itself. */
  isRequested: boolean;
}

export type Offers = ReturnType<typeof createOffers>;

export function createOffers(home: HomeState, firstLogin: FirstLoginRecord) {
  let lastId = 0;
  let round: SyncRound | null = null;
  const nextId = () => {
    lastId += 1;
    return lastId;
  };
  const presentRound = () => (round?.generation === home.get().generation ? round : null);

  return {
    presentRound,
    openRound(): void {
      const { identity, generation } = home.get();
      round = { id: nextId(), generation: identity === null ? null : generation, attempt: null, isRequested: false };
      home.publish(WITHDRAWN_OFFER);
    },
    /** A sync may have ended before anybody's home was there to profit from it. */
    passRoundTo(generation: number): void {
      if (round?.generation === null) round.generation = generation;
      else round = null;
    },
    dropRound(): void {
      round = null;
    },

    /** The recommendations are fetched anew: what follows from them is what may be offered. */
    waitFor(attempt: number): void {
      const login = firstLogin.present();
      // The offer was made before anybody could see it: it comes again with what this attempt brings.
      if (login && !login.hasEnteredHome && home.get().promptReady) login.offerPending = true;
      const present = presentRound();
      if (present) present.attempt = attempt;
    },
    /** The content that this attempt completed is ready. */
    make(attempt: number): void {
      const login = firstLogin.present();
      const ready = presentRound()?.attempt === attempt ? round : null;
      if (!ready && !login?.offerPending) return;
      const updateId = ready?.id ?? login?.offerId ?? nextId();
      if (login?.offerPending) {
        login.offerPending = false;
        login.offerId = updateId;
      }
      if (ready) round = null;
      if (home.get().newContentAvailable) home.publish({ promptReady: true, updateId });
    },

    latestId: (): number | null => round?.id ?? home.get().updateId,
    /** The reader has taken up this offer; what to publish of it. */
    answer(id: number | null): Partial<typeof WITHDRAWN_OFFER> {
      if (round?.id === id) round = null;
      return home.get().updateId === id ? WITHDRAWN_OFFER : {};
    },
  };
}
