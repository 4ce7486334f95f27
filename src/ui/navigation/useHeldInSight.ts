import { useLayoutEffect, useMemo, useRef, useState } from 'react';
import { isFresh } from '@/core/isFresh';
import { appState } from '@/platform/appState';
import { createSource } from '@/platform/observable';
import { press } from '@/platform/press';
import { useObservable } from '@/platform/useObservable';
import { type Sight, useIsLookedAt } from './useIsLookedAt';

/** What the reader asked for: a filter, an order, a pull. Another one is answered at once. */
type Asked = string | number | boolean | null | undefined;

const AWAY_MS = 600_000; // whoever is back sooner goes on where they were
const READING_MS = 30_000; // whoever has looked at a list for so long reads it
const REST_MS = 350; // a tap that was on its way when the rows changed lands within it

/** Grows with each return to the app after a while elsewhere. */
export const visits = createSource(0);
let leftAt: number | undefined;
appState.subscribe((state) => {
  if (state === 'background') leftAt = Date.now();
  else if (leftAt !== undefined) {
    if (!isFresh(leftAt, AWAY_MS)) visits.set(visits.current() + 1);
    leftAt = undefined;
  }
});

/**
 * What a page shows for as long as somebody looks at it: another value would move things under their finger, so it waits
 * until they come back, or ask for something else. The first one that says something is shown at once.
 */
export function useHeldInSight<T>(value: T, isEmpty: (value: T) => boolean, asked?: Asked, sight?: Sight): T {
  return useHeld(value, isEmpty, asked, { isInSight: useIsLookedAt(sight), visit: 0 }, isAlwaysHeld);
}

/**
 * The rows of a list: which ones and in which order. The newest show at once until somebody touches the page or has read
 * it for a while; then they stay until that person leaves it. What the rows say is always the newest, and one that has
 * gone meanwhile stays as it was last. What the reader does to the list belongs into `asked`, so that it shows at once.
 */
export function useHeldRows<Row>(
  rows: readonly Row[],
  idOf: (row: Row) => string,
  asked?: Asked,
  sight?: Sight,
): readonly Row[] {
  const look = { isInSight: useIsLookedAt(sight), visit: useObservable(visits) };
  const held = useHeld(rows, isNothing, asked, look, isTouched);
  useRestWhenRowsMove(held, idOf, asked);
  return useMemo(() => {
    if (held === rows) return rows;
    const newest = new Map(rows.map((row) => [idOf(row), row]));
    return held.map((row) => newest.get(idOf(row)) ?? row);
  }, [held, rows, idOf]);
}

/** A tap that is on its way while rows change by themselves opens nothing, rather than what has come under it. */
export function useRestWhenRowsMove<Row>(rows: readonly Row[], idOf: (row: Row) => string, asked: Asked): void {
  const shown = useRef({ rows, asked });
  useLayoutEffect(() => {
    const before = shown.current;
    shown.current = { rows, asked };
    const hasMoved = (row: Row, at: number) => {
      const now = rows[at];
      return now === undefined || idOf(row) !== idOf(now);
    };
    if (before.asked === asked && before.rows !== rows && before.rows.some(hasMoved)) press.rest(REST_MS);
  }, [rows, idOf, asked]);
}

const isNothing = (rows: readonly unknown[]) => rows.length === 0;

const isAlwaysHeld = () => true;
const isTouched = (since: number) => press.touchedAt() > since || performance.now() - since > READING_MS;

interface Look {
  readonly isInSight: boolean;
  readonly visit: number;
}

function useHeld<T>(
  value: T,
  isEmpty: (value: T) => boolean,
  asked: Asked,
  { isInSight, visit }: Look,
  isHeld: (since: number) => boolean,
): T {
  const [sight, setSight] = useState(() => ({ isInSight, visit, asked, value, since: performance.now() }));
  const isNewLook = isInSight && (!sight.isInSight || visit !== sight.visit);
  const isFirst = isEmpty(sight.value) && !isEmpty(value);
  const isFree = isNewLook || isFirst || asked !== sight.asked || (isInSight && !isHeld(sight.since));
  const held = isFree ? value : sight.value;
  if (held !== sight.value || isInSight !== sight.isInSight || visit !== sight.visit || asked !== sight.asked) {
    setSight({ isInSight, visit, asked, value: held, since: isNewLook ? performance.now() : sight.since });
  }
  return held;
}
