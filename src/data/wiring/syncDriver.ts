import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { appState } from '@/platform/appState';
import type { LiveStoreDatabase } from '../database/schema';
import { queryClient } from '../queries/client';
import { isDatabaseQuery } from '../queries/useDatabaseQuery';
import { initializeDatabase, shouldSyncDatabaseOnStartup, syncTalks, syncTranslations } from '../sync/runs';

const RUN_EVERY_MS = 300_000;

/** What the app learns of the run in progress, or of the last one. */
export interface SyncProgress {
  readonly loading: boolean;
  /** Whether this run fills a catalogue that was empty or very old; null before the first run. */
  readonly shouldSync: boolean | null;
  readonly successTalks: string;
  readonly successTranslations: string;
  readonly errorTalks: string;
  readonly errorTranslations: string;
  readonly initialSyncSettled: boolean;
  /** The talks are up to date, if perhaps not their translations. */
  readonly initialSyncSucceeded: boolean;
}

export interface SyncDriverInputs {
  readonly database: LiveStoreDatabase;
  readonly locale: string;
  readonly isConnected: () => boolean;
  /** After a run that heard from the services and did not fail to get the talks. */
  readonly onComplete: () => void;
  readonly publish: (change: Partial<SyncProgress>) => void;
}

export interface SyncDriver {
  /** A run at once, or the one in progress; true when the talks are up to date. */
  refresh(): Promise<boolean>;
  /** Something changed that may help a run that failed. */
  recheck(): void;
  stop(): void;
}

/** Runs the content sync now, every five minutes, and after a failure as soon as it may go better. */
export function startSyncDriver({ database, locale, isConnected, onComplete, publish }: SyncDriverInputs): SyncDriver {
  let run: Promise<boolean> | undefined;
  let isFirstRun = true;
  let lastRunFailed = true;
  let isRecheckWanted = false;
  let isStopped = false;

  const tell = (change: Partial<SyncProgress>) => {
    if (!isStopped) publish(change);
  };

  async function performSync(force: boolean): Promise<boolean> {
    // A component that is mounted and taken down in one go has not asked for anything yet.
    await undefined;
    if (isStopped) return false;
    const isFirst = isFirstRun;
    isFirstRun = false;
    let hasFailed = false;
    let hasTalks = true;
    let hasFetched = false;
    const failureOf = (phase: 'talks' | 'translations') => (message: string) => {
      hasFailed = true;
      if (phase === 'talks') hasTalks = false;
      tell(phase === 'talks' ? { errorTalks: message } : { errorTranslations: message });
      if (isConnected()) ErrorTracker.logError(new Error(message), { context: { phase } });
    };
    tell({
      loading: true,
      errorTalks: '',
      errorTranslations: '',
      initialSyncSettled: false,
      initialSyncSucceeded: false,
    });
    try {
      const shouldSync = isFirst && (await shouldSyncDatabaseOnStartup(database));
      tell({ shouldSync });
      const onTalks = (successTalks: string) => tell({ successTalks });
      const talks = shouldSync
        ? await initializeDatabase(database, locale, failureOf('talks'), onTalks)
        : await syncTalks(database, locale, failureOf('talks'), onTalks, { forceCheck: isFirst || force });
      const translations = await syncTranslations(database, locale, failureOf('translations'), (successTranslations) =>
        tell({ successTranslations }),
      );
      const results = [talks, translations];
      hasFailed ||= results.includes('error');
      hasTalks &&= talks !== 'error';
      hasFetched = results.includes('synced') || results.includes('unchanged');
      // Also for a driver that was stopped: its successor finds nothing new and would leave the screens as they are.
      if (results.includes('synced')) await queryClient.invalidateQueries({ predicate: isDatabaseQuery });
    } catch (error) {
      hasFailed = true;
      hasTalks = false;
      tell({ errorTalks: String(error) });
      ErrorTracker.logError(new Error('LiveStore sync failed'), { error });
    }
    lastRunFailed = hasFailed;
    // Translations that fail hold back no talks; the next run gets them.
    tell({ loading: false, initialSyncSettled: true, initialSyncSucceeded: hasTalks });
    if (!hasTalks || isStopped) return false;
    if (hasFetched) complete();
    return true;
  }

  function complete(): void {
    try {
      onComplete();
    } catch (error) {
      ErrorTracker.logError(new Error('LiveStore sync completion callback failed'), { error });
    }
  }

  function start(force: boolean): Promise<boolean> {
    run = performSync(force).finally(() => {
      run = undefined;
      if (!isRecheckWanted) return;
      isRecheckWanted = false;
      recheck();
    });
    return run;
  }

  function recheck(): void {
    if (isStopped || !isConnected() || appState.current() !== 'active') return;
    if (run) isRecheckWanted = true;
    else if (lastRunFailed) void start(true);
  }

  const unsubscribe = appState.subscribe((state) => {
    if (state === 'active') recheck();
  });
  const timer = setInterval(() => {
    if (!run) void start(lastRunFailed);
  }, RUN_EVERY_MS);
  tell({ initialSyncSettled: false, initialSyncSucceeded: false });
  void start(true);

  return {
    refresh: () => (isStopped ? Promise.resolve(false) : (run ?? start(true))),
    recheck,
    stop() {
      isStopped = true;
      clearInterval(timer);
      unsubscribe();
    },
  };
}
