import { useEffect, useRef, useState } from 'react';
import { useIsLookedAt } from './useIsLookedAt';

const ARRIVAL_MS = 500; // a page that comes back is drawn whole by then

/**
 * What a page shows, as it was last seen while another page covers it. A long list can keep the reader's place only while
 * it is drawn: what came in meanwhile waits until it stands there again. What else was `asked` for shows at once.
 */
export function useHeldWhileCovered<T>(value: T | undefined, asked: string): T | undefined {
  const isLookedAt = useIsLookedAt();
  const [isDrawn, setIsDrawn] = useState(isLookedAt);
  const shown = useRef({ value, asked });
  useEffect(() => {
    const timer = setTimeout(() => setIsDrawn(isLookedAt), ARRIVAL_MS);
    return () => clearTimeout(timer);
  }, [isLookedAt]);
  const isKept = shown.current.value !== undefined && shown.current.asked === asked;
  if (!isKept || (isLookedAt && isDrawn)) shown.current = { value, asked };
  return shown.current.value;
}
