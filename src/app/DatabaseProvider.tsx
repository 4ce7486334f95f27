import { type ReactNode, useEffect, useState } from 'react';
import { logWithColor } from '@/data/database/log';
import { getDatabase } from '@/data/database/open';
import type { LiveStoreDatabase } from '@/data/database/schema';
import { type DatabaseSetupErrorKey, Errors, getDatabaseSetupErrorKey } from '@/data/database/setupError';
import { DatabaseProvider as DatabaseContextProvider } from '@/data/queries/useDatabaseQuery';
import { useSyncDownloadsToDb } from '@/downloads/useSyncDownloadsToDb';
import { HomeSnapshotController } from '@/home/HomeSnapshotController';
import { useTranslate } from '@/i18n/LocaleProvider';
import { UnavailableAppError } from '@/ui/UnavailableAppError';

/**
 * Opens the content database and hands it to the whole app, which is drawn meanwhile. Where it cannot be opened, nothing
 * of the app remains but a screen that says so.
 */
export function DatabaseProvider({ children }: { readonly children?: ReactNode }) {
  const [database, setDatabase] = useState<LiveStoreDatabase | null>(null);
  const [errorKey, setErrorKey] = useState<DatabaseSetupErrorKey | null>(null);

  useEffect(() => {
    if (database || errorKey) return;
    getDatabase().then(
      (result) => {
        if (result instanceof Error) {
          console.error('[DatabaseProvider] Database initialization error:', result.message);
          setErrorKey(getDatabaseSetupErrorKey(result));
          return;
        }
        logWithColor('[DatabaseProvider] Database initialized successfully', 'green');
        setDatabase(result);
      },
      (failure) => {
        console.error('[DatabaseProvider] Database initialization exception:', failure);
        setErrorKey(getDatabaseSetupErrorKey(failure));
      },
    );
  }, [database, errorKey]);

  // Nothing reads the mirror of downloads, so it is kept idle.
  useSyncDownloadsToDb(null);

  if (errorKey) return <DatabaseUnavailable errorKey={errorKey} onRetry={() => setErrorKey(null)} />;
  return (
    <DatabaseContextProvider database={database}>
      <HomeSnapshotController />
      {children}
    </DatabaseContextProvider>
  );
}

function DatabaseUnavailable(props: { readonly errorKey: DatabaseSetupErrorKey; readonly onRetry: () => void }) {
  const t = useTranslate();
  // Trying again frees no storage: only the user can.
  const isFull = props.errorKey === Errors.SETUP_NO_ENOUGH_STORAGE;
  return (
    <UnavailableAppError
      visible
      title={t('error.appUnavailable.title')}
      description={t(isFull ? `${props.errorKey}1` : props.errorKey)}
      actionLabel={isFull ? undefined : t('error.refreshButton')}
      action={isFull ? undefined : props.onRetry}
    />
  );
}
