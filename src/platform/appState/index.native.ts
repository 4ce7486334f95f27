import { AppState as Device } from 'react-native';
import { createSource } from '../observable';
import type { AppState, AppStateFacility } from './types';

/** Android also knows "unknown" before the first activity; nobody sees the app then. */
const read = (state: string | null): AppState => (state === 'active' || state === 'inactive' ? state : 'background');

const source = createSource<AppState>(read(Device.currentState));
Device.addEventListener('change', (state) => source.set(read(state)));

export const appState: AppStateFacility = source;
