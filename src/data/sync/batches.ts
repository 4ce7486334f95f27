export const SYNC_CONFIG = {
  /** The most rows or ids that are written at once: many, since a transaction costs more than the rows in it. */
  BATCH_SIZE: 1000,
  /** Bound values of one statement; every SQLite takes as many. */
  SQLITE_MAX_VARIABLES: 900,
  YIELD_EVERY_BATCHES: 3,
  MIN_PAUSE_MS: 0,
  LONG_PAUSE_EVERY: 30,
  LONG_PAUSE_MS: 1,
} as const;

const wait = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms));

/** Lets the interface have its turn. */
export const yieldToUI = (pauseMs: number = SYNC_CONFIG.MIN_PAUSE_MS): Promise<void> => wait(pauseMs);
export const yieldToUILong = (): Promise<void> => wait(SYNC_CONFIG.LONG_PAUSE_MS || SYNC_CONFIG.MIN_PAUSE_MS);

export interface BatchOptions {
  readonly yieldEvery?: number;
  readonly pauseMs?: number;
}

/** Hands the list on slice by slice, one after the other, with pauses between them. Stops at the first that throws. */
export async function processInBatches<T, R>(
  items: readonly T[],
  batchSize: number,
  work: (batch: readonly T[], start: number) => R | Promise<R>,
  { yieldEvery = SYNC_CONFIG.YIELD_EVERY_BATCHES, pauseMs = SYNC_CONFIG.MIN_PAUSE_MS }: BatchOptions = {},
): Promise<R[]> {
  const size = Math.min(batchSize, SYNC_CONFIG.BATCH_SIZE);
  const results: R[] = [];
  for (let start = 0; start < items.length; start += size) {
    const batch = results.length + 1;
    if (batch > 1 && batch % SYNC_CONFIG.LONG_PAUSE_EVERY === 0) await yieldToUILong();
    else if (batch > 1 && batch % yieldEvery === 0) await yieldToUI(pauseMs);
    results.push(await work(items.slice(start, start + size), start));
  }
  return results;
}

/** Few enough to be gone through within one frame. */
const SLICE_SIZE = 5000;

/** Goes through a list that may be the whole catalogue's, with pauses. */
export async function visitInSlices<T>(list: readonly T[], visit: (item: T) => void): Promise<void> {
  for (let start = 0; start < list.length; start += SLICE_SIZE) {
    if (start > 0) await yieldToUI();
    for (const item of list.slice(start, start + SLICE_SIZE)) visit(item);
  }
}

/** As many rows as one statement can bind. */
export function getSafeBatchSize(wanted: number, fieldCount: number): number {
  return Math.max(1, Math.min(wanted, Math.floor(SYNC_CONFIG.SQLITE_MAX_VARIABLES / Math.max(1, fieldCount))));
}
