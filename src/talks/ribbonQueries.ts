/** The talks of a ribbon, read from the device. */
import { getRibbonVideosData, getRibbonVideosForNewest } from '@/data/queries/ribbons';
import { type DatabaseQueryResult, useDatabaseQuery } from '@/data/queries/useDatabaseQuery';
import { getUserListVideosData } from '@/data/queries/userLists';
import type { VideoRecord } from '@/data/queries/videos';

type Talks = DatabaseQueryResult<VideoRecord[]>;

/** The talks of a ribbon of the catalogue; none without an id. */
export function useRibbonVideos(ribbonId: string | null | undefined): Talks {
  return useDatabaseQuery(
    ['ribbon', ribbonId, 'videos'],
    async (database) => (ribbonId ? getRibbonVideosData(database, ribbonId) : []),
    { enabled: Boolean(ribbonId) },
  );
}

export function useVideosFromNewest(): Talks {
  return useDatabaseQuery(['videos', 'newest'], getRibbonVideosForNewest);
}

/** The talks of a list of the user's own; none without an id. */
export function useVideosFromUserList(listId: string | null | undefined): Talks {
  return useDatabaseQuery(
    ['userList', listId, 'videos'],
    async (database) => (listId ? getUserListVideosData(database, listId) : []),
    { enabled: Boolean(listId) },
  );
}
