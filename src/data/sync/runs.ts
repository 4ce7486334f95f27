import type { LiveStoreDatabase } from '@/data/database/schema';

export type SyncOutcome = 'skipped' | 'synced' | 'unchanged' | 'error';

// not built yet: bringing the catalogue and its translations up to date.
export const syncTranslations = (_database: LiveStoreDatabase, _locale: string): Promise<SyncOutcome> =>
  Promise.resolve('skipped');
