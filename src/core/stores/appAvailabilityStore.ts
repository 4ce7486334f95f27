import { create } from 'zustand';
import { runStartupHandler } from './startupHandlers';

/** Where the app stands in its start-up. In memory only. */
export interface AppAvailabilityState {
  /** The global loading overlay is wanted. */
  readonly isGathering: boolean;
  readonly homeScreenDataLoading: boolean;
  readonly libraryRefreshing: boolean;
  /** When the latest start-up run finished (ms since the epoch); 0 until then. */
  readonly hasStartedUp: number;
  /** The saved stores have loaded, or waiting for them was given up. */
  readonly hasRehydrated: boolean | null;
  /** When the user last entered the app, signed in or not (ms since the epoch); 0 while outside. */
  readonly isInside: number;
  globalGatheringShow(): void;
  globalGatheringHide(): void;
  homeScreenDataLoadingStarted(): void;
  homeScreenDataLoadingComplete(): void;
  libraryRefreshStarted(): void;
  libraryRefreshComplete(): void;
  appStartedUp(): void;
  appShouldStartUp(): void;
  appRehydrated(): void;
  appIsInsideSet(isInside: number): void;
}

// Fields are written before a handler starts, so that it reads the new values.
export const useAppAvailabilityStore = create<AppAvailabilityState>()((set) => ({
  isGathering: true,
  homeScreenDataLoading: false,
  libraryRefreshing: false,
  hasStartedUp: 0,
  hasRehydrated: null,
  isInside: 0,
  globalGatheringShow: () => set({ isGathering: true }),
  globalGatheringHide: () => set({ isGathering: false }),
  homeScreenDataLoadingStarted: () => set({ homeScreenDataLoading: true }),
  homeScreenDataLoadingComplete: () => set({ homeScreenDataLoading: false, libraryRefreshing: false }),
  libraryRefreshStarted: () => set({ libraryRefreshing: true }),
  libraryRefreshComplete: () => set({ libraryRefreshing: false }),
  appStartedUp: () => {
    set({ hasStartedUp: Date.now() });
    void runStartupHandler('syncAnalyticsProfile');
  },
  appShouldStartUp: () => void runStartupHandler('startup'),
  appRehydrated: () => {
    set({ hasRehydrated: true });
    void runStartupHandler('initialization');
  },
  appIsInsideSet: (isInside) => set({ isInside }),
}));
