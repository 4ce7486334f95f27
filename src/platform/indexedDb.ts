/** One table of values by key in a database of its own, kept by the browser. */
export interface Table<T> {
  get(key: string): Promise<T | undefined>;
  /** All or none. */
  setMany(values: Readonly<Record<string, T>>): Promise<void>;
  remove(keys: readonly string[]): Promise<void>;
  entries(): Promise<[string, T][]>;
}

const TABLE = 'values';
const QUIET_MS = 100;
const LONGEST_WAIT_MS = 1_000;

/** Writes that the browser has not taken yet. */
let writing = 0;
let isClosed = false;

/** A timer of a page that nobody sees may rest for a second. */
const nextTurn = () =>
  new Promise((resolve) => {
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = resolve;
    port2.postMessage(null);
  });

/** For a page that is about to leave: what the app still writes gets its time, and from then on nothing is taken. */
export async function closeTables(): Promise<void> {
  const start = performance.now();
  for (let quietSince = start; !isClosed; await nextTurn()) {
    const now = performance.now();
    if (writing > 0) quietSince = now;
    isClosed = now - quietSince > QUIET_MS || now - start > LONGEST_WAIT_MS;
  }
  while (writing > 0) await nextTurn();
}

export function indexedDbTable<T>(databaseName: string): Table<T> {
  let opened: Promise<IDBDatabase> | undefined;

  function open(): Promise<IDBDatabase> {
    const request = indexedDB.open(databaseName, 1);
    request.onupgradeneeded = () => request.result.createObjectStore(TABLE);
    return outcome(request);
  }

  /** Resolves once the browser has taken the changes; a lost connection is opened anew at the next call. */
  async function use<R>(mode: IDBTransactionMode, work: (table: IDBObjectStore) => IDBRequest<R>): Promise<R> {
    if (mode === 'readwrite') {
      if (isClosed) return new Promise(() => {}); // as for any call when its page is gone
      writing += 1;
    }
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
    } finally {
      if (mode === 'readwrite') writing -= 1;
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
