import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';

const generations = new Map<string, number>();

/** A newer call of the same flow makes the older ones stale. */
export function nextGeneration(key: string): number {
  const generation = (generations.get(key) ?? 0) + 1;
  generations.set(key, generation);
  return generation;
}

/** To be asked after each wait: a stale flow stores, opens and reports nothing more. */
export function isSuperseded(key: string, generation: number): boolean {
  return (generations.get(key) ?? 0) !== generation;
}

/** Work that may fail without harm: the failure is reported, and nothing comes back. */
export async function optionalLoginWork<A extends unknown[], T>(
  work: (...args: A) => T | PromiseLike<T>,
  ...args: A
): Promise<T | undefined> {
  try {
    return await work(...args);
  } catch (error) {
    ErrorTracker.logError(error instanceof Error ? error : new Error(String(error)));
    return undefined;
  }
}

export interface Wait extends Promise<true> {
  /** The wait then never ends. */
  cancel(): void;
}

export function wait(milliseconds: number): Wait {
  let timer: ReturnType<typeof setTimeout>;
  const ended = new Promise<true>((resolve) => {
    timer = setTimeout(() => resolve(true), milliseconds);
  });
  return Object.assign(ended, { cancel: () => clearTimeout(timer) });
}

function cancel(work: unknown): void {
  if (typeof work === 'object' && work && 'cancel' in work && typeof work.cancel === 'function') work.cancel();
}

type Entries = Readonly<Record<string, () => PromiseLike<unknown>>>;

/** Starts all works; answers with the name and value of the first to end, or fails when that one fails. */
export async function raceLoginWork<E extends Entries>(
  entries: E,
): Promise<{ readonly [K in keyof E]?: Awaited<ReturnType<E[K]>> }> {
  const started: PromiseLike<unknown>[] = [];
  try {
    return await Promise.race(
      Object.entries(entries).map(async ([name, start]) => {
        const work = start();
        started.push(work);
        return { [name]: await work } as { [K in keyof E]?: Awaited<ReturnType<E[K]>> };
      }),
    );
  } finally {
    started.forEach(cancel);
  }
}

export const TIMED_OUT = Symbol('timed out');

/** The work's result, or `TIMED_OUT` when it takes longer; the work itself goes on. */
export async function withTimeout<T>(work: PromiseLike<T>, milliseconds: number): Promise<T | typeof TIMED_OUT> {
  const limit = wait(milliseconds);
  try {
    return await Promise.race([work, limit.then((): typeof TIMED_OUT => TIMED_OUT)]);
  } finally {
    limit.cancel();
  }
}

/** The talks of a list that the service sent, each once, in its order. */
export function reduceToIds(items: readonly { readonly id?: unknown; readonly type?: unknown }[]): number[] {
  const ids = items.filter(({ type }) => type === 't').map(({ id }) => Number(id ?? 0));
  return [...new Set(ids.filter(Boolean))];
}
