/** The statements that create the content database, derived from `schema`. */
import { getTableConfig, SQLiteColumn, type SQLiteTable } from 'drizzle-orm/sqlite-core';
import { schema } from './schema';

/** Columns that came later: files from earlier versions lack them, so every file gets them by ALTER, in this order. */
export const DUBBED_COLUMNS: Readonly<Record<string, string>> = {
  dubbed_streams: 'TEXT',
  has_dubbed_streams: 'INTEGER NOT NULL DEFAULT 0',
  subtitles_metadata_url: 'TEXT',
};

const quoted = (name: string) => `"${name.replaceAll('"', '""')}"`;

export function createTableStatement(table: SQLiteTable): string {
  const { name, columns } = getTableConfig(table);
  const definitions = columns
    .filter((column) => !(column.name in DUBBED_COLUMNS))
    .map((column) => {
      const type = column.getSQLType().toUpperCase();
      return `${quoted(column.name)} ${type}${column.primary ? ' PRIMARY KEY' : ''}${column.notNull ? ' NOT NULL' : ''}`;
    });
  return `CREATE TABLE IF NOT EXISTS ${quoted(name)} (${definitions.join(', ')});`;
}

export function schemaIndexStatements(): string[] {
  const statements = new Map<string, string>();
  for (const table of Object.values(schema)) {
    const { name: tableName, indexes } = getTableConfig(table);
    for (const { config } of indexes) {
      const columns = config.columns.map((column) => {
        if (!(column instanceof SQLiteColumn)) throw new Error(`${config.name} is no plain index`);
        return quoted(column.name);
      });
      statements.set(
        config.name,
        `CREATE${config.unique ? ' UNIQUE' : ''} INDEX IF NOT EXISTS ${quoted(config.name)} ON ${quoted(tableName)} (${columns.join(', ')});`,
      );
    }
  }
  return [...statements.values()];
}

/** Everything that an empty file needs, as one script: for tools that write a database outside the app. */
export function schemaScript(): string {
  const { videosFromSync, videosFromCache } = schema;
  const added = [videosFromSync, videosFromCache].flatMap((table) =>
    Object.entries(DUBBED_COLUMNS).map(
      ([column, type]) => `ALTER TABLE ${getTableConfig(table).name} ADD COLUMN ${column} ${type};`,
    ),
  );
  return [...Object.values(schema).map(createTableStatement), ...added, ...schemaIndexStatements()].join('\n');
}
