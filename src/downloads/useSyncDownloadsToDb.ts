import type { LiveStoreDatabase } from '../data/database/schema';

// not built yet: mirrors finished downloads into `downloaded_talks`. Without a database it has nothing to do.
export function useSyncDownloadsToDb(_database: LiveStoreDatabase | null): void {}
