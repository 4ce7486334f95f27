/** The tooltip that presents dubbed audio: at most once a run, until somebody has said "Got it". */
import { useCallback, useEffect, useState } from 'react';
import { create } from 'zustand';
import { Analytics } from '@/analytics/Analytics';
import { keyValue } from '@/platform/keyValue';

const STORAGE_KEY = 'vyk_vocari_feature_tooltip';

interface TooltipState {
  /** For good; undefined until the stored answer has been read. */
  readonly dismissed: boolean | undefined;
  readonly shownThisSession: boolean;
  /** How many players show it now. */
  readonly visibleCount: number;
}

const useTooltipStore = create<TooltipState>()(() => ({
  dismissed: undefined,
  shownThisSession: false,
  visibleCount: 0,
}));

const isDismissal = (text: string | null): boolean => {
  try {
    return text ? JSON.parse(text)?.dismissed === true : false;
  } catch {
    return false;
  }
};

/** What can't be read counts as never dismissed, and is read again. */
export async function readDismissed(): Promise<boolean> {
  try {
    const isStored = isDismissal(await keyValue.get(STORAGE_KEY));
    // Dismissed while it was read: the newer answer stands.
    if (useTooltipStore.getState().dismissed !== true) useTooltipStore.setState({ dismissed: isStored });
    return useTooltipStore.getState().dismissed === true;
  } catch {
    return false;
  }
}

export function dismissVocariFeatureTooltip(): void {
  if (useTooltipStore.getState().dismissed) return;
  useTooltipStore.setState({ dismissed: true });
  void Analytics.logEvent('feature_tooltip_dismissed', { event_interaction_context: 'VYK Vocari' });
  keyValue.set(STORAGE_KEY, JSON.stringify({ dismissed: true })).catch(() => {});
}

const countVisible = (change: 1 | -1) =>
  useTooltipStore.setState(({ visibleCount }) => ({ visibleCount: visibleCount + change }));

/** Opens with the first player that is `enabled`, and stays with that player. */
export function useVocariFeatureTooltip({ enabled }: { readonly enabled: boolean }) {
  const [isOpen, setOpen] = useState(false);
  const isDismissed = useTooltipStore(({ dismissed }) => dismissed === true);
  useEffect(() => {
    if (!enabled || useTooltipStore.getState().shownThisSession) return;
    let isWanted = true;
    void readDismissed().then((isStored) => {
      if (!isWanted || isStored || useTooltipStore.getState().shownThisSession) return;
      useTooltipStore.setState({ shownThisSession: true });
      setOpen(true);
    });
    return () => {
      isWanted = false;
    };
  }, [enabled]);

  const visible = isOpen && !isDismissed;
  useEffect(() => {
    if (!visible) return;
    countVisible(1);
    return () => countVisible(-1);
  }, [visible]);
  const dismiss = useCallback(() => {
    setOpen(false);
    dismissVocariFeatureTooltip();
  }, []);
  return { visible, dismiss };
}

/** The tooltip has yet to be seen, or is being looked at. */
export const isOnboardingPending = ({ dismissed, shownThisSession, visibleCount }: TooltipState): boolean =>
  !dismissed && !(shownThisSession && visibleCount === 0);

export function useIsVocariOnboardingPending(): boolean {
  const isUnread = useTooltipStore(({ dismissed }) => dismissed === undefined);
  useEffect(() => {
    if (isUnread) void readDismissed();
  }, [isUnread]);
  return useTooltipStore(isOnboardingPending);
}
