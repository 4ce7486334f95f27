/** Counts the offers to pull, for each reader of this device, before they are shown. */
import { create } from 'zustand';
import { isRecord, parseJson } from '@/account/stores/recordStorage';
import { createTurns } from '@/core/turns';
import { TIMED_OUT, withTimeout } from '@/core/withTimeout';
import { keyValue } from '@/platform/keyValue';
import type { KeyValue } from '@/platform/keyValue/types';
import { isWithinPromptCap, type PullPromptStats } from './timing';

/** A device that takes longer to write the count shows no pill: it might forget it and show the next one too often. */
const RESERVATION_WRITE_TIMEOUT_MS = 1_000;

const NEVER_SHOWN: PullPromptStats = { shownCount: 0, everUsed: false, lastShownAt: null };

interface PullPromptState {
  readonly identity: string | null;
  /** The stats of `identity` are known. */
  readonly loaded: boolean;
  readonly stats: PullPromptStats;
}

/** What this process knows of one reader. */
interface Reader {
  stats?: PullPromptStats;
  /** The last read failed: nothing may be written before another one. */
  isUnread?: boolean;
  /** One pill a process. */
  isShown?: boolean;
  isReserving?: boolean;
}

const keyOf = (identity: string) => `@home_refresh_prompt_v2/${encodeURIComponent(identity)}`;

/** A damaged record counts as none, as a whole. */
function parseStats(text: string | null): PullPromptStats {
  const stored = parseJson(text);
  if (!isRecord(stored)) return NEVER_SHOWN;
  const { shownCount, everUsed, lastShownAt } = stored;
  const isCount = typeof shownCount === 'number' && Number.isInteger(shownCount) && shownCount >= 0;
  const isTime = lastShownAt === null || (typeof lastShownAt === 'number' && Number.isFinite(lastShownAt));
  return isCount && typeof everUsed === 'boolean' && isTime ? { shownCount, everUsed, lastShownAt } : NEVER_SHOWN;
}

/** Never goes back, in whatever order its parts arrive. */
function mergeStats(known: PullPromptStats, patch: Partial<PullPromptStats>): PullPromptStats {
  const times = [known.lastShownAt, patch.lastShownAt].filter((time) => typeof time === 'number');
  return {
    shownCount: Math.max(known.shownCount, patch.shownCount ?? 0),
    everUsed: known.everUsed || patch.everUsed === true,
    lastShownAt: times.length > 0 ? Math.max(...times) : null,
  };
}

export function createPullPromptStore(storage: Pick<KeyValue, 'get' | 'set'>) {
  const store = create<PullPromptState>()(() => ({ identity: null, loaded: false, stats: NEVER_SHOWN }));
  const readers = new Map<string, Reader>();
  const hydrations = createTurns();
  let writes: Promise<unknown> = Promise.resolve();

  const readerOf = (identity: string): Reader => {
    const reader = readers.get(identity) ?? {};
    readers.set(identity, reader);
    return reader;
  };
  const remember = (reader: Reader, patch: Partial<PullPromptStats>): PullPromptStats => {
    reader.stats = mergeStats(reader.stats ?? NEVER_SHOWN, patch);
    return reader.stats;
  };
  const read = async (identity: string): Promise<PullPromptStats> => {
    const stored = parseStats(await storage.get(keyOf(identity)));
    const reader = readerOf(identity);
    reader.isUnread = false;
    return remember(reader, stored);
  };
  const latest = async (identity: string): Promise<PullPromptStats> => {
    const { isUnread, stats = NEVER_SHOWN } = readerOf(identity);
    return isUnread ? read(identity) : stats;
  };

  /** One write at a time, each with all that is known by then. */
  const commit = (identity: string, patch: Partial<PullPromptStats>): Promise<void> => {
    const write = writes.then(async () => {
      const merged = mergeStats(await latest(identity), patch);
      await storage.set(keyOf(identity), JSON.stringify(merged));
      remember(readerOf(identity), merged);
    });
    writes = write.catch(() => {});
    return write;
  };

  const isPresent = (identity: string) => store.getState().identity === identity;

  /** Whether the offer of this number may be shown to the present reader. */
  const canShow = (offerId: number): boolean => {
    const { identity, loaded } = store.getState();
    if (!identity || !loaded || !Number.isSafeInteger(offerId) || offerId < 0) return false;
    const { isShown, stats = NEVER_SHOWN } = readerOf(identity);
    return !isShown && isWithinPromptCap(stats, Date.now());
  };

  const reserve = async (identity: string, reader: Reader): Promise<number | null> => {
    const known = await latest(identity);
    const now = Date.now();
    if (!isPresent(identity) || !isWithinPromptCap(known, now)) return null;
    const counted = { shownCount: known.shownCount + 1, lastShownAt: now };
    const isWritten = (await withTimeout(commit(identity, counted), RESERVATION_WRITE_TIMEOUT_MS)) !== TIMED_OUT;
    const stats = remember(reader, counted);
    if (!isWritten || !isPresent(identity)) return null;
    reader.isShown = true;
    store.setState({ stats });
    return counted.shownCount;
  };

  return Object.assign(store, {
    /** Turns to this reader. Settles when the stats are known; never rejects. */
    async hydrate(identity: string): Promise<void> {
      const present = store.getState();
      if (present.identity === identity && present.loaded) return;
      const isLatest = hydrations.take();
      store.setState({ identity, loaded: false, stats: NEVER_SHOWN });
      if (!identity) return;
      const reader = readerOf(identity);
      if (reader.stats) return store.setState({ loaded: true, stats: reader.stats });
      try {
        const stats = await read(identity);
        if (isLatest()) store.setState({ loaded: true, stats });
      } catch {
        if (!isLatest()) return;
        reader.isUnread = true;
        store.setState({ loaded: true });
      }
    },
    canShow,
    /** Counts a pill that is about to be shown: the how-manyth it is, or null when none may be. Never rejects. */
    async reserveOccurrence(offerId: number): Promise<number | null> {
      const { identity } = store.getState();
      if (!identity || !canShow(offerId)) return null;
      const reader = readerOf(identity);
      if (reader.isReserving) return null;
      reader.isReserving = true;
      try {
        return await reserve(identity, reader);
      } catch {
        return null;
      } finally {
        reader.isReserving = false;
      }
    },
    /** The present reader has refreshed home by hand. */
    recordUse(): void {
      const { identity, loaded, stats } = store.getState();
      if (!identity || !loaded || stats.everUsed) return;
      store.setState({ stats: { ...stats, everUsed: true } });
      remember(readerOf(identity), { everUsed: true });
      commit(identity, { everUsed: true }).catch(() => {});
    },
    /** Settles when all that was to be written so far has been, or has failed. */
    async flush(): Promise<void> {
      await writes;
    },
  });
}

export const usePullPromptStore = createPullPromptStore(keyValue);
