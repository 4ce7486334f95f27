import { useMemo } from 'react';
import { useDatabase } from '@/data/queries/useDatabaseQuery';
import type { VideoRecord } from '@/data/queries/videos';
import { useAppLocale } from '@/i18n/LocaleProvider';
import { readCardsAhead } from '../queries';

/** So many cards are read together. */
const BLOCK = 12;

/** To be called with the index of each card that a list draws: what the next ones show is read before they are drawn. */
export function useCardsAhead(talks: readonly (VideoRecord | string)[] | null | undefined): (index: number) => void {
  const database = useDatabase();
  const locale = useAppLocale();
  return useMemo(() => {
    const read = new Set<number>();
    return (index) => {
      const next = Math.floor(index / BLOCK) + 1;
      if (!database || !talks || read.has(next)) return;
      read.add(next);
      // In a task of its own, or the card that is being drawn would take twice as long.
      setTimeout(() => void readCardsAhead(database, talks.slice(next * BLOCK, (next + 1) * BLOCK), locale));
    };
  }, [talks, database, locale]);
}
