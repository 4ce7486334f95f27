import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useEffect, useLayoutEffect, useRef } from 'react';
import { useUserStore } from '@/account/stores/user';
import { useRuntimeStore } from '@/core/stores/runtimeStore';
import { restAfter } from '@/data/queries/useServiceQuery';
import { useLibraryRefresh } from '../kit/useLibraryRefresh';
import { isSessionCookieComplete } from '../notAuthedTrayStore';
import { fetchAllTime, fetchMissing, fetchPeriod, isIncomplete, isPeriodFresh, startForAccount } from './figures';
import { type AccountKey, useLearningHubStore } from './store';

export const useAccountKey = (): AccountKey =>
  useUserStore(({ profile, accessToken }) => profile?.id ?? accessToken ?? null);

/** Keeps the figures current: at a change of account, at each look at the page, and at a pull. */
export function useLearningHub() {
  const accountKey = useAccountKey();
  const cookie = useUserStore((user) => user.cookie);
  const historyLength = useUserStore((user) => user.historyList.length);
  const data = useLearningHubStore(({ hubData }) => hubData);
  const { allTimeStatus, allTimeTotalTalks = 0, timeFrame } = data;
  const isOwn = data.allTimeAccountKey === accountKey;
  /** The session that the all-time total was asked for with. */
  const askedWith = useRef<string | null>(null);
  const isFocused = useRef(false);
  const isOwedAtFocus = useRef(false);
  const recheckedLength = useRef(0);

  // Before the page is painted: not for a moment does it show what the person before has watched.
  useLayoutEffect(() => {
    if (isOwn) return;
    askedWith.current = null;
    startForAccount(accountKey);
  }, [isOwn, accountKey]);

  // Before the page is painted, too: who has no figures is not kept waiting for them.
  useLayoutEffect(() => {
    if (!isOwn) return;
    if (!isSessionCookieComplete(cookie)) {
      if (allTimeStatus !== 'skipped') useLearningHubStore.getState().setHubData({ allTimeStatus: 'skipped' });
      askedWith.current = null;
    } else if (askedWith.current !== cookie) {
      askedWith.current = cookie;
      void fetchAllTime({ isSilent: allTimeStatus === 'resolved' });
    }
  }, [isOwn, cookie, allTimeStatus]);

  // Somebody without a history has watched something meanwhile.
  useEffect(() => {
    if (allTimeStatus !== 'resolved' || allTimeTotalTalks > 0 || historyLength <= recheckedLength.current) return;
    recheckedLength.current = historyLength;
    if (isFocused.current) void fetchAllTime({ isSilent: true });
    else isOwedAtFocus.current = true;
  }, [allTimeStatus, allTimeTotalTalks, historyLength]);

  const canAsk = useRuntimeStore(({ isConnected, appState }) => isConnected && appState !== 'background');
  useEffect(() => {
    if (canAsk && isFocused.current) fetchMissing();
  }, [canAsk]);

  const isLacking = canAsk && isIncomplete(data);
  const retries = useRef(0);
  useEffect(() => {
    if (!isLacking) return;
    const timer = setTimeout(
      () => {
        retries.current += 1;
        if (isFocused.current) fetchMissing();
      },
      restAfter(retries.current + 1),
    );
    return () => clearTimeout(timer);
  }, [isLacking]);

  useFocusEffect(
    // biome-ignore lint/correctness/useExhaustiveDependencies: another account needs its own figures
    useCallback(() => {
      isFocused.current = true;
      const isFailed = useLearningHubStore.getState().hubData.allTimeStatus === 'failed';
      if (isFailed || isOwedAtFocus.current) void fetchAllTime({ isSilent: !isFailed });
      isOwedAtFocus.current = false;
      const cancel = isPeriodFresh() ? undefined : fetchPeriod(timeFrame);
      return () => {
        isFocused.current = false;
        cancel?.();
      };
    }, [timeFrame, accountKey]),
  );

  const refresh = useLibraryRefresh({
    mode: 'server',
    isBusy: data.loading || allTimeStatus === 'pending',
    onRefresh: () => {
      askedWith.current = cookie;
      void fetchAllTime();
      fetchPeriod(timeFrame, 'LearningHub.refreshWatchHistory');
    },
  });
  return { data, refresh };
}
