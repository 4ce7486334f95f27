/*
 * Shows the first onboarding screen, with a button that starts onboarding and a link to the
 * sign-in. Either way out first freezes the experiment's variant in the workflow store, where
 * later steps such as the topics screen read it. The survey after an account deletion lies over
 * the same screen for as long as the user store asks for it.
 */
import { StyleSheet, View } from 'react-native';
import { useUserStore } from '@/account/stores/user';
import { Analytics } from '@/analytics/Analytics';
import { useTypedGrowthBook } from '@/analytics/experiments';
import { GROWTHBOOK_FLAGS } from '@/core/constants';
import { NavigationService } from '@/core/navigation/NavigationService';
import {
  getNextOnboardingRoute,
  ONBOARD_WORKFLOW_VARIANT,
  resolveOnboardWorkflow,
  useOnboardWorkflowStore,
} from '@/core/onboarding';
import { useTranslate } from '@/i18n/LocaleProvider';
import { Button } from '@/ui/Button';
import { OnBoardingHeader } from '@/ui/form/OnBoardingHeader';
import { Background } from '@/ui/navigation/Background';
import { ScreenTemplate } from '@/ui/ScreenTemplate';
import { Typography } from '@/ui/Typography';
import { VykHeaderLogo } from '@/ui/VykHeaderLogo';
import { DeletionSurvey } from './DeletionSurvey';
import { OnboardVariantBadge } from './OnboardVariantBadge';
import { SignInLink } from './SignInLink';

/**
 * The flexible gap pushes the badge and the sign-in link to the foot of the screen.
 */
const styles = StyleSheet.create({
  title: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'baseline', justifyContent: 'center' },
  content: { alignItems: 'center', gap: 24, paddingHorizontal: 20 },
  gap: { flex: 1 },
  badge: { alignItems: 'center', marginBottom: 10 },
});

/** The road through onboarding is chosen when the user sets off, and stays. */
function useFrozenVariant() {
  const experiments = useTypedGrowthBook();
  // Returns a function and not a variant, so the flag is evaluated at the press. Rendering the
  // screen freezes nothing, and flags that arrive while the user is still reading count.
  return () => {
    // A user who sets off before the flags are there gets the default variant and does not have to
    // wait.
    const variant = experiments.ready
      ? resolveOnboardWorkflow(experiments.getFeatureValue(GROWTHBOOK_FLAGS.ONBOARD_WORKFLOW_TEST, '')).variant
      : ONBOARD_WORKFLOW_VARIANT.DEFAULT;
    // Stored for the later screens and also returned, so that start can choose its route without
    // reading the store again.
    useOnboardWorkflowStore.getState().freeze(variant);
    return variant;
  };
}

export function Welcome() {
  const t = useTranslate();
  const freezeVariant = useFrozenVariant();
  // Turns a missing value into false, as the props below expect a boolean.
  const isSurveyShown = useUserStore((state) => Boolean(state.deleteMyAccountSurveyShow));

  const start = () => {
    void Analytics.logEvent('sailthru_onboarding_lets_go');
    // The variant is frozen while the arguments are evaluated, so the store already holds it when
    // the next screen mounts.
    NavigationService.navigate(getNextOnboardingRoute('welcome', freezeVariant(), { isAuthenticated: false }));
  };

  return (
    <ScreenTemplate testID="WelcomeScreen" forceSafeArea>
      <Background isBehind={isSurveyShown}>
        <OnBoardingHeader>
          <View accessible accessibilityLabel={t('welcome.a11y.title')} style={styles.title}>
            <Typography type="h5">{t('welcome.title')}</Typography>
            <VykHeaderLogo asText />
          </View>
        </OnBoardingHeader>
        <View style={styles.content}>
          <Typography type="h7" accessible={false} style={{ textAlign: 'center' }}>
            {t('topics.description')}
          </Typography>
          <Button
            block
            testID="Next"
            text={t('welcome.nextButton')}
            accessibilityLabel={t('welcome.a11y.nextButtonLabel')}
            accessibilityHint={t('welcome.a11y.nextButtonHint')}
            onPress={start}
          />
        </View>
        <View style={styles.gap} />
        <View style={styles.badge}>
          <OnboardVariantBadge />
        </View>
        <SignInLink onBeforeNavigate={freezeVariant} />
      </Background>
      <DeletionSurvey isVisible={isSurveyShown} onClose={() => useUserStore.getState().deletionSurveyShowSet(false)} />
    </ScreenTemplate>
  );
}
