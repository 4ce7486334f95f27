import { createSource } from '../observable';
import { page } from '../page';
import { addSwitch } from '../testConsole';
import type { AppState } from './types';

let covers = 0;
const read = (): AppState => (covers > 0 || page?.document.visibilityState === 'hidden' ? 'background' : 'active');

export const pageState = createSource<AppState>(read());
page?.document.addEventListener('visibilitychange', () => pageState.set(read()));
addSwitch('setAppState', pageState.set);

/** For what a phone shows in place of the app: until the returned call the app is in the background. */
export function coverApp(): () => void {
  covers += 1;
  pageState.set(read());
  return () => {
    covers -= 1;
    pageState.set(read());
  };
}
