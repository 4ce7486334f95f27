import type { LiveStoreDatabase } from '../database/schema';
import type { VideoRecord } from './videos';

// not built yet: fetches a talk that the catalogue lacks and stores it.
export function fetchAndPersistVideoFromApi(
  _database: LiveStoreDatabase,
  _identifier: string | number,
  _field: 'id' | 'slug' = 'id',
): Promise<VideoRecord | null> {
  return Promise.resolve(null);
}
