/** What home shows, and the record of it that is kept for the next start. */
import type { RibbonRecord } from '@/data/queries/ribbons';
import type { VideoRecord } from '@/data/queries/videos';

export interface HomeData {
  /** In the catalogue's order; the first one stands for the newest talks. */
  readonly ribbons: readonly RibbonRecord[];
  /** The talks of each ribbon by the ribbon's id. */
  readonly ribbonContents: Readonly<Record<string, readonly VideoRecord[]>>;
  readonly videosFromNewest: readonly VideoRecord[];
  /** Empty for a reader without an account. */
  readonly userRecommendedVideos: readonly VideoRecord[];
  /** By talk id; absent where no recommendation is shown. */
  readonly recommendationTokens?: Readonly<Record<string, string>>;
}

export interface HomeSnapshot {
  readonly schemaVersion: typeof HOME_SNAPSHOT_SCHEMA_VERSION;
  readonly identity: string;
  readonly locale: string;
  /** When the content was put on the screen, in milliseconds since the epoch. */
  readonly appliedAt: number;
  readonly maxAgeKind: 'normal' | 'short';
  readonly data: HomeData;
}

export const HOME_SNAPSHOT_SCHEMA_VERSION = 3;
export const HOME_SNAPSHOT_ANONYMOUS = 'anonymous';
export const HOME_SNAPSHOT_STORAGE_KEY = '@home_snapshot_v3';

const DAY_MS = 86_400_000;
const MAX_AGE_MS = { short: 2 * DAY_MS, normal: 7 * DAY_MS };

export const getHomeSnapshotStoragePrefix = (identity: string): string =>
  `${HOME_SNAPSHOT_STORAGE_KEY}:${encodeURIComponent(identity)}:`;

export const getHomeSnapshotStorageKey = (identity: string, locale: string): string =>
  getHomeSnapshotStoragePrefix(identity) + encodeURIComponent(locale);

/** Where content waits that was prepared against the stored snapshot and not yet shown. */
export const pendingStorageKey = (identity: string, locale: string): string =>
  `${getHomeSnapshotStorageKey(identity, locale)}:pending`;

/** "pt_BR" and "pt-BR" are one language to home. */
export const normalizeHomeLocale = (locale: string): string => locale.replaceAll('_', '-').toLowerCase();

/** Content without newest talks or ribbons is an empty catalogue's: it never replaces anything. */
export const isUsableHome = (data: HomeData): boolean => data.videosFromNewest.length > 0 && data.ribbons.length > 0;

/** The ids of all talks that this content can show. */
export const talkIdsOf = ({ ribbonContents, videosFromNewest, userRecommendedVideos }: HomeData): readonly string[] => [
  ...new Set([videosFromNewest, userRecommendedVideos, ...Object.values(ribbonContents)].flat().map(({ id }) => id)),
];

/** The same content without these talks; the content itself where little would be left of it. */
export function withoutTalks(data: HomeData, ids: ReadonlySet<string>): HomeData {
  const keep = (talks: readonly VideoRecord[]) => talks.filter(({ id }) => !ids.has(id));
  const rest = {
    ...data,
    ribbonContents: Object.fromEntries(Object.entries(data.ribbonContents).map(([id, talks]) => [id, keep(talks)])),
    videosFromNewest: keep(data.videosFromNewest),
    userRecommendedVideos: keep(data.userRecommendedVideos),
  };
  return isUsableHome(rest) ? rest : data;
}

/** The stored record, or null unless it is whole and belongs to exactly this identity and locale. */
export function parseHomeSnapshot(text: string | null | undefined, identity: string, locale: string) {
  if (!text) return null;
  try {
    const record: unknown = JSON.parse(text);
    return isSnapshotOf(record, identity, locale) ? record : null;
  } catch {
    return null;
  }
}

function isSnapshotOf(record: unknown, identity: string, locale: string): record is HomeSnapshot {
  if (!isObject(record)) return false;
  const { schemaVersion, appliedAt, maxAgeKind, data } = record;
  return (
    schemaVersion === HOME_SNAPSHOT_SCHEMA_VERSION &&
    record.identity === identity &&
    record.locale === locale &&
    Number.isFinite(appliedAt) &&
    Number(appliedAt) >= 0 &&
    Number(appliedAt) <= Date.now() &&
    (maxAgeKind === 'short' || maxAgeKind === 'normal') &&
    isHomeData(data)
  );
}

function isHomeData(data: unknown): boolean {
  if (!isObject(data)) return false;
  const { ribbons, ribbonContents, videosFromNewest, userRecommendedVideos } = data;
  return (
    isRecordList(ribbons) &&
    isRecordList(videosFromNewest) &&
    isRecordList(userRecommendedVideos) &&
    isObject(ribbonContents) &&
    Object.values(ribbonContents).every(isRecordList) &&
    ribbons.every(({ id }) => Object.hasOwn(ribbonContents, id))
  );
}

const isObject = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

const isRecordList = (list: unknown): list is { readonly id: string }[] =>
  Array.isArray(list) && list.every((item) => typeof item?.id === 'string');

/** Old enough to be renewed. */
export const isHomeSnapshotDue = (snapshot: HomeSnapshot, now = Date.now()): boolean =>
  now - snapshot.appliedAt >= MAX_AGE_MS[snapshot.maxAgeKind];

/** What someone who has just signed in sees until their own content is ready: the general part, soon to be renewed. */
export function createLoginSnapshot(
  identity: string,
  locale: string,
  appliedAt: number,
  { recommendationTokens: _, ...data }: HomeData,
): HomeSnapshot {
  return {
    schemaVersion: HOME_SNAPSHOT_SCHEMA_VERSION,
    identity,
    locale,
    appliedAt,
    maxAgeKind: 'short',
    data: { ...data, userRecommendedVideos: [] },
  };
}
