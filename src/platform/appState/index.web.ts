import { createSource } from '../observable';
import { page } from '../page';
import { addSwitch } from '../testConsole';
import type { AppState, AppStateFacility } from './types';

const read = (): AppState => (page?.document.visibilityState === 'hidden' ? 'background' : 'active');

const source = createSource<AppState>(read());
page?.document.addEventListener('visibilitychange', () => source.set(read()));
addSwitch('setAppState', source.set);

export const appState: AppStateFacility = source;
