import { GROWTHBOOK_DEFAULT_FLAGS } from '@/core/constants';

export interface ExperimentFlags {
  readonly updatePopupDisplayed: boolean;
  readonly newFeatBadgeEnabled: boolean;
  readonly homeRibbonsTest: string;
}

// not built yet: the flags as the experiments client has them now.
export const useGrowthbookFlags = (): { readonly flags: ExperimentFlags; readonly ready: boolean } => NOT_READY;

const NOT_READY = { flags: GROWTHBOOK_DEFAULT_FLAGS, ready: false };
