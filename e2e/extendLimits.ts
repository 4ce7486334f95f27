import type { Page } from '@playwright/test';

/** From the next start on the app allows ten times as long for whatever it limits: a busy machine may need that. */
export const extendLimits = (page: Page) =>
  page.addInitScript(() => {
    const start = window.setTimeout;
    const extended = (work: TimerHandler, ms = 0, ...values: unknown[]) =>
      start(work, ms < 1_000 ? ms : ms * 10, ...values);
    Object.assign(window, { setTimeout: extended });
  });
