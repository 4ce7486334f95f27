import type { LiveStoreDatabase } from '../database/schema';

/**
 * - `synced`: rows changed
 * - `unchanged`: the services answered, and there was nothing new
 * - `skipped`: nothing was due
 * - `error`: the error callback has the text
 */
export type SyncResult = 'synced' | 'unchanged' | 'skipped' | 'error';

export type SyncMessage = (message: string) => void;

// not built yet: bringing the catalogue and its translations up to date.
export const syncTranslations = (
  _database: LiveStoreDatabase,
  _language: string,
  _onError?: SyncMessage,
  _onSuccess?: SyncMessage,
): Promise<SyncResult> => Promise.resolve('skipped');
