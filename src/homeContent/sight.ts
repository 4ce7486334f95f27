/**
 * What a reader is looking at stays as it is. Content that came without their asking is stored at once, and takes its
 * place on the page once they have left it.
 */
import type { AppStateFacility } from '@/platform/appState/types';
import type { HomeState } from './state';

export type Sight = ReturnType<typeof createSight>;

export function createSight(home: HomeState, appState: Pick<AppStateFacility, 'subscribe'>) {
  let isAppAway = false;
  let isTouched = false;

  const isLookedAt = () => home.get().visible && !isAppAway;

  function showStored(): void {
    const { snapshot, displayed } = home.get();
    if (snapshot && displayed && !isLookedAt()) home.publish({ displayed: snapshot.data });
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
    /** To be called when the snapshot in force has changed beside what home shows. */
    showStored,
    /** Whether today's talks may take the place of those that came with the app. */
    isBeingRead: (): boolean => isLookedAt() && isTouched && !home.get().refreshing,
  };
}
