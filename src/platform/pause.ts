import type { AppState } from './appState/types';
import type { ConnectivityFacility } from './connectivity/types';
import type { Observable } from './observable';

export interface PausePartners {
  readonly appState: Observable<AppState>;
  readonly connectivity: Pick<ConnectivityFacility, 'refresh'>;
}

/** Timers rest while nobody sees the app; then the pause is as long as the device takes to answer a question. */
export function pause(milliseconds: number, { appState, connectivity }: PausePartners): Promise<void> {
  return new Promise((resolve) => {
    const end = () => {
      clearTimeout(timer);
      unfollow();
      resolve();
    };
    const askDevice = () => void connectivity.refresh().then(end, end);
    const timer = setTimeout(end, milliseconds);
    const unfollow = appState.subscribe((state) => state !== 'active' && askDevice());
    if (appState.current() !== 'active') askDevice();
  });
}
