import type { LiveStoreDatabase } from '../database/schema';
import { queryClient } from '../queries/client';
import { isDatabaseQuery } from '../queries/useDatabaseQuery';
import { syncTranslations } from '../sync/runs';

/**
 * Brings the talks' texts in one language up to date beside the sync driver, whose next run then finds nothing new: so
 * the screens that have looked for these texts before are told here.
 */
export async function refreshTranslations(database: LiveStoreDatabase, language: string): Promise<void> {
  const result = await syncTranslations(database, language);
  if (result === 'synced') void queryClient.invalidateQueries({ predicate: isDatabaseQuery });
}
