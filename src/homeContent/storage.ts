/**
 * Every read, write and deletion of stored home content. One after the other: what comes later finds what came before
 * done. A writer that is no longer current when its write has ended puts back what it found.
 */
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import type { KeyValue } from '@/platform/keyValue/types';
import {
  getHomeSnapshotStorageKey,
  getHomeSnapshotStoragePrefix,
  HOME_SNAPSHOT_ANONYMOUS,
  HOME_SNAPSHOT_STORAGE_KEY,
  type HomeData,
  type HomeSnapshot,
  isHomeSnapshotDue,
  parseHomeSnapshot,
  pendingStorageKey,
  withoutTalks,
} from './snapshot';

type Guard = () => boolean;

const EARLIER_PENDING_KEY = `${HOME_SNAPSHOT_STORAGE_KEY}_pending`;
const EARLIER_KEYS = ['@home_snapshot_v1', HOME_SNAPSHOT_STORAGE_KEY, EARLIER_PENDING_KEY];

export type HomeStorage = ReturnType<typeof createHomeStorage>;

export function createHomeStorage(keyValue: KeyValue) {
  let queue: Promise<unknown> = Promise.resolve();

  /** Runs the task when all earlier ones have ended, well or not. */
  function serialize<T>(task: () => Promise<T>): Promise<T> {
    const result = queue.then(task);
    queue = result.catch(() => {});
    return result;
  }

  /** Says how to put back what stands under the key now. */
  async function remember(key: string): Promise<() => Promise<void>> {
    const text = await keyValue.get(key);
    return () => (text === null ? keyValue.remove(key) : keyValue.set(key, text));
  }

  /** Whether the record of an earlier release is this identity's. */
  async function isEarlierRecordOf(identity: string): Promise<boolean> {
    const text = await keyValue.get(HOME_SNAPSHOT_STORAGE_KEY);
    try {
      return text !== null && JSON.parse(text)?.identity === identity;
    } catch {
      return false;
    }
  }

  return {
    serialize,

    /** Content that home now shows. A stale write, whose reader has changed, leaves the stored text as it was. */
    writeAdopted(snapshot: HomeSnapshot, isCurrent: Guard): Promise<void> {
      const key = getHomeSnapshotStorageKey(snapshot.identity, snapshot.locale);
      return serialize(async () => {
        if (!isCurrent()) return;
        const putBack = await remember(key);
        if (!isCurrent()) return;
        await keyValue.set(key, JSON.stringify(snapshot));
        if (isCurrent()) await keyValue.remove(pendingStorageKey(snapshot.identity, snapshot.locale)).catch(() => {});
        if (!isCurrent()) await putBack();
      });
    },

    /** What a first sign-in shows. Tried twice: without it the next start would show nothing of this account's home. */
    async writeLogin(snapshot: HomeSnapshot, isCurrent: Guard): Promise<void> {
      const key = getHomeSnapshotStorageKey(snapshot.identity, snapshot.locale);
      const text = JSON.stringify(snapshot);
      const write = async () => {
        if (!isCurrent()) return;
        const putBack = await remember(key);
        if (!isCurrent()) return;
        try {
          await keyValue.set(key, text);
        } catch (failure) {
          if (!isCurrent()) return;
          ErrorTracker.logError('HomePreparation.firstLoginSnapshotRetry', failure);
          await keyValue.set(key, text);
        }
        try {
          if (isCurrent()) await keyValue.remove(pendingStorageKey(snapshot.identity, snapshot.locale));
        } finally {
          if (!isCurrent()) await putBack();
        }
      };
      try {
        await serialize(write);
      } catch (failure) {
        ErrorTracker.logError('HomePreparation.firstLoginSnapshot', failure);
      }
    },

    /** Keeps prepared content over a restart, tied to the snapshot that it would replace. */
    writePending(snapshot: HomeSnapshot, candidate: HomeData, isCurrent: Guard): void {
      const write = async () => {
        if (!isCurrent()) return;
        const key = pendingStorageKey(snapshot.identity, snapshot.locale);
        await keyValue.set(key, JSON.stringify({ ...snapshot, data: candidate }));
      };
      serialize(write).catch(() => {}); // it would only have saved a wait
    },

    /** The newest that is stored for this reader: in a snapshot that is due, the content prepared to replace its own. */
    read(identity: string, locale: string, isCurrent: Guard): Promise<HomeSnapshot | null> {
      const read = async (key: string) => parseHomeSnapshot(await keyValue.get(key), identity, locale);
      return serialize(async () => {
        let snapshot: HomeSnapshot | null = null;
        try {
          if (isCurrent()) snapshot = await read(getHomeSnapshotStorageKey(identity, locale));
          if (!snapshot || !isHomeSnapshotDue(snapshot)) return snapshot;
          const pending = await read(pendingStorageKey(identity, locale));
          return pending?.appliedAt === snapshot.appliedAt ? pending : snapshot;
        } catch {
          return snapshot; // unreadable is the same as absent: home is then built anew
        }
      });
    },

    /** Takes these talks out of all that is stored for this reader. */
    removeTalks({ identity, locale }: HomeSnapshot, ids: ReadonlySet<string>): Promise<void> {
      const remove = async () => {
        for (const key of [getHomeSnapshotStorageKey(identity, locale), pendingStorageKey(identity, locale)]) {
          const stored = parseHomeSnapshot(await keyValue.get(key), identity, locale);
          if (stored) await keyValue.set(key, JSON.stringify({ ...stored, data: withoutTalks(stored.data, ids) }));
        }
      };
      return serialize(remove).catch(() => {}); // the next sync finds them again
    },

    /** Forgets an identity's home, or only what it has not seen yet. */
    clear(identity: string | null, preserveSnapshot: boolean): Promise<void> {
      const clear = async () => {
        if (identity !== null) {
          const prefix = getHomeSnapshotStoragePrefix(identity);
          const own = (await keyValue.keys()).filter((key) => key.startsWith(prefix));
          for (const key of own) if (!preserveSnapshot || key.endsWith(':pending')) await keyValue.remove(key);
          if (!preserveSnapshot && (await isEarlierRecordOf(identity)))
            await keyValue.remove(HOME_SNAPSHOT_STORAGE_KEY);
        }
        await keyValue.remove(EARLIER_PENDING_KEY);
      };
      return serialize(clear).catch(() => {});
    },

    /** One account a device: the homes of others go once an account is sure. */
    purgeOtherAccounts(identity: string, isCurrent: Guard): Promise<void> {
      const kept = [identity, HOME_SNAPSHOT_ANONYMOUS].map(getHomeSnapshotStoragePrefix);
      const purge = async () => {
        if (!isCurrent()) return;
        for (const key of await keyValue.keys()) {
          if (!key.startsWith(`${HOME_SNAPSHOT_STORAGE_KEY}:`) || kept.some((prefix) => key.startsWith(prefix)))
            continue;
          if (!isCurrent()) return;
          await keyValue.remove(key);
        }
      };
      return serialize(purge).catch(() => {});
    },

    removeEarlierReleases(): void {
      void serialize(async () => {
        for (const key of EARLIER_KEYS) await keyValue.remove(key).catch(() => {});
      });
    },
  };
}
