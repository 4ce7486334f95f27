const PICTURE_SHARE = 0.05;
const ALMOST_DONE = 0.99; // a progress of 1 tells every screen that the talk is there
const PAUSE_MS = 100;
const SMALLEST_STEP = 0.01;

/** Takes the film's own progress, and writes the talk's now and then: each one is stored and drawn. */
export function createProgress(stored: () => number, write: (progress: number) => void) {
  let consideredAt = -Infinity;
  return (fraction: number): void => {
    const now = Date.now();
    // The last byte has news of its own: the talk is there.
    if (fraction === 1 || now - consideredAt < PAUSE_MS) return;
    consideredAt = now;
    const progress = Math.min(ALMOST_DONE, PICTURE_SHARE + fraction * (1 - PICTURE_SHARE));
    if (Math.abs(stored() - progress) >= SMALLEST_STEP) write(progress);
  };
}
