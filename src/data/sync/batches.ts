import { createBreaks } from '@/platform/breaks';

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

/** So many rows are read or looked at in a moment. */
const ROWS_A_LOOK = 100;

/** Hands the items on batch by batch, one after the other, with pauses between them. Stops at the first that throws. */
export async function processInBatches<T, R>(
  items: Iterable<T>,
  batchSize: number,
  work: (batch: readonly T[], start: number) => R | Promise<R>,
  { yieldEvery = SYNC_CONFIG.YIELD_EVERY_BATCHES, pauseMs = SYNC_CONFIG.MIN_PAUSE_MS }: BatchOptions = {},
): Promise<R[]> {
  const size = Math.min(batchSize, SYNC_CONFIG.BATCH_SIZE);
  const results: R[] = [];
  let batch: T[] = [];
  let start = 0;
  const handOn = async () => {
    const number = results.length + 1;
    if (number > 1 && number % SYNC_CONFIG.LONG_PAUSE_EVERY === 0) await yieldToUILong();
    else if (number > 1 && number % yieldEvery === 0) await yieldToUI(pauseMs);
    results.push(await work(batch, start));
    start += batch.length;
    batch = [];
  };
  await visitWithBreaks(items, (item) => {
    batch.push(item);
    if (batch.length === size) return handOn();
  });
  if (batch.length > 0) await handOn();
  return results;
}

/** Goes through a list that may be the whole catalogue's. */
export async function visitWithBreaks<T>(items: Iterable<T>, visit: (item: T) => unknown): Promise<void> {
  const takeBreak = createBreaks();
  let count = 0;
  for (const item of items) {
    const visited = visit(item);
    if (visited instanceof Promise) await visited;
    if (++count % ROWS_A_LOOK === 0) await takeBreak();
  }
}

/** As many rows as one statement can bind. */
export function getSafeBatchSize(wanted: number, fieldCount: number): number {
  return Math.max(1, Math.min(wanted, Math.floor(SYNC_CONFIG.SQLITE_MAX_VARIABLES / Math.max(1, fieldCount))));
}
