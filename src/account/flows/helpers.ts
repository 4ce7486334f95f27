import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { toError } from '@/core/toError';

const generations = new Map<string, number>();

/**
 * A newer call of the same flow makes the older ones stale. Flows are told apart by key, not by a token of their own: others
 * end them by it, too, as a sign-out ends each data fetch.
 */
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
    ErrorTracker.logError(toError(error));
    return undefined;
  }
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

/** The talks of a list that the service sent, each once, in its order. */
export function reduceToIds(items: readonly { readonly id?: unknown; readonly type?: unknown }[]): number[] {
  const ids = items.filter(({ type }) => type === 't').map(({ id }) => Number(id ?? 0));
  return [...new Set(ids.filter(Boolean))];
}
