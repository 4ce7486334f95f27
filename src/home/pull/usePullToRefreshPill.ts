/*
 * Decides when the pill stands on home and for whom. Once all conditions hold, a timer runs, the
 * prompt store is asked to count the pill, and only a number from it puts the reader into shownTo.
 * The pill goes by its own timer, by dismissPill, or as soon as the screen, the connection or the
 * reader no longer fits. A refresh by hand is recorded in the same store, whose stats are then
 * reported as user properties.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import { Analytics } from '@/analytics/Analytics';
import { useRuntimeStore } from '@/core/stores/runtimeStore';
import { usePullPromptStore } from './promptStore';
import { PILL_AUTO_DISMISS_MS, PILL_ENTER_DURATION_MS, PILL_SHOW_DELAY_MS } from './timing';

interface PillInputs {
  /** Newer talks are ready for this reader. */
  readonly promptReady: boolean;
  /** Names the offer. */
  readonly updateId: number | null;
  readonly isFocused: boolean;
  /** Something else claims the screen. */
  readonly blocked?: boolean;
  /**
   * An empty string means that there is no reader to count for: no pill comes and no refresh is
   * recorded.
   */
  readonly identity?: string;
  readonly locale?: string;
  readonly contentRendered?: boolean;
}

/**
 * Reads the store at the moment of the call, not from a render, so it has to come after the change
 * it reports.
 */
function reportPreferences(): void {
  const { shownCount, everUsed, lastShownAt } = usePullPromptStore.getState().stats;
  void Analytics.setUserProperties({
    pull_to_refresh_prompt_shown_count: shownCount,
    pull_to_refresh_ever_used: everUsed,
    pull_to_refresh_last_shown_at: lastShownAt === null ? undefined : new Date(lastShownAt).toISOString(),
  });
}

/** When the offer to pull for newer talks comes, and when it goes. */
export function usePullToRefreshPill({
  promptReady,
  updateId,
  isFocused,
  blocked = false,
  identity = 'anonymous',
  locale = '',
  contentRendered = true,
}: PillInputs) {
  // A connection that is not known yet counts as none.
  const isConnected = useRuntimeStore((state) => state.isConnected) === true;
  // Until the store holds this very identity, its counts may be another reader's and must not
  // decide anything.
  const isCounted = usePullPromptStore((state) => state.loaded && state.identity === identity);
  const shownCount = usePullPromptStore(({ stats }) => stats.shownCount);
  /** For whom the pill stands there. */
  const [shownTo, setShownTo] = useState<string | null>(null);
  // The locale is part of it, so a change of language ends a standing pill just as a change of
  // account does.
  const reader = `${identity} ${locale}`;
  useEffect(() => void usePullPromptStore.hydrate(identity), [identity]);

  /** Ends the wait for a pill that has not come yet, also when it is being counted already. */
  const disown = useRef(() => {});
  const dismissPill = useCallback(() => {
    // Comes first, so that a reservation still under way cannot raise the pill after it was
    // dismissed.
    disown.current();
    setShownTo(null);
  }, []);

  const isSeen = isFocused && isConnected && !blocked;
  const isWanted = shownTo === null && isSeen && isCounted && identity !== '' && promptReady && contentRendered;
  useEffect(() => {
    // Compared with null because 0 may be an offer's number as well.
    if (!isWanted || updateId === null || !usePullPromptStore.canShow(updateId)) return;
    let isOwned = true;
    const timer = setTimeout(async () => {
      const occurrence = await usePullPromptStore.reserveOccurrence(updateId);
      // The wait may have been given up while the count was written; the pill then stays away
      // although it was counted.
      if (occurrence === null || !isOwned) return;
      setShownTo(reader);
      reportPreferences();
      void Analytics.logEvent('home_pull_to_refresh_pill_shown', { prompt_occurrence: occurrence });
    }, PILL_SHOW_DELAY_MS);
    disown.current = () => {
      isOwned = false;
      clearTimeout(timer);
    };
    // The same function serves as the cleanup and for dismissPill. Calling it twice does no harm.
    return disown.current;
  }, [isWanted, updateId, reader]);

  // Also hides the pill within this render, before the effect below clears shownTo.
  const isOutdated = shownTo !== null && (!isSeen || shownTo !== reader);
  useEffect(() => {
    if (isOutdated) dismissPill();
  }, [isOutdated, dismissPill]);

  useEffect(() => {
    if (shownTo === null) return;
    // The time to enter is added to the stay: 1,063 + 4,000 = 5,063 ms from the moment it is set.
    const timer = setTimeout(() => {
      setShownTo(null);
      void Analytics.logEvent('home_pull_to_refresh_pill_auto_dismissed');
    }, PILL_ENTER_DURATION_MS + PILL_AUTO_DISMISS_MS);
    return () => clearTimeout(timer);
  }, [shownTo]);

  const recordManualRefresh = useCallback(async () => {
    const isPresent = () => identity !== '' && usePullPromptStore.getState().identity === identity;
    if (!isPresent()) return;
    await usePullPromptStore.hydrate(identity);
    // Asked again because the reader may have changed during the wait; the use would otherwise go
    // to somebody else's record.
    if (!isPresent()) return;
    usePullPromptStore.recordUse();
    reportPreferences();
  }, [identity]);

  return {
    pillVisible: shownTo !== null && !isOutdated,
    dismissPill,
    recordManualRefresh,
    promptOccurrence: isCounted && shownCount > 0 ? shownCount : undefined,
  };
}
