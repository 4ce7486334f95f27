export interface Throttle<T> {
  push(value: T): void;
  /** Drops the value that waits; the next one is handled at once. */
  cancel(): void;
  /** Handles the value that waits, if there is one, now. */
  flush(): void;
}

/**
 * Handles a value at once after a quiet spell, and then the latest one an interval. Goes by the clock, not by its timer
 * alone: in the background timers may rest while values still arrive. A clock that was set back holds nothing back.
 */
export function createThrottle<T>(handle: (value: T) => void, intervalMs: () => number): Throttle<T> {
  let handledAt = Number.NEGATIVE_INFINITY;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let latest: T;

  const settle = () => {
    clearTimeout(timer);
    timer = undefined;
  };
  const handleLatest = () => {
    settle();
    handledAt = Date.now();
    handle(latest);
  };
  return {
    push(value) {
      latest = value;
      const sinceMs = Date.now() - handledAt;
      const restMs = intervalMs() - sinceMs;
      if (restMs <= 0 || sinceMs < 0) handleLatest();
      else timer ??= setTimeout(handleLatest, restMs);
    },
    cancel() {
      settle();
      handledAt = Number.NEGATIVE_INFINITY;
    },
    flush() {
      if (timer) handleLatest();
    },
  };
}
