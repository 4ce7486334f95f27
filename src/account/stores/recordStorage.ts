import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { keyValue } from '@/platform/keyValue';

/** What a store keeps on the device. */
export interface StoredRecord {
  readonly state: Readonly<Record<string, unknown>>;
  readonly version: number;
}

export interface RecordStorage {
  readonly key: string;
  /** null when nothing is stored; rejects when the device can't tell. */
  read(): Promise<StoredRecord | null>;
  write(record: StoredRecord): Promise<void>;
  remove(): Promise<void>;
}

export function isRecord(value: unknown): value is Readonly<Record<string, unknown>> {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

export function parseJson(text: unknown): unknown {
  try {
    return typeof text === 'string' ? JSON.parse(text) : undefined;
  } catch {
    return undefined;
  }
}

/** The texts on the device, by key. */
const stored = new Map<string, string>();
/** Those of them that can't be read. */
const unreadable = new Map<string, string>();

/** Writes what has changed, by key: all of it or nothing. */
export async function writeRecords(records: Readonly<Record<string, StoredRecord>>): Promise<void> {
  const changed = Object.entries(records)
    .map(([key, record]) => [key, JSON.stringify(record)] as const)
    .filter(([key, text]) => text !== stored.get(key));
  if (changed.length === 0) return;
  const aside = changed.flatMap(([key]) => {
    const text = unreadable.get(key);
    return text === undefined ? [] : [[`${key}:unreadable`, text] as const];
  });
  await keyValue.setMany(Object.fromEntries([...aside, ...changed]));
  for (const [key, text] of changed) {
    stored.set(key, text);
    unreadable.delete(key);
  }
}

/** One store's record in the key-value store, as JSON text. */
export function recordStorage(key: string): RecordStorage {
  return {
    key,
    async read() {
      const text = await keyValue.get(key);
      if (text === null) return null;
      stored.set(key, text);
      const record = parseJson(text);
      if (isRecord(record) && isRecord(record.state)) return { state: record.state, version: 0 };
      // The store begins anew, but whatever was there is the user's: the first write moves it aside.
      unreadable.set(key, text);
      ErrorTracker.logError('recordStorage.unreadable', new Error(`The record ${key} can't be read`));
      return { state: {}, version: 0 };
    },
    write: (record) => writeRecords({ [key]: record }),
    async remove() {
      await keyValue.remove(key);
      stored.delete(key);
    },
  };
}
