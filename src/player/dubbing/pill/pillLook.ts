export type PillPhase = 'full' | 'collapsed' | 'hidden';

export interface PillCircumstances {
  /** The talk has other voices, and the player is larger than the bar. */
  readonly enabled: boolean;
  readonly playbackReady: boolean;
  readonly controlsVisible: boolean;
  readonly isPaused: boolean;
  /** Somebody has tapped the picture since the controls are there. */
  readonly userInteracted: boolean;
}

interface PillLook {
  readonly visible: boolean;
  /** Else the wordmark alone. */
  readonly expanded: boolean;
}

/** A pill that is untouched fades step by step; once somebody has tapped the picture it comes and goes with the controls. */
export function resolvePillLook(now: PillCircumstances, phase: PillPhase, isExpandedByUser: boolean): PillLook {
  if (!now.enabled || !now.playbackReady) return { visible: false, expanded: false };
  if (now.controlsVisible || now.isPaused || isExpandedByUser) return { visible: true, expanded: true };
  if (now.userInteracted) return { visible: false, expanded: true };
  return { visible: phase !== 'hidden', expanded: phase === 'full' };
}
