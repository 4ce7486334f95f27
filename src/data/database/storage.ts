import { eq } from 'drizzle-orm';
import { type LiveStoreDatabase, storage } from './schema';

export async function getStorageValue(database: LiveStoreDatabase, key: string): Promise<string | null> {
  const rows = await database.select({ value: storage.value }).from(storage).where(eq(storage.id, key)).limit(1);
  return rows[0]?.value ?? null;
}

export async function setStorageValue(database: LiveStoreDatabase, key: string, value: string): Promise<void> {
  const now = Date.now();
  await database
    .insert(storage)
    .values({ id: key, value, createdAt: now, updatedAt: now })
    .onConflictDoUpdate({ target: storage.id, set: { value, updatedAt: now } });
}

/** The number at the start of the value; 0 for a missing or empty one, NaN for a text without a number. */
export async function getIntStorageValue(database: LiveStoreDatabase, key: string): Promise<number> {
  return Number.parseInt((await getStorageValue(database, key)) || '0', 10);
}
