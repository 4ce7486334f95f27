/** Small homes for tests. */
import type { RibbonRecord } from '@/data/queries/ribbons';
import type { VideoRecord } from '@/data/queries/videos';
import type { HomeData, HomeSnapshot } from './snapshot';

/**
 * `more` is spread last, so it can replace even the id; the title and picture address still follow
 * the `id` argument.
 */
export const talk = (id: string, more: Partial<VideoRecord> = {}) =>
  ({
    id,
    title: `Talk ${id}`,
    imageUrl: `https://images.vyk.example/${id}.jpg`,
    duration: 600,
    ...more,
  }) as VideoRecord;

/** Newest talks 1 and 2, then one ribbon with the talk 3. */
export function homeData(more: Partial<HomeData> = {}): HomeData {
  const ribbon = (id: string, index: number) => ({ id, index, title: id, type: 'home' }) as unknown as RibbonRecord;
  // Ribbon 60 finds its talks under the same key in `ribbonContents`. An override replaces a whole
  // field and is not merged into it.
  return {
    ribbons: [ribbon('newest', 0), ribbon('60', 1)],
    ribbonContents: { newest: [], 60: [talk('3')] },
    videosFromNewest: [talk('1'), talk('2')],
    userRecommendedVideos: [],
    ...more,
  };
}

/**
 * `appliedAt` is read anew on each call. Pass it explicitly where two snapshots must carry the
 * same time.
 */
export const homeSnapshot = (more: Partial<HomeSnapshot> = {}): HomeSnapshot => ({
  schemaVersion: 3,
  identity: 'anonymous',
  locale: 'en',
  appliedAt: Date.now(),
  maxAgeKind: 'normal',
  data: homeData(),
  ...more,
});
