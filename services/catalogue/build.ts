// npm run catalogue: writes the database that ships with the app.
// For measuring: npm run catalogue -- --talks 7000 --out some/file.db
import { mkdir, writeFile } from 'node:fs/promises';
import { dirname } from 'node:path';
import { parseArgs } from 'node:util';
import { loadShippedTables } from './index';
import { databaseOf } from './shippedDatabase';

async function build() {
  const { values } = parseArgs({
    options: { talks: { type: 'string' }, out: { type: 'string', default: 'assets/db/vyk_livestore.db' } },
  });
  const bytes = await databaseOf(loadShippedTables(values.talks ? { talks: Number(values.talks) } : {}));
  await mkdir(dirname(values.out), { recursive: true });
  await writeFile(values.out, bytes);
  console.log(`${values.out}: ${Math.round(bytes.length / 1024)} KB`);
}

void build();
