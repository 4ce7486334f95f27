/**
 * The loading overlay over the whole app ("gathering") has one owner at a time. Start-up, sign-in and sign-out each claim
 * it and may overlap: the newest claim wins, and only its owner may hide the overlay or move the user inside.
 */
import { useAppAvailabilityStore } from '@/core/stores/appAvailabilityStore';

const ENTRY_TIMEOUT_MS = 5_000; // far longer than the longest screen transition

interface NavigationWait {
  readonly owner: number;
  readonly previousRouteKeys: readonly string[];
  readonly finish: (isComplete: boolean) => void;
}

let currentOwner = 0;
let wait: NavigationWait | undefined;

export function claimLoginGathering(): number {
  wait?.finish(false);
  currentOwner += 1;
  return currentOwner;
}

export const ownsLoginGathering = (owner: number): boolean => owner === currentOwner;

/**
 * Moves the user into the app and waits until the move has been seen to end. Resolves to false when a newer
 * claim took over; rejects when nothing arrived in time.
 */
export async function waitForLoginNavigation(
  owner: number,
  navigate: () => void,
  isAlreadyInside: boolean,
  isDestinationMounted: () => boolean = () => false,
  previousRouteKeys: readonly string[] = [],
): Promise<boolean> {
  if (!ownsLoginGathering(owner)) return false;
  if (isAlreadyInside) {
    navigate();
    return true;
  }
  wait?.finish(false);
  return new Promise((resolve, reject) => {
    const settle = (end: () => void) => {
      clearTimeout(timer);
      if (wait === mine) wait = undefined;
      end();
    };
    const timer = setTimeout(() => {
      settle(() =>
        isDestinationMounted() ? resolve(true) : reject(new Error('App entry transition did not complete')),
      );
    }, ENTRY_TIMEOUT_MS);
    const mine: NavigationWait = {
      owner,
      previousRouteKeys,
      finish: (isComplete) => settle(() => resolve(isComplete)),
    };
    wait = mine;
    try {
      navigate();
    } catch (error) {
      settle(() => reject(error));
    }
  });
}

export function cancelLoginNavigation(owner: number): void {
  if (wait?.owner === owner) wait.finish(false);
}

/** The root route with this key has finished opening. A route from before the wait does not end it. */
export function completeLoginNavigation(routeKey: string): void {
  if (wait && ownsLoginGathering(wait.owner) && !wait.previousRouteKeys.includes(routeKey)) wait.finish(true);
}

export interface LoginOverlay {
  show(): void;
  /** Does nothing once a newer flow has claimed it. */
  hide(): void;
}

/** Makes the caller the owner of the app's loading overlay, which stays as it is until then. */
export function claimLoginOverlay(): LoginOverlay {
  const owner = claimLoginGathering();
  const { globalGatheringShow, globalGatheringHide } = useAppAvailabilityStore.getState();
  return {
    show: globalGatheringShow,
    hide: () => {
      if (ownsLoginGathering(owner)) globalGatheringHide();
    },
  };
}

/** A second tap can reach a button before the overlay covers it, and must not send the same form again. */
export const isLoginUnderWay = (): boolean => useAppAvailabilityStore.getState().isGathering;
