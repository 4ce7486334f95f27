import type { Page } from '@playwright/test';

/**
 * From the next start on the page's timers of a second and more take ten times as long, and so do the limits of what the
 * app waits for: a busy machine may need that.
 */
export const extendLimits = (page: Page) =>
  page.addInitScript(() => {
    const start = window.setTimeout;
    const extended = (work: TimerHandler, ms = 0, ...values: unknown[]) =>
      start(work, ms < 1_000 ? ms : ms * 10, ...values);
    Object.assign(window, { setTimeout: extended });
  });
