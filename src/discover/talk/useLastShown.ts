import { useEffect, useRef, useState } from 'react';

/** What was shown last stays while the next one is being read: a page that goes blank in between would flicker. */
export function useLastShown<T>(next: T | undefined, isReading: boolean): T | undefined {
  const last = useRef<T>(undefined);
  if (next !== undefined || !isReading) last.current = next;
  return last.current;
}

/** True once something has lasted for a while: what ends at once needs no cover. */
export function useIsLasting(isGoingOn: boolean, afterMs: number): boolean {
  const [isLasting, setIsLasting] = useState(false);
  useEffect(() => {
    if (!isGoingOn) return undefined;
    const timer = setTimeout(() => setIsLasting(true), afterMs);
    return () => {
      clearTimeout(timer);
      setIsLasting(false);
    };
  }, [isGoingOn, afterMs]);
  return isGoingOn && isLasting;
}
