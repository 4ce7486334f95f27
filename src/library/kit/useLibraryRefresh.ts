import { useCallback, useEffect, useRef, useState } from 'react';
import { refreshLibrary } from '@/account/flows/fetchData';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { useAppAvailabilityStore } from '@/core/stores/appAvailabilityStore';

export const MIN_VISIBLE_REFRESH_MS = 400;
export const MAX_VISIBLE_REFRESH_MS = 20_000;

interface Options {
  /** "server": a pull also fetches the user's lists anew. */
  readonly mode: 'server' | 'local';
  readonly onRefresh?: () => unknown;
  /** The list's own reading is under way. */
  readonly isBusy?: boolean;
}

export interface LibraryRefresh {
  readonly refreshing: boolean;
  readonly onRefresh: () => void;
  /** Grows with each pull: lists read their data anew then. */
  readonly refreshNonce: number;
}

function startServerRefresh(): void {
  if (useAppAvailabilityStore.getState().libraryRefreshing) return;
  try {
    void refreshLibrary();
  } catch (error) {
    ErrorTracker.logError('LibraryRefresh.start', error);
  }
}

/** The pull of one list: its indicator shows while the list has work, but neither for a blink nor for ever. */
export function useLibraryRefresh({ mode, onRefresh, isBusy = false }: Options): LibraryRefresh {
  const isServerRefreshing = useAppAvailabilityStore((state) => state.libraryRefreshing);
  const [refreshNonce, setNonce] = useState(0);
  const [isPulled, setPulled] = useState(false);
  const [isMinimum, setMinimum] = useState(false);
  const [isLocalWorking, setLocalWorking] = useState(false);
  const timers = useRef<ReturnType<typeof setTimeout>[]>([]);
  const stopTimers = useCallback(() => {
    for (const timer of timers.current) clearTimeout(timer);
  }, []);
  useEffect(() => stopTimers, [stopTimers]);

  const isWorking = (mode === 'server' ? isServerRefreshing : isLocalWorking) || isBusy;
  const refreshing = (isPulled && isWorking) || isMinimum;
  const latest = useRef({ refreshing, onRefresh });
  latest.current = { refreshing, onRefresh };

  useEffect(() => {
    if (isPulled && !isWorking && !isMinimum) setPulled(false);
  }, [isPulled, isWorking, isMinimum]);

  const pull = useCallback(() => {
    if (latest.current.refreshing) return;
    // Drawings come later than a second pull might.
    latest.current = { ...latest.current, refreshing: true };
    stopTimers();
    timers.current = [
      setTimeout(() => setPulled(false), MAX_VISIBLE_REFRESH_MS),
      setTimeout(() => setMinimum(false), MIN_VISIBLE_REFRESH_MS),
    ];
    setPulled(true);
    setMinimum(true);
    setNonce((nonce) => nonce + 1);
    if (mode === 'server') {
      startServerRefresh();
      latest.current.onRefresh?.();
      return;
    }
    setLocalWorking(true);
    void Promise.resolve()
      .then(() => latest.current.onRefresh?.())
      .catch(() => {})
      .finally(() => setLocalWorking(false));
  }, [mode, stopTimers]);
  return { refreshing, onRefresh: pull, refreshNonce };
}
