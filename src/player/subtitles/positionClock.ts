const LONGEST_GUESS_MS = 1_000; // after that the player has stalled, and the text waits with it

interface Moment {
  /** The last position that the player reported. */
  readonly reportedMs: number;
  readonly nowMs: number;
  readonly isPaused: boolean;
  readonly rate: number;
}

/**
 * Where a talk is between two reports of its player: as far on as time has passed since the last one. A report is
 * noticed up to `lookEveryMs` after it was made, so a position that is ahead of it by no more than that still holds.
 */
export function createPositionClock(reportedMs: number, nowMs: number, lookEveryMs: number) {
  let anchor = { reportedMs, nowMs };
  const estimate = ({ nowMs: now, rate }: Moment) =>
    anchor.reportedMs + Math.min(now - anchor.nowMs, LONGEST_GUESS_MS) * rate;

  return (moment: Moment): number => {
    if (moment.isPaused) {
      anchor = moment;
      return moment.reportedMs;
    }
    if (moment.reportedMs !== anchor.reportedMs) {
      const sinceReportMs = (estimate(moment) - moment.reportedMs) / moment.rate;
      const isAhead = sinceReportMs > 0 && sinceReportMs <= lookEveryMs;
      anchor = { reportedMs: moment.reportedMs, nowMs: moment.nowMs - (isAhead ? sinceReportMs : 0) };
    }
    return estimate(moment);
  };
}
