import { useAppAvailabilityStore } from '@/core/stores/appAvailabilityStore';
import { claimLoginGathering, ownsLoginGathering } from './gathering';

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
