/** The first sign-in of an account on this device: general content stands in until its own has been offered. */
import type { HomeState } from './state';

interface FirstLogin {
  readonly identityGeneration: number;
  readonly generation: number;
  readonly appliedAt: number;
  /** The general content that stands in at first is still to be found. */
  baselinePending: boolean;
  /** The account's own content is still to be offered. */
  offerPending: boolean;
  offerId: number | null;
  hasEnteredHome: boolean;
}

export type FirstLoginRecord = ReturnType<typeof createFirstLoginRecord>;

export function createFirstLoginRecord(home: HomeState) {
  let latest: FirstLogin | undefined;
  return {
    /** The one that opened the present generation. */
    present: () => (latest?.generation === home.get().generation ? latest : undefined),
    isKnown: (identityGeneration: number): boolean => latest?.identityGeneration === identityGeneration,
    begin(generation: number, identityGeneration: number): void {
      latest = {
        identityGeneration,
        generation,
        appliedAt: Date.now(),
        baselinePending: true,
        offerPending: true,
        offerId: null,
        hasEnteredHome: false,
      };
    },
  };
}
