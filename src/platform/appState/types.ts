/*
 * Describes the app's state as an observable of three values.
 */
import type { Observable } from '../observable';

export type AppState = 'active' | 'inactive' | 'background';

export type AppStateFacility = Observable<AppState>;
