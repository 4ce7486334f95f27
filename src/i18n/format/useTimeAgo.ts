import { useMemo, useSyncExternalStore } from 'react';
import { appState } from '@/platform/appState';
import { getCurrentLocale } from '../locale';
import { formatTimeAgo } from './formatDate';

const MINUTE_MS = 60_000;

/**
 * "3 hours ago", also when the app comes back after a night in memory: whoever shows it is drawn anew only when the text
 * has changed. Empty without a time.
 */
export function useTimeAgo(time: number | undefined): string {
  // Asked for several times at each drawing, and worked out once a minute.
  const read = useMemo(() => {
    let known = { of: '', text: '' };
    return () => {
      if (!time) return '';
      const of = `${getCurrentLocale()} ${Math.floor(Date.now() / MINUTE_MS)}`;
      if (known.of !== of) known = { of, text: formatTimeAgo(time) };
      return known.text;
    };
  }, [time]);
  return useSyncExternalStore(appState.subscribe, read, read);
}
