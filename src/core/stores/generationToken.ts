/** Carried by work that can become stale; it asks after each wait whether it still counts. */
export interface GenerationToken {
  isCurrent(): boolean;
  /** For good. */
  invalidate(): void;
}

export function createGenerationToken(): GenerationToken {
  let current = true;
  return {
    isCurrent: () => current,
    invalidate: () => {
      current = false;
    },
  };
}
