/*
 * Ties a sync driver to the life of a component. One effect starts a driver for the database and
 * the language and stops it when either changes; what the driver publishes is merged into the
 * state that the hook returns. A second effect tells the driver when the connection comes back.
 */
import { useEffect, useRef, useState } from 'react';
import { useAppLocale } from '@/i18n/LocaleProvider';
import { useDatabase } from '../queries/useDatabaseQuery';
import { type SyncDriver, type SyncProgress, startSyncDriver } from './syncDriver';

export interface LiveStoreSyncState extends SyncProgress {
  /** Asks for a run, due or not; true when it succeeded. The same function for the component's whole life. */
  readonly refresh: () => Promise<boolean>;
}

const NOTHING_YET: SyncProgress = {
  loading: false,
  shouldSync: null,
  successTalks: '',
  successTranslations: '',
  errorTalks: '',
  errorTranslations: '',
  initialSyncSettled: false,
  initialSyncSucceeded: false,
};

/** Keeps the catalogue current for as long as the component is there, in the language of the interface. */
export function useLiveStoreSync(enabled = true, onComplete?: () => void, isConnected?: boolean): LiveStoreSyncState {
  const database = useDatabase();
  const locale = useAppLocale();
  const [progress, setProgress] = useState(NOTHING_YET);
  // Renewed at each render and read by the driver when it needs them, so a new callback or
  // connection state doesn't start the driver afresh.
  const latest = useRef({ onComplete, isConnected });
  latest.current = { onComplete, isConnected };
  const driver = useRef<SyncDriver>(undefined);
  // Made once, and finds the current driver at the time of the call; without one it gives false.
  const [refresh] = useState(() => () => driver.current?.refresh() ?? Promise.resolve(false));

  useEffect(() => {
    if (!enabled || !database) return;
    const started = startSyncDriver({
      database,
      locale,
      isConnected: () => latest.current.isConnected === true,
      onComplete: () => latest.current.onComplete?.(),
      // The driver sends only the fields that change, so the others are carried over.
      publish: (change) => setProgress((before) => ({ ...before, ...change })),
    });
    driver.current = started;
    return () => {
      started.stop();
      driver.current = undefined;
    };
  }, [enabled, database, locale]);

  // Begins with the first value: a component mounted online has not reconnected, while undefined
  // or false followed by true counts.
  const wasConnected = useRef(isConnected);
  useEffect(() => {
    const isReconnected = isConnected === true && wasConnected.current !== true;
    wasConnected.current = isConnected;
    if (isReconnected) driver.current?.recheck();
  }, [isConnected]);

  // A driver stopped in the middle of a run publishes no end to it, so a disabled hook would
  // otherwise go on loading.
  return { ...progress, loading: enabled && progress.loading, refresh };
}
