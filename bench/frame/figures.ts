import type { BrowserContext } from '@playwright/test';

export interface Figure {
  readonly ms: number;
  /** The figure is a number of things, and no time. */
  readonly isCount?: boolean;
  /** The least that it could take on this machine in this run: the same work in memory, or alone on a page. */
  readonly leastMs?: number;
}

/** Figures by what was measured, in the order in which they are shown. */
export type Figures = Readonly<Record<string, Figure>>;

export interface Bench {
  /** A browser as on its first day, with a profile on disk. A private window is over ten times slower in storage. */
  browser(): Promise<BrowserContext>;
  /** Address of the built app and its services. */
  server(): Promise<string>;
}

export const ROUNDS = 9;

export const median = (values: readonly number[]) => [...values].sort((a, b) => a - b)[values.length >> 1] ?? 0;

export async function time(work: () => unknown): Promise<number> {
  const start = performance.now();
  await work();
  return performance.now() - start;
}
