import { useMemo } from 'react';
import { useTypedFeatureIsOn, useTypedFeatureValue, useTypedGrowthBook } from '@/analytics/experiments';
import { GROWTHBOOK_DEFAULT_FLAGS, GROWTHBOOK_FLAGS, type GrowthbookFlags } from '@/core/constants';

export type ExperimentFlags = GrowthbookFlags;

/** The experiment flags as the client has them now. The record changes only when a flag does. */
export function useGrowthbookFlags(): { readonly flags: ExperimentFlags; readonly ready: boolean } {
  const { ready } = useTypedGrowthBook();
  const updatePopupDisplayed = useTypedFeatureIsOn(GROWTHBOOK_FLAGS.DISPLAY_UPDATE_POP_UP);
  const homeRibbonsTest = useTypedFeatureValue(GROWTHBOOK_FLAGS.HOME_RIBBONS_TEST, '');
  const flags = useMemo(
    () => ({ ...GROWTHBOOK_DEFAULT_FLAGS, updatePopupDisplayed, homeRibbonsTest }),
    [updatePopupDisplayed, homeRibbonsTest],
  );
  return { flags, ready };
}

export const useNewFeatureBadge = (): { readonly showNewBadge: boolean } => ({
  showNewBadge: useGrowthbookFlags().flags.newFeatBadgeEnabled,
});
