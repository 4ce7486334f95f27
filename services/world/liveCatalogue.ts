/*
 * Holds the catalogue in a form that can change while it is served, and answers both lookups and
 * diffs. `publish` merges changes into working tables, keeps the change set for later diffs and
 * drops the remembered indexes. Row lookups read the working tables, many of them through indexes
 * built on first use. A full answer comes from the working tables as well, while a diff joins the
 * news of the untouched sample catalogue with the change sets published after the cursor.
 */
import type {
  Catalogue,
  LanguageRow,
  NamedRow,
  PodcastRow,
  Row,
  SpeakerRow,
  TableName,
  TalkFacts,
  TalkRow,
  TranslationRow,
} from '../catalogue/types';

export interface TableChanges {
  readonly created?: readonly Partial<Row>[];
  readonly updated?: readonly Partial<Row>[];
  readonly deleted?: readonly string[];
}

export type Changes = Readonly<Record<string, TableChanges>>;

export interface ChangeSet {
  readonly changes: Changes;
  /** ms: the cursor that the next diff is asked for with. */
  readonly timestamp: number;
}

/** The sample catalogue with all that was published since the server started. */
export interface LiveCatalogue {
  /** The whole catalogue, or only what is new since a cursor; absent when the cursor is unknown. */
  changes(since?: number): ChangeSet | undefined;
  /** The same for the translations of one language, empty where nobody translated yet; absent for an unknown one. */
  translations(language: string, since?: number): ChangeSet | undefined;
  /** Makes a new version whose diff is `changes`, word for word. */
  publish(changes: Changes): ChangeSet;
  /** All talks, the newest first. */
  talks(): readonly TalkRow[];
  talk(idOrSlug: string): TalkRow | undefined;
  facts(talkId: string): TalkFacts;
  /** By its id or by its title in an address's form, "field-notes". */
  podcast(idOrSlug: string): PodcastRow | undefined;
  /** A talk's texts in one language; the absent ones were never translated. */
  texts(talkId: string, language: string): TranslationRow | undefined;
  speakers(talkId: string): readonly SpeakerRow[];
  topics(talkId: string): readonly NamedRow[];
  languages(talkId: string): readonly LanguageRow[];
  related(talkId: string): readonly string[];
  language(code: string): LanguageRow | undefined;
  row(table: TableName, id: string): Row | undefined;
}

const PLAIN_TALK: TalkFacts = { type: 'VYK Talk', nativeLanguage: 'en', views: 1200, isInSync: true };

type Keep = (row: Row, table: string) => boolean;

const byNewest = (a: TalkRow, b: TalkRow) => b.published_timestamp - a.published_timestamp;
const field = (row: Row, name: string) => (row as Row & Readonly<Record<string, unknown>>)[name];

