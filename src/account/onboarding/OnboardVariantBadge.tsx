/*
 * Shows a caption with the onboarding variant and the experiment environment, and nothing in
 * production builds. It resolves the flag live on each render and does not read the variant frozen
 * in the workflow store.
 */
import { GROWTHBOOK_CLIENT_KEY_STAGING, resolveGrowthbookClientKey, useTypedGrowthBook } from '@/analytics/experiments';
import { GROWTHBOOK_FLAGS } from '@/core/constants';
import { resolveOnboardWorkflow } from '@/core/onboarding';
import { Typography } from '@/ui/Typography';

/** Tells testers which road through onboarding they are on. */
export function OnboardVariantBadge() {
  // Must stay above the early return, since hooks have to run in the same order on each render.
  const experiments = useTypedGrowthBook();
  if (__PROD__) return null;
  const variant = experiments.ready
    ? resolveOnboardWorkflow(experiments.getFeatureValue(GROWTHBOOK_FLAGS.ONBOARD_WORKFLOW_TEST, '')).variant
    : 'loading…';
  const environment = resolveGrowthbookClientKey() === GROWTHBOOK_CLIENT_KEY_STAGING ? 'staging' : 'prod';
  const text = `onboard variant: ${variant} (${environment})`;
  return (
    <Typography type="caption" testID="Onboard_Variant_Badge">
      {text}
    </Typography>
  );
}
