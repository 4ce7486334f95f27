import type { Page } from '@playwright/test';
import { PATIENCE_MS } from './firstSight';

const SYNC_ENDED = /Completed: \d+ tables/;

/**
 * The first start fetches what is new in the catalogue, and stores it while nothing goes over the network any more. To be
 * called before the page is opened.
 */
export const syncEnd = (page: Page): Promise<unknown> =>
  page.waitForEvent('console', {
    predicate: (message) => SYNC_ENDED.test(message.text()),
    timeout: PATIENCE_MS * 18,
  });
