const TURN_MS = 8; // half a frame

/** For long work, which awaits this between its steps: whenever half a frame is over, the interface has its turn. */
export function createBreaks(): () => Promise<void> {
  let turnEnd = Date.now() + TURN_MS;
  return async () => {
    if (Date.now() < turnEnd) return;
    await new Promise((resolve) => setTimeout(resolve, 0));
    turnEnd = Date.now() + TURN_MS;
  };
}
