import { useMemo, useState } from 'react';
import { appState } from '@/platform/appState';
import { useObservable } from '@/platform/useObservable';
import { type Sight, useIsLookedAt } from './useIsLookedAt';

/** What the reader asked for: a filter, an order, a pull. Another one is answered at once. */
type Asked = string | number | boolean | null | undefined;

/**
 * What a page shows for as long as somebody looks at it: another value would move things under their finger, so it waits
 * until they come back, or ask for something else. The first one that says something is shown at once.
 */
export function useHeldInSight<T>(value: T, isEmpty: (value: T) => boolean, asked?: Asked, sight?: Sight): T {
  return useHeld(value, isEmpty, asked, useIsLookedAt(sight));
}

/**
 * The rows of a list for as long as somebody looks at it: which ones and in which order. What they say is always the
 * newest, and one that has gone meanwhile stays as it was last. Whoever comes back to the app finds the newest rows, too.
 * What the reader does to the list belongs into `asked`, so that it shows at once.
 */
export function useHeldRows<Row>(
  rows: readonly Row[],
  idOf: (row: Row) => string,
  asked?: Asked,
  sight?: Sight,
): readonly Row[] {
  const isLookedAt = useIsLookedAt(sight);
  const isAppOpen = useObservable(appState) !== 'background';
  const held = useHeld(rows, isNothing, asked, isLookedAt && isAppOpen);
  return useMemo(() => {
    if (held === rows) return rows;
    const newest = new Map(rows.map((row) => [idOf(row), row]));
    return held.map((row) => newest.get(idOf(row)) ?? row);
  }, [held, rows, idOf]);
}

const isNothing = (rows: readonly unknown[]) => rows.length === 0;

function useHeld<T>(value: T, isEmpty: (value: T) => boolean, asked: Asked, isInSight: boolean): T {
  const [sight, setSight] = useState({ isInSight, asked, value });
  const isNewLook = (isInSight && !sight.isInSight) || asked !== sight.asked;
  const held = isNewLook || (isEmpty(sight.value) && !isEmpty(value)) ? value : sight.value;
  if (held !== sight.value || isInSight !== sight.isInSight || asked !== sight.asked) {
    setSight({ isInSight, asked, value: held });
  }
  return held;
}
