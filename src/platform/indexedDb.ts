/** One table of values by key in a database of its own, kept by the browser. */
export interface Table<T> {
  get(key: string): Promise<T | undefined>;
  /** All or none. */
  setMany(values: Readonly<Record<string, T>>): Promise<void>;
  remove(keys: readonly string[]): Promise<void>;
  entries(): Promise<[string, T][]>;
}

const TABLE = 'values';

export function indexedDbTable<T>(databaseName: string): Table<T> {
  let opened: Promise<IDBDatabase> | undefined;

  function open(): Promise<IDBDatabase> {
    const request = indexedDB.open(databaseName, 1);
    request.onupgradeneeded = () => request.result.createObjectStore(TABLE);
    return outcome(request);
  }

  /** Resolves once the browser has taken the changes; a lost connection is opened anew at the next call. */
  async function use<R>(mode: IDBTransactionMode, work: (table: IDBObjectStore) => IDBRequest<R>): Promise<R> {
    opened ??= open();
    try {
      const database = await opened;
      const transaction = database.transaction(TABLE, mode);
      const request = work(transaction.objectStore(TABLE));
      await new Promise<void>((resolve, reject) => {
        transaction.oncomplete = () => resolve();
        transaction.onabort = () => reject(transaction.error ?? new Error(`${databaseName}: the write was given up`));
      });
      return request.result;
    } catch (error) {
      opened = undefined;
      throw error;
    }
  }

  return {
    get: (key) => use<T | undefined>('readonly', (table) => table.get(key)),
    async setMany(values) {
      const entries = Object.entries(values);
      if (entries.length === 0) return;
      await use('readwrite', (table) => entries.map(([key, value]) => table.put(value, key))[0] as IDBRequest);
    },
    async remove(keys) {
      if (keys.length === 0) return;
      await use('readwrite', (table) => keys.map((key) => table.delete(key))[0] as IDBRequest);
    },
    async entries() {
      let keys: IDBRequest<IDBValidKey[]> | undefined;
      const values = await use('readonly', (table) => {
        keys = table.getAllKeys();
        return table.getAll() as IDBRequest<T[]>;
      });
      return (keys?.result ?? []).map((key, at) => [String(key), values[at] as T]);
    },
  };
}

function outcome<R>(request: IDBRequest<R>): Promise<R> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
}
