/*
 * Passes on the browser's own class, or undefined where there is none.
 */
import type { EventSourceFacility } from './types';

export const EventSource = (globalThis as { EventSource?: unknown }).EventSource as EventSourceFacility;
