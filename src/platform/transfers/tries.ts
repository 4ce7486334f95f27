/** The service may have what was asked for, but can't answer now. */
export const isBusy = (status: number): boolean => status >= 500 || status === 408 || status === 429;

/** For a broken line and a busy service alike: a minute and a half in all. */
export const MOST_TRIES = 10;

const SHORTEST_REST_MS = 500; // a device notices a moment after its sockets that it is offline
const LONGEST_REST_MS = 16_000;

/** How long to wait after so many tries. */
export const restMs = (tries: number): number => Math.min(LONGEST_REST_MS, SHORTEST_REST_MS * 2 ** tries);
