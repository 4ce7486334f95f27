import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { toError } from '@/core/toError';
import { keyValue } from '@/platform/keyValue';
import type { PersistedStore } from './persist';
import { isRecord, parseJson, type RecordStorage, recordStorage } from './recordStorage';

/**
 * An earlier release kept the state of all its stores as slices of one entry. Each slice moves once to the store that
 * took it over; a marker then says that it was handled.
 */
export const LEGACY_PERSIST_KEY = 'persist:primary';

export function legacyMigrationMarkerKey(slice: string): string {
  return `store-carry-over:${slice}:v1`;
}

type SliceData = Readonly<Record<string, unknown>>;

export interface ReadSliceOptions<T> {
  /** The record of the store that takes the slice over. */
  readonly storeKey: string;
  readonly rehydrate?: (data: SliceData) => T;
  /** Also when that store has a record already. */
  readonly seedOverExistingStore?: boolean;
  /**
   * Puts the data where it belongs for good. The old slice goes only after that, so a kill in between loses nothing;
   * with `seedOverExistingStore` it may therefore run again at the next start.
   */
  readonly save?: (data: T) => Promise<unknown>;
}

/** Slices that are known to hold nothing more for their store in this run. */
const settled = new Set<string>();
let chain: Promise<unknown> = Promise.resolve();

/** One drain at a time: each rewrites the same old entry. */
function enqueue<T>(work: () => Promise<T>): Promise<T> {
  const result = chain.then(work);
  chain = result.catch(() => {});
  return result;
}

/** null when the earlier release never ran here, nothing in it when its entry can't be read. */
async function readSlices(): Promise<SliceData | null> {
  const entry = await keyValue.get(LEGACY_PERSIST_KEY);
  if (entry === null) return null;
  const slices = parseJson(entry);
  return isRecord(slices) ? slices : {};
}

async function drain<T>(slice: string, options?: ReadSliceOptions<T>): Promise<T | undefined> {
  const marker = legacyMigrationMarkerKey(slice);
  let seed: T | undefined;
  let isSaved = true;
  try {
    if ((await keyValue.get(marker)) !== null) return undefined;
    const slices = await readSlices();
    if (!slices) {
      // Not marked: a backup of the earlier release may still be put back.
      settled.add(slice);
      return undefined;
    }
    if (Object.hasOwn(slices, slice)) {
      const data = parseJson(slices[slice]);
      if (options && isRecord(data) && (options.seedOverExistingStore || (await isFree(options.storeKey)))) {
        settled.add(slice);
        seed = options.rehydrate ? options.rehydrate(data) : (data as T);
        isSaved = await saveSeed(seed, options);
      }
      if (isSaved) {
        const { [slice]: _, ...others } = slices;
        // A store that takes the slice over its own record would take it again, so there the marker is worth more.
        if (seed !== undefined && options?.seedOverExistingStore) await keyValue.set(marker, 'done');
        await keyValue.set(LEGACY_PERSIST_KEY, JSON.stringify(others));
      }
    }
    settled.add(slice);
    if (isSaved) await keyValue.set(marker, 'done');
  } catch {
    // The device refused to read or write. What is in hand still counts; the next start sees to the rest.
  }
  return seed;
}

async function isFree(storeKey: string): Promise<boolean> {
  return (await keyValue.get(storeKey)) === null;
}

async function saveSeed<T>(seed: T, { storeKey, save }: ReadSliceOptions<T>): Promise<boolean> {
  try {
    await save?.(seed);
    return true;
  } catch (error) {
    const context = { store: storeKey, phase: 'legacy carry-over' };
    ErrorTracker.logError(toError(error), { context });
    return false;
  }
}

/** The slice's data for the store that takes it over, once; nothing ever after, or when that store has a record. */
export async function readLegacyPersistedSlice<T = SliceData>(
  slice: string,
  options: ReadSliceOptions<T>,
): Promise<T | undefined> {
  if (!options?.storeKey) {
    throw new Error(
      `No store key for the slice "${slice}"; evictLegacyPersistedSlice drains a slice without seeding a store`,
    );
  }
  return enqueue(() => drain(slice, options));
}

/** Removes a slice that no store takes over. */
export async function evictLegacyPersistedSlice(slice: string): Promise<void> {
  await enqueue(() => drain(slice));
}

/** Whether the old entry still holds a slice that its store hasn't seen; rejects when the device can't tell. */
export async function isLegacySliceWaiting(slice: string): Promise<boolean> {
  if (settled.has(slice) || (await keyValue.get(legacyMigrationMarkerKey(slice))) !== null) return false;
  const slices = await readSlices();
  return slices !== null && Object.hasOwn(slices, slice);
}

/** A store's record that falls back, at its first reading, on the slice of the earlier release. */
export function readThroughStorage(
  key: string,
  slice: string,
  convert: (data: SliceData) => Readonly<Record<string, unknown>>,
): RecordStorage {
  const records = recordStorage(key);
  return {
    ...records,
    async read() {
      const record = await records.read();
      if (record) return record;
      const carried = await readLegacyPersistedSlice(slice, {
        storeKey: key,
        rehydrate: (data) => ({ state: convert(data), version: 0 }),
        save: records.write,
      });
      return carried ?? null;
    },
  };
}

/** Lays a slice over a store that has loaded; the old slice goes only when the store's own record is written. */
export async function carryOverInto<S extends object>(
  store: PersistedStore<S>,
  slice: string,
  storeKey: string,
  rehydrate: (data: SliceData) => Partial<S>,
): Promise<void> {
  await readLegacyPersistedSlice(slice, {
    storeKey,
    rehydrate,
    save(state) {
      store.setState(state);
      return store.persist.saved();
    },
  });
}
