import { useMemo } from 'react';
import { useTypedFeatureIsOn, useTypedFeatureValue, useTypedGrowthBook } from '@/analytics/experiments';
import { GROWTHBOOK_DEFAULT_FLAGS, GROWTHBOOK_FLAGS, type GrowthbookFlags } from '@/core/constants';

export type ExperimentFlags = GrowthbookFlags;

/**
 * The experiment flags as the client has them now; `ready` once a service has told of them. The record changes only when
 * a flag does.
 */
export function useGrowthbookFlags(): { readonly flags: ExperimentFlags; readonly ready: boolean } {
  const client = useTypedGrowthBook();
  // After a failure the client is ready, too, and knows of none.
  const ready = client.ready && client.getPayload().features !== undefined;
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
