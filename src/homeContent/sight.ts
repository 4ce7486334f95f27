/**
 * What a reader is looking at stays as it is. Content that came without their asking is stored at once, and takes its
 * place on the page once they have left it.
 */
import type { AppStateFacility } from '@/platform/appState/types';
import type { HomeData } from './snapshot';
import { type HomeState, WITHDRAWN_OFFER } from './state';
import type { Surroundings } from './surroundings';
import { type HomeOverlays, isVisibleHomeChange } from './visibleHome';

export type Sight = ReturnType<typeof createSight>;

export function createSight(
  home: HomeState,
  surroundings: Surroundings,
  appState: Pick<AppStateFacility, 'subscribe'>,
) {
  let isAppAway = false;
  let isTouched = false;

  const isLookedAt = () => home.get().visible && !isAppAway;

  function showStored(): void {
    const { snapshot, displayed, candidate } = home.get();
    if (!snapshot || !displayed || displayed === snapshot.data || isLookedAt()) return;
    const newContentAvailable = candidate !== null && wouldChange(candidate, snapshot.data);
    home.publish({ displayed: snapshot.data, newContentAvailable, ...(!newContentAvailable && WITHDRAWN_OFFER) });
  }

  /** Whether a reader would see a difference to what home shows, or will show once its loader goes. */
  function wouldChange(candidate: HomeData, shown = home.get().displayed ?? home.get().snapshot?.data): boolean {
    return !shown || isVisibleHomeChange(shown, candidate, currentOverlays());
  }

  function currentOverlays(): HomeOverlays {
    let overlays: Partial<HomeOverlays> | undefined;
    try {
      overlays = surroundings.provideOverlays?.();
    } catch {
      // The titles and pictures of the catalogue itself will do for the comparison.
    }
    return { translatedTitles: overlays?.translatedTitles ?? {}, downloadedImages: overlays?.downloadedImages ?? {} };
  }

  function leave(): void {
    isTouched = false;
    showStored();
  }

  appState.subscribe((state) => {
    isAppAway = state === 'background';
    if (isAppAway) leave();
  });

  return {
    /** The reader has scrolled or touched home. */
    touch(): void {
      isTouched = true;
    },
    leave,
    wouldChange,
    /** To be called when the snapshot in force has changed beside what home shows. */
    showStored,
    /** Whether today's talks may take the place of those that came with the app. */
    isBeingRead: (): boolean => isLookedAt() && isTouched && !home.get().refreshing,
  };
}
