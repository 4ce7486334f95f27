import { useRef } from 'react';
import { screen } from '@/platform/screen';
import { useObservable } from '@/platform/useObservable';

/** The status bar's room stays when the bar is hidden, else the page would jump under the finger that scrolls it. */
export function useSteadyTopInset(): number {
  const { width, insets } = useObservable(screen);
  const known = useRef({ width, top: 0 });
  const top = known.current.width === width ? Math.max(known.current.top, insets.top) : insets.top;
  known.current = { width, top };
  return top;
}
