import { createTurns } from '../turns';

/** Carried by work that can become stale; it asks after each wait whether it still counts. */
export interface GenerationToken {
  isCurrent(): boolean;
  /** For good. */
  invalidate(): void;
}

export function createGenerationToken(): GenerationToken {
  const turns = createTurns();
  return { isCurrent: turns.take(), invalidate: turns.take };
}
