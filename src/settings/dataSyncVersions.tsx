/** How far the device's copy of the catalogue has come: the cursors of its two syncs, as support asks for them. */
import type { ComponentType } from 'react';
import { getIntStorageValue } from '@/data/database/storage';
import { useDatabaseQuery } from '@/data/queries/useDatabaseQuery';
import { useLocaleVersion } from '@/i18n/LocaleProvider';
import { getCurrentLocale } from '@/i18n/locale';

export interface DataSyncVersions {
  /** In ms since 1970, like the other; 0 before the first sync. */
  readonly videoSyncVersion: number;
  /** Of the interface's language; always 0 for English, the language that talks are written in. */
  readonly translationSyncVersion: number;
}

export function useIntStorageValue(key: string) {
  return useDatabaseQuery(['storage', key, 'int'], (database) => getIntStorageValue(database, key), {
    enabled: key !== '',
  });
}

export function useDataSyncVersions(): DataSyncVersions & {
  readonly isLoading: boolean;
  readonly error: Error | null;
} {
  useLocaleVersion();
  const talks = useIntStorageValue('datasync_last_pulled_at');
  const translations = useIntStorageValue(`translation_${getCurrentLocale()}_last_pulled_at`);
  return {
    videoSyncVersion: talks.data ?? 0,
    translationSyncVersion: translations.data ?? 0,
    isLoading: talks.isLoading || translations.isLoading,
    error: talks.error ?? translations.error,
  };
}

export function withDataSyncVersions<P extends DataSyncVersions>(Component: ComponentType<P>) {
  return function WithDataSyncVersions(props: Omit<P, keyof DataSyncVersions>) {
    const { videoSyncVersion, translationSyncVersion } = useDataSyncVersions();
    return (
      <Component
        {...(props as unknown as P)}
        videoSyncVersion={videoSyncVersion}
        translationSyncVersion={translationSyncVersion}
      />
    );
  };
}
