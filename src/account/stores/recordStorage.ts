import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { keyValue } from '@/platform/keyValue';

/** What a store keeps on the device. */
export interface StoredRecord {
  readonly state: Readonly<Record<string, unknown>>;
  readonly version: number;
}

export interface RecordStorage {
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

/** One store's record in the key-value store, as JSON text. */
export function recordStorage(key: string): RecordStorage {
  let stored: string | null = null;
  let unreadable: string | null = null;
  return {
    async read() {
      stored = await keyValue.get(key);
      if (stored === null) return null;
      const record = parseJson(stored);
      if (isRecord(record) && isRecord(record.state)) return { state: record.state, version: 0 };
      // The store begins anew, but whatever was there is the user's: the first write moves it aside.
      unreadable = stored;
      ErrorTracker.logError('recordStorage.unreadable', new Error(`The record ${key} can't be read`));
      return { state: {}, version: 0 };
    },
    async write(record) {
      const text = JSON.stringify(record);
      if (text === stored) return;
      await keyValue.setMany({ ...(unreadable !== null && { [`${key}:unreadable`]: unreadable }), [key]: text });
      stored = text;
      unreadable = null;
    },
    async remove() {
      await keyValue.remove(key);
      stored = null;
    },
  };
}
