/*
 * Phones get the class that reads events from a plain request.
 */
import { RequestEventSource } from './requestEventSource';
import type { EventSourceFacility } from './types';

export const EventSource: EventSourceFacility = RequestEventSource;
