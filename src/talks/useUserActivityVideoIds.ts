import { useMemo } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { type ProgressById, talkKey, useVideosProgressStore } from '@/account/stores/progress';
import { useUserStore } from '@/account/stores/user';

export type UserActivity = 'keepWatching' | 'saved';

const NONE: readonly string[] = [];

/** Begun and not finished, each talk once, the one watched last first. */
export function keepWatchingIds(history: readonly (string | number)[], progress: ProgressById): readonly string[] {
  const ids = history.map(String).filter((id) => {
    const fraction = progress[talkKey(id)] ?? 0;
    return fraction > 0 && fraction < 1;
  });
  return [...new Set(ids)];
}

/** The talks of one of the user's own lists. While a talk plays, the list changes only when a talk enters or leaves it. */
export function useUserActivityVideoIds(type: UserActivity | (string & {})): readonly string[] {
  const isKeepWatching = type === 'keepWatching';
  const historyList = useUserStore((user) => (isKeepWatching ? user.historyList : NONE));
  const savedList = useUserStore((user) => (type === 'saved' ? user.savedList : NONE));
  const begun = useVideosProgressStore(
    useShallow(({ progress }) => (isKeepWatching ? keepWatchingIds(historyList, progress) : NONE)),
  );
  const saved = useMemo(() => savedList.map(String), [savedList]);
  return isKeepWatching ? begun : saved;
}
