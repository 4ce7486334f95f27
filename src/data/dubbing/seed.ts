/** Writes the dubbed talks that ship with the app into the content database, once for each version of their list. */
import { eq, inArray, type SQL, sql } from 'drizzle-orm';
// Types only: the database's opener calls the seed and hands it all it needs.
import type { LiveStoreDatabase } from '@/data/database/schema';
import { type DubbedStreams, normalizeDubbedLanguageCode } from './languages';
import { extractSubtitlesMetadataUrl, sanitizeVocariPlayerData } from './playerData';
import { VOCARI_SEED_TALKS, type VocariSeedTalk } from './seedTalks';

/**
 * The row's presence matters as much as its value: no row means a first seed that overwrites, a
 * row with another version means one that fills gaps.
 */
const VERSION_KEY = 'vocari_seed_version';

interface UsableTalk {
  readonly talk: VocariSeedTalk;
  /**
   * Undefined when the streams lack the native language; such a talk can update a row but not
   * create one.
   */
  readonly originalUrl: string | undefined;
  /**
   * JSON text, as the column holds it.
   */
  readonly dubbedStreams: string;
  readonly subtitlesMetadataUrl: string | null;
}

/**
 * Returns early if the stored version equals that of `talks`. Otherwise it works out at most one
 * statement for each usable talk and sends them together with the new version in one batch.
 */
export async function seedVocariTestData(
  database: LiveStoreDatabase,
  talks: readonly VocariSeedTalk[] = VOCARI_SEED_TALKS,
): Promise<void> {
  const { storage, videosFromSync, videosFromCache } = database.tables;
  const version = seedVersion(talks);
  const [stored] = await database.select({ value: storage.value }).from(storage).where(eq(storage.id, VERSION_KEY));
  if (stored?.value === version) return;
  const usable = talks.flatMap(toUsable);
  // Leaves the version unwritten, so the next opening tries the list again.
  if (usable.length === 0) return;

  const ids = usable.map(({ talk }) => talk.id);
  const storedIds = async (table: typeof videosFromSync | typeof videosFromCache) =>
    new Set((await database.select({ id: table.id }).from(table).where(inArray(table.id, ids))).map(({ id }) => id));
  const synced = await storedIds(videosFromSync);
  const cached = await storedIds(videosFromCache);
  // Looks at the synced table alone. Once that holds a row, talks found in neither table are left
  // out, though the version is still stored.
  const isCatalogueEmpty =
    (await database.select({ id: videosFromSync.id }).from(videosFromSync).limit(1)).length === 0;

  const counts = { created: 0, updated_sync: 0, updated_cache: 0 };
  const statements = usable.flatMap((entry) => {
    // Only the first seed may overwrite: later ones meet what the content sync brought, which knows better.
    const value = (column: SQL, seeded: string | null) => (stored ? sql`COALESCE(${column}, ${seeded})` : seeded);
    // One patch fits both tables because the raw column names carry no table name. In a later seed
    // a stored `{"fr":…}` stays and a null takes the seeded value.
    const patch = {
      hasDubbedStreams: true,
      dubbedStreams: value(sql`dubbed_streams`, entry.dubbedStreams),
      subtitlesMetadataUrl: value(sql`subtitles_metadata_url`, entry.subtitlesMetadataUrl),
    };
    const { id } = entry.talk;
    // The synced row goes first: a talk that is in both tables has its cached row left as it is.
    if (synced.has(id)) {
      counts.updated_sync++;
      return database.update(videosFromSync).set(patch).where(eq(videosFromSync.id, id));
    }
    if (cached.has(id)) {
      counts.updated_cache++;
      return database.update(videosFromCache).set(patch).where(eq(videosFromCache.id, id));
    }
    if (!isCatalogueEmpty || !entry.originalUrl) return [];
    counts.created++;
    return database.insert(videosFromCache).values(buildCacheRow(entry, entry.originalUrl));
  });
  const now = Date.now();
  await database.batch([
    database
      .insert(storage)
      .values({ id: VERSION_KEY, value: version, createdAt: now, updatedAt: now })
      .onConflictDoUpdate({ target: storage.id, set: { value: version, updatedAt: now } }),
    ...statements,
  ]);
  // The three counters can add up to less than the total; the difference is the talks that were
  // passed over.
  const { created, updated_sync, updated_cache } = counts;
  console.log(
    `[vocariSeed] created=${created} updated_sync=${updated_sync} updated_cache=${updated_cache} total=${usable.length}`,
  );
}

/** The next opening of the database applies the seed again, without overwriting what is there. */
export async function invalidateVocariSeed(database: LiveStoreDatabase): Promise<void> {
  // The row is updated and not deleted: without it the next seed would count as the first and
  // overwrite synced streams.
  const { storage } = database.tables;
  const now = Date.now();
  await database
    .insert(storage)
    .values({ id: VERSION_KEY, value: '', createdAt: now, updatedAt: now })
    .onConflictDoUpdate({ target: storage.id, set: { value: '', updatedAt: now } });
}

/** Changes whenever an id or the player data of a talk does: format, length and FNV-1a hash of both as JSON. */
export function seedVersion(talks: readonly VocariSeedTalk[]): string {
  // The order of the talks counts too: swapping two of them gives another version.
  const text = JSON.stringify(talks.map(({ id, playerData }) => [id, playerData]));
  let hash = 2_166_136_261;
  // `Math.imul` keeps the product to 32 bits, where `*` would round away low bits of large
  // results. The hash runs over UTF-16 units, not bytes.
  for (let place = 0; place < text.length; place++) hash = Math.imul(hash ^ text.charCodeAt(place), 16_777_619);
  // The hash is a signed number here; `>>> 0` makes it unsigned, so -1 would print as ffffffff and
  // not as -1.
  return `1:${text.length}:${(hash >>> 0).toString(16)}`;
}

/**
 * The empty array lets `flatMap` drop a talk whose player data yields no streams. The native
 * language is normalised before the lookup, so that it matches the keys of the streams.
 */
function toUsable(talk: VocariSeedTalk): UsableTalk | [] {
  const streams: DubbedStreams | null = sanitizeVocariPlayerData(talk.playerData);
  if (!streams) return [];
  return {
    talk,
    originalUrl: streams[normalizeDubbedLanguageCode(talk.playerData.nativeLanguage ?? 'en')],
    dubbedStreams: JSON.stringify(streams),
    subtitlesMetadataUrl: extractSubtitlesMetadataUrl(talk.playerData),
  };
}

/**
 * Takes `url` separately because the caller has already ruled out an undefined one. An unreadable
 * date parses to NaN and is stored as 0.
 */
function buildCacheRow({ talk, dubbedStreams, subtitlesMetadataUrl }: UsableTalk, url: string) {
  const now = Date.now();
  return {
    id: talk.id,
    videoId: talk.id,
    title: talk.title,
    slug: talk.slug,
    description: talk.description,
    duration: talk.duration,
    imageUrl: talk.primaryImageSet[0]?.url ?? '',
    speakerName: talk.presenterDisplayName,
    url,
    mediaSlug: talk.playerData.mediaProjectVersionIdentifier || talk.slug,
    mediaType: 'video',
    context: talk.videoContext,
    filmedTimestamp: Date.parse(talk.recordedOn) || 0,
    publishedTimestamp: Date.parse(talk.publishedAt) || 0,
    startTime: 0,
    youtubeIdentifier: '',
    createdAt: now,
    updatedAt: now,
    dubbedStreams,
    hasDubbedStreams: true,
    subtitlesMetadataUrl,
  };
}
