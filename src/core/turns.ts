/**
 * Work that a newer run of its like makes stale takes a turn, and asks after each wait whether it still counts:
 * `const isCurrent = turns.take()`. Taking a turn without keeping it calls off what is under way.
 */
export interface Turns {
  take(): () => boolean;
}

export function createTurns(): Turns {
  let latest = 0;
  return {
    take() {
      latest += 1;
      const turn = latest;
      return () => turn === latest;
    },
  };
}
