/** The times of the offer to pull for newer talks, in milliseconds, and how often one reader meets it. */

/** From the moment that everything speaks for the pill until it is counted. */
export const PILL_SHOW_DELAY_MS = 600;
export const PILL_ENTER_DURATION_MS = 1_063;
export const PILL_EXIT_DURATION_MS = 875;
/** How long it stays once it stands. */
export const PILL_AUTO_DISMISS_MS = 4_000;

/** The scrim comes as the pill begins to be seen. */
export const SCRIM_FADE_IN_DELAY_MS = 510;
export const SCRIM_FADE_IN_DURATION_MS = 350;
export const SCRIM_FADE_OUT_DURATION_MS = 500;

export const PROMPT_NEVER_PULLED_RETRY_MS = 30 * 24 * 3_600_000; // 30 days

export interface PullPromptStats {
  /** Pills shown to this reader, ever. */
  readonly shownCount: number;
  /** This reader has refreshed home by hand. */
  readonly everUsed: boolean;
  /** By the device's clock. */
  readonly lastShownAt: number | null;
}

/** Two pills, and a third a month later for whoever has never refreshed by hand. */
export function isWithinPromptCap({ shownCount, everUsed, lastShownAt }: PullPromptStats, now: number): boolean {
  if (shownCount < 2) return true;
  if (shownCount > 2 || everUsed || lastShownAt === null) return false;
  return now - lastShownAt >= PROMPT_NEVER_PULLED_RETRY_MS;
}