export function createLiveCatalogue(catalogue: Catalogue): LiveCatalogue {
  // New maps over the shared rows. `apply` puts new objects into the maps instead of altering
  // rows, so the catalogue stays as loaded for diffs and for the next world.
  const tables = new Map<string, Map<string, Row>>(
    Object.entries(catalogue.tables).map(([name, rows]) => [name, new Map(rows.map((row: Row) => [row.id, row]))]),
  );
  const published: ChangeSet[] = [];
  const shippedVersion = catalogue.versions.at(-1) ?? 0;

  // Built when first asked for, forgotten when something is published.
  const remembered = new Map<string, unknown>();
  const remember = <T>(key: string, make: () => T): T => {
    if (!remembered.has(key)) remembered.set(key, make());
    return remembered.get(key) as T;
  };

  // A fresh array each time, so `talks` may sort it in place.
  const rows = (table: string): readonly Row[] => [...(tables.get(table)?.values() ?? [])];
  const row = (table: TableName, id: string) => tables.get(table)?.get(id);
  const newestVersion = () => published.at(-1)?.timestamp ?? shippedVersion;
  // Rows without a `video_id` arrive here as undefined, find no facts and count as in sync, so
  // tables that have no such column pass whole.
  const isInSync = (talkId: unknown) => catalogue.facts.get(String(talkId))?.isInSync ?? true;

  /** The rows of one table that belong to each value of a column, in order. */
  const linked = <T extends Row>(table: TableName, column: string, value: string): readonly T[] =>
    remember(`${table}/${column}`, () => {
      const groups = new Map<string, T[]>();
      for (const link of rows(table) as readonly T[]) {
        const key = String(field(link, column));
        const group = groups.get(key);
        if (group) group.push(link);
        else groups.set(key, [link]);
      }
      // Links without an `index` compare as NaN, which sort takes as equal, so they stay in table
      // order.
      for (const group of groups.values()) group.sort((a, b) => Number(field(a, 'index')) - Number(field(b, 'index')));
      return groups;
    }).get(value) ?? [];

  // A link to a row that is gone gives an empty array, which `flatMap` drops.
  const follow = <T extends Row>(links: readonly Row[], column: string, table: TableName) =>
    links.flatMap((link) => (row(table, String(field(link, column))) as T | undefined) ?? []);

  /** What the sample catalogue itself brings after a cursor, published versions left aside. */
  function sampleChanges(names: readonly string[], since: number, keep: Keep): Changes {
    const changes: Record<string, TableChanges> = {};
    for (const name of names) {
      // With a cursor of 100, a row made at 120 and changed at 150 is created, one made at 50 and
      // changed at 150 is updated, and one last changed at 100 is left out.
      const news = (catalogue.tables[name as TableName] as readonly Row[]).filter(
        (each) => each.updated_at > since && keep(each, name),
      );
      const deleted = since === 0 ? [] : catalogue.deleted.filter((each) => each.table === name && each.at > since);
      if (news.length === 0 && deleted.length === 0) continue;
      changes[name] = {
        created: news.filter((each) => each.created_at > since),
        updated: news.filter((each) => each.created_at <= since),
        deleted: deleted.map((each) => each.id),
      };
    }
    return changes;
  }

  function changeSet(since: number, isWanted: (table: string) => boolean, keep: Keep) {
    const isKnown =
      since === 0 || catalogue.versions.includes(since) || published.some((set) => set.timestamp === since);
    // Undefined tells the caller that the cursor was never handed out; an answer without rows
    // means that nothing is new.
    if (!isKnown) return undefined;
    // Published versions are already merged into `tables`, so the whole catalogue is read from
    // there, under the newest timestamp.
    if (since === 0) {
      const names = [...tables.keys()].filter(isWanted);
      const changes = names.map((name) => [
        name,
        { created: rows(name).filter((each) => keep(each, name)), updated: [], deleted: [] },
      ]);
      return { changes: Object.fromEntries(changes) as Changes, timestamp: newestVersion() };
    }
    const names = Object.keys(catalogue.tables).filter(isWanted);
    const parts = published
      .filter((set) => set.timestamp > since)
      .map((set) => Object.fromEntries(Object.entries(set.changes).filter(([name]) => isWanted(name))));
    // The sample part stands first, so `reduce` has a value to start from even with nothing
    // published, and the versions follow in order. Those aren't passed through `keep`.
    return { changes: [sampleChanges(names, since, keep), ...parts].reduce(joinChanges), timestamp: newestVersion() };
  }

  function apply(changes: Changes, at: number) {
    for (const [name, { created = [], updated = [], deleted = [] }] of Object.entries(changes)) {
      const table = tables.get(name);
      // Changes to a table that the catalogue lacks do nothing here, though the diff still carries
      // them.
      if (!table) continue;
      for (const each of [...created, ...updated]) {
        if (typeof each.id !== 'string') continue;
        // Defaults first, then the row as it was, then the new columns. Publishing only a title at
        // 500 for a row created at 10 keeps `created_at` 10 and sets `updated_at` 500; a change
        // that names its own times wins.
        table.set(each.id, { created_at: at, ...table.get(each.id), updated_at: at, ...each, id: each.id });
      }
      // Deletions run last, so an id both updated and deleted in one version is gone.
      for (const id of deleted) table.delete(id);
    }
  }

  return {
    row,
    changes: (since = 0) =>
      changeSet(
        since,
        (table) => table !== 'translations',
        (each, table) => isInSync(table === 'videos' ? each.id : field(each, 'video_id')),
      ),
    translations(language, since = 0) {
      const languageId = languagesByCode().get(language.toLowerCase())?.id;
      const isOfLanguage = (each: Row) => field(each, 'language_id') === languageId;
      // Without this, an undefined id would equal the missing `language_id` of a row that lacks
      // one.
      if (!languageId) return undefined;
      // Published parts come back with all their languages, hence the second filter on the way
      // out.
      const set = changeSet(since, (table) => table === 'translations', isOfLanguage);
      return set && { ...set, changes: keepLanguage(set.changes, isOfLanguage) };
    },
    publish(changes) {
      // Cursors must rise strictly. Two versions in the millisecond 1000 get 1000 and 1001, so a
      // client that holds the first still gets the second.
      const set = { changes, timestamp: Math.max(Date.now(), newestVersion() + 1) };
      apply(changes, set.timestamp);
      published.push(set);
      remembered.clear();
      return set;
    },
    talks: () => remember('talks', () => (rows('videos') as TalkRow[]).sort(byNewest)),
    talk: (idOrSlug) =>
      (row('videos', idOrSlug) as TalkRow | undefined) ??
      remember('slugs', () => new Map((rows('videos') as TalkRow[]).map((talk) => [talk.slug, talk]))).get(idOrSlug),
    // "Field Notes" becomes "field-notes". A title that ends in a mark keeps a hyphen for it:
    // "Why?" becomes "why-".
    podcast: (idOrSlug) =>
      (row('podcasts', idOrSlug) as PodcastRow | undefined) ??
      (rows('podcasts') as PodcastRow[]).find(({ title }) => title.toLowerCase().replace(/\W+/g, '-') === idOrSlug),
    // Publishing doesn't touch the facts, so a talk that the sample catalogue lacks gets the plain
    // ones.
    facts: (talkId) => catalogue.facts.get(talkId) ?? PLAIN_TALK,
    texts: (talkId, language) => {
      const languageId = languagesByCode().get(language.toLowerCase())?.id;
      return linked<TranslationRow>('translations', 'video_id', talkId).find((each) => each.language_id === languageId);
    },
    speakers: (talkId) => follow<SpeakerRow>(linked('video_speakers', 'video_id', talkId), 'speaker_id', 'speakers'),
    topics: (talkId) => follow<NamedRow>(linked('video_topic_tags', 'video_id', talkId), 'topic_tag_id', 'topic_tags'),
    languages: (talkId) =>
      follow<LanguageRow>(linked('video_languages', 'video_id', talkId), 'language_id', 'languages'),
    // Ids come straight from the links, so one may name a talk that is no longer there, unlike
    // with `follow`.
    related: (talkId) =>
      linked('related_videos', 'video_id', talkId).map((link) => String(field(link, 'related_video_id'))),
    language: (code) => languagesByCode().get(code.toLowerCase()),
  };

  function languagesByCode() {
    return remember(
      'codes',
      () => new Map((rows('languages') as LanguageRow[]).map((language) => [language.code.toLowerCase(), language])),
    );
  }
}

/**
 * Lists are appended without merging rows: one created in an older version and updated in a newer
 * one stands in both lists. Neither argument is altered.
 */
function joinChanges(older: Changes, newer: Changes): Changes {
  const joined: Record<string, TableChanges> = { ...older };
  for (const [name, changes] of Object.entries(newer)) {
    const before = joined[name];
    joined[name] = before
      ? {
          created: [...(before.created ?? []), ...(changes.created ?? [])],
          updated: [...(before.updated ?? []), ...(changes.updated ?? [])],
          deleted: [...(before.deleted ?? []), ...(changes.deleted ?? [])],
        }
      : changes;
  }
  return joined;
}

/** A published version may bring several languages at once; each language's file holds its own. */
function keepLanguage(changes: Changes, isOfLanguage: (row: Row) => boolean): Changes {
  // Deleted entries are bare ids that don't tell their language, so each language gets them all. A
  // published row needs its `language_id` to pass, even in an update.
  const { created = [], updated = [], deleted = [] } = changes.translations ?? {};
  const keep = (rows: readonly Partial<Row>[]) => rows.filter((row) => isOfLanguage(row as Row));
  return { translations: { created: keep(created), updated: keep(updated), deleted } };
}
