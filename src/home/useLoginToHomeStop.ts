/*
 * Reports home as visible after a sign-in, once it is focused, has finished loading and isn't
 * covered while `isGathering` is set.
 */
import { useEffect } from 'react';
import { markLoginToHome } from '@/analytics/timing/loginToHome';
import { useAppAvailabilityStore } from '@/core/stores/appAvailabilityStore';

interface Sight {
  readonly isFocused: boolean;
  readonly isHomeLoading: boolean;
  readonly hasContent: boolean;
}

/** Stops the clock that a sign-in started, once home is really drawn. */
export function useLoginToHomeStop({ isFocused, isHomeLoading, hasContent }: Sight): void {
  const isCovered = useAppAvailabilityStore((state) => state.isGathering);
  const isVisible = isFocused && !isHomeLoading && !isCovered;
  useEffect(() => {
    if (!isVisible) return;
    // Waits for the next frame; if home is covered or left before that, the cleanup cancels the
    // report.
    const frame = requestAnimationFrame(() => markLoginToHome('home_visible', { home_has_content: hasContent }));
    return () => cancelAnimationFrame(frame);
  }, [isVisible, hasContent]);
}
