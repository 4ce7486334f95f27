/*
 * Raises a flag by timer after an unbroken wait; a change of either argument starts the wait over.
 */
import { useEffect, useState } from 'react';

/** True once something has lasted for a while. */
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
  // When `isGoingOn` turns false, this render still holds the old true, as cleanup resets it only
  // afterwards.
  return isGoingOn && isLasting;
}
