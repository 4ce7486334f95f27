import { useSyncExternalStore } from 'react';
import { appState } from '@/platform/appState';
import { formatTimeAgo } from './formatDate';

/**
 * "3 hours ago", also when the app comes back after a night in memory: whoever shows it is drawn anew only when the text
 * has changed. Empty without a time.
 */
export function useTimeAgo(time: number | undefined): string {
  const read = () => (time ? formatTimeAgo(time) : '');
  return useSyncExternalStore(appState.subscribe, read, read);
}
