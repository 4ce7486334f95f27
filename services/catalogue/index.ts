import { manyTalks } from './manyTalks';
import { sampleTalks } from './sampleTalks';
import { type Drafts, SETTLED_AT, stateOf } from './state';
import { DAY_MS, SHIPPED_AT, type Talk } from './talk';
import { TOPIC_IDS } from './topics';
import type { Catalogue, CatalogueOptions, CatalogueTables, Row, TableName, TalkFacts } from './types';

/** The shipped file holds no cursor. The app then starts a week before the newest row that it finds. */
const FIRST_CURSOR = SHIPPED_AT - 7 * DAY_MS;
/** The talk that was touched last before the export. */
const LAST_TOUCHED = '71040';

/** The whole sample world of today. */
export function loadCatalogue(options: CatalogueOptions = {}): Catalogue {
  const today = todayOf(options);
  const talks = talksOf(options, today);
  // The app ships with the sample talks alone, so that a diff brings every other one.
  const shipped = loadShippedTables({ now: today });
  const current = stateOf(talks, 'current', today);
  const deleted: Catalogue['deleted'][number][] = [];
  const tables = mapTables(current, (table, rows) => {
    const before = new Map((shipped[table] as readonly Row[]).map((row) => [row.id, row]));
    const stamped = rows.map((row) => {
      const old = before.get(row.id);
      before.delete(row.id);
      if (old && isSame(row, old)) return old;
      return { ...row, created_at: old?.created_at ?? today, updated_at: today };
    });
    for (const id of before.keys()) deleted.push({ table, id, at: today });
    return stamped;
  });
  return {
    tables,
    facts: new Map(talks.filter((talk) => talk.presence !== 'withdrawn').map((talk) => [talk.id, factsOf(talk)])),
    versions: [FIRST_CURSOR, SHIPPED_AT, today],
    deleted,
  };
}

/** The older state that the app's own database file holds. */
export function loadShippedTables(options: CatalogueOptions = {}): CatalogueTables {
  const today = todayOf(options);
  return shippedTables(stateOf(talksOf(options, today), 'shipped', today));
}

const talksOf = ({ talks = 0 }: CatalogueOptions, today: number): readonly Talk[] => {
  const sample = sampleTalks(today);
  return talks > sample.length ? [...sample, ...manyTalks(talks - sample.length)] : sample;
};

/** The start of a day, so that a server started again knows the cursors that it gave out before. */
function todayOf({ now = Date.now() }: CatalogueOptions): number {
  return Math.max(SHIPPED_AT + DAY_MS, now - (now % DAY_MS));
}

const shippedTables = (drafts: Drafts) =>
  mapTables(drafts, (table, rows) =>
    rows.map((row) => ({
      ...row,
      created_at: SETTLED_AT,
      updated_at: table === 'videos' && row.id === LAST_TOUCHED ? SHIPPED_AT : SETTLED_AT,
    })),
  );

function mapTables(
  drafts: Drafts,
  stamp: (table: TableName, rows: readonly { readonly id: string }[]) => readonly Row[],
): CatalogueTables {
  const entries = Object.entries(drafts).map(([table, rows]) => [table, stamp(table as TableName, rows)]);
  return Object.fromEntries(entries) as CatalogueTables;
}

function isSame(draft: object, row: object): boolean {
  const entries = Object.entries(draft);
  const stamps = 2;
  return (
    entries.length + stamps === Object.keys(row).length &&
    entries.every(([name, value]) => (row as Readonly<Record<string, unknown>>)[name] === value)
  );
}

function factsOf({ kind, language, views, topics, presence }: Talk): TalkFacts {
  const [name] = topics;
  return {
    type: kind,
    nativeLanguage: language,
    views,
    ...(name && { learningTopic: { id: TOPIC_IDS[name] ?? '', name, slug: name.replaceAll(' ', '-') } }),
    isInSync: presence !== 'graphqlOnly',
  };
}
