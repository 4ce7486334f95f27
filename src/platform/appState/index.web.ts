/*
 * Takes the app's state on the web from the page's.
 */
import { pageState } from './pageState';
import type { AppStateFacility } from './types';

export const appState: AppStateFacility = pageState;
