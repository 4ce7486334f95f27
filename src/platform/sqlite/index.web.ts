import { keepForNextStart, takeFromLastStart } from '../nextStart';
import { addSwitch, passFault } from '../testConsole';
import { type Call, connect } from './connect';
import { type PackedRows, type Rows, toSqliteError } from './engine';
import { SqliteError } from './error';
import { disguisedAsDatabase } from './fileHeader';
import type { Sqlite } from './types';
import type { Answer, Question } from './worker';

interface Waiting {
  /** What has come of a long answer. */
  readonly rows: unknown[];
  resolve(result: unknown): void;
  reject(error: unknown): void;
}

const waiting = new Map<number, Waiting>();
let worker: Worker | undefined;
let lastId = 0;

function startWorker(): Worker {
  const started = new Worker(new URL('./worker', window.location.href));
  started.onmessage = ({ data }: MessageEvent<Answer>) => {
    const call = waiting.get(data.id);
    if ('rows' in data) {
      call?.rows.push(...data.rows);
      return;
    }
    waiting.delete(data.id);
    if ('reason' in data) call?.reject(new SqliteError(data.reason, data.message));
    else call?.resolve(call.rows.length > 0 ? call.rows.concat(data.result) : data.result);
  };
  started.onerror = ({ message }) => {
    for (const call of waiting.values()) call.reject(new SqliteError('device', `The database worker died: ${message}`));
    waiting.clear();
    worker = undefined;
  };
  return started;
}

const ask: Call = (operation, ...values) =>
  new Promise((resolve, reject) => {
    worker ??= startWorker();
    const id = ++lastId;
    waiting.set(id, { rows: [], resolve: resolve as (result: unknown) => void, reject });
    worker.postMessage({ id, operation, values } satisfies Question);
  });

const prepared = takeFromLastStart<Uint8Array>('sqlite')
  .then(async (files) => {
    for (const [name, bytes] of files) await ask('place', name, bytes);
  })
  .catch((error) => console.error('A prepared database was not put in place', error));

const call: Call = (operation, ...values) =>
  prepared
    .then(() => passFault('sqlite', operation))
    .then(
      () => ask(operation, ...values),
      (error) => Promise.reject(toSqliteError(error)),
    );

// Longer than a page lives on once it is left.
const FAREWELL_MS = 1000;

// Rows in one text: few enough to be gone from memory before the collector has to move them.
const PART = 1000;

const isPlain = (row: Rows[number]) => row.every((value) => !(value instanceof Uint8Array));

/** As texts, many rows leave the page in a fraction of the time that a copy of each value takes. */
function asJson(rows: Rows): PackedRows {
  const packed: (Rows[number] | string)[] = [];
  for (let start = 0; start < rows.length; start += PART) {
    const part = rows.slice(start, start + PART);
    if (part.every(isPlain)) packed.push(JSON.stringify(part));
    else packed.push(...part);
  }
  return packed;
}

async function readAsset(asset: number): Promise<Uint8Array> {
  const answer = await fetch(String(asset)).catch(async (error) => {
    // Leaving the page cancels its requests. It must not take that for a missing file and act on it with its last breath.
    await new Promise((resolve) => setTimeout(resolve, FAREWELL_MS));
    throw error;
  });
  if (!answer.ok) throw new SqliteError('failed', `The shipped database answered ${answer.status}`);
  return new Uint8Array(await answer.arrayBuffer());
}

if (typeof Worker !== 'undefined') {
  // The engine takes a moment to load; the rest of the app need not wait for it.
  worker = startWorker();
  // A page that the browser keeps for its Back button must not keep the files as well.
  window.addEventListener('pagehide', ({ persisted }) => persisted && worker?.terminate());
  window.addEventListener('pageshow', ({ persisted }) => persisted && window.location.reload());
}

export const sqlite = connect(call, readAsset, asJson) satisfies Sqlite;

addSwitch('exportDatabase', async (name: string) => {
  const database = await sqlite.open(name);
  try {
    return await database.export();
  } finally {
    await database.close();
  }
});
addSwitch('importDatabase', (name: string, bytes: Uint8Array) =>
  keepForNextStart('sqlite', { [name]: disguisedAsDatabase(bytes) }),
);
