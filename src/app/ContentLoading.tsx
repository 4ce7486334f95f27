import { useCallback, useEffect, useRef } from 'react';
import { homeColdPhases } from '@/analytics/timing/homeColdPhases';
import { homeEntryTiming } from '@/analytics/timing/homeEntryTiming';
import { backButton } from '@/platform/backButton';
import { GatheringOverlay } from '@/ui/GatheringOverlay';

interface Props {
  readonly isGathering: boolean;
  /** Home counts as usable only once this overlay has gone. */
  readonly trackHomeEntryOverlay?: boolean;
}

/** Covers the whole app while it gathers what it needs. */
export function ContentLoading({ isGathering, trackHomeEntryOverlay = false }: Props) {
  const wasVisible = useRef(false);
  const track = useCallback((isVisible: boolean) => {
    if (isVisible) wasVisible.current = true;
    else if (wasVisible.current) homeColdPhases.mark('global_overlay_released');
    homeEntryTiming.setGlobalOverlayVisible(isVisible);
  }, []);
  // What lies below waits, also for the key that would leave it.
  useEffect(() => (isGathering ? backButton.subscribe(() => true) : undefined), [isGathering]);
  return <GatheringOverlay isGathering={isGathering} onVisibleChange={trackHomeEntryOverlay ? track : undefined} />;
}
