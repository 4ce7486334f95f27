import { useRef } from 'react';

/** What was shown last stays while the next one is being read: a page that goes blank in between would flicker. */
export function useLastShown<T>(next: T | undefined, isReading: boolean): T | undefined {
  const last = useRef<T>(undefined);
  if (next !== undefined || !isReading) last.current = next;
  return last.current;
}
