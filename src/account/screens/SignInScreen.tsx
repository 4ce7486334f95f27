import { useNavigation, useRoute } from '@react-navigation/native';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { lookUp } from '@/account/auth/client';
import { emailValidation } from '@/account/onboarding/credentialChecks';
import { SignInLink } from '@/account/onboarding/SignInLink';
import { GoogleSocialSignIn } from '@/account/onboarding/SocialSignIn';
import { useUserStore } from '@/account/stores/user';
import { STORAGE_ACCEPTED_RECOMMENDATIONS } from '@/core/constants';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { NavigationService } from '@/core/navigation/NavigationService';
import type { SignInScreenParams } from '@/core/navigation/routes';
import { ONBOARD_WORKFLOW_VARIANT, useOnboardWorkflowStore } from '@/core/onboarding';
import { useTranslate } from '@/i18n/LocaleProvider';
import { keyboard } from '@/platform/keyboard';
import { keyValue } from '@/platform/keyValue';
import { colors } from '@/ui/colors';
import { PaddedInput } from '@/ui/form/PaddedInput';
import { Typography } from '@/ui/Typography';
import { EntryScreen, SubmitButton } from './EntryScreen';
import { LoginError } from './LoginError';
import { SignInTosPp } from './SignInTosPp';

const EXAMPLE_ADDRESS = 'name@vyk.example';

async function saveConsent(isGiven: boolean): Promise<void> {
  try {
    await keyValue.set(STORAGE_ACCEPTED_RECOMMENDATIONS, String(isGiven));
  } catch (error) {
    ErrorTracker.logError('SignInScreen', error, { screen: 'SignInScreen', action: 'saveRecommendations' });
  }
}

/** Looks the address up and leads to its password, or to a new account. */
function useAddressCheck(navigateBackAfterSignIn: unknown) {
  const [hasError, setHasError] = useState(false);
  const [isLookingUp, setIsLookingUp] = useState(false);
  const navigation = useNavigation();
  /** The look-up in flight. Another address supersedes it, and its answer is then stale. */
  const running = useRef<object>(undefined);

  const goOn = async (email: string, isConsentGiven: boolean, isStale: () => boolean): Promise<boolean> => {
    if (!emailValidation(email)) return false;
    try {
      const account = await lookUp(email);
      if (isStale()) return true;
      const user = useUserStore.getState();
      user.setLookup(account);
      // The next page tells of its own failures alone.
      user.clearLoginError();
      await saveConsent(isConsentGiven);
      if (isStale()) return true;
      if (account.hasAccount) NavigationService.navigateToSignInPassword({ navigateBackAfterSignIn });
      else NavigationService.navigateToSignUp({ navigateBackAfterSignIn });
      return true;
    } catch (error) {
      if (isStale()) return true;
      ErrorTracker.logError('SignInScreen', error, { screen: 'SignInScreen', action: 'lookUp' });
      return false;
    }
  };

  const verifyEmail = async (email: string, isConsentGiven: boolean) => {
    keyboard.dismiss();
    if (!email || running.current) return;
    const own = {};
    running.current = own;
    setIsLookingUp(true);
    const isStale = () => running.current !== own || !navigation.isFocused();
    const hasFailed = !(await goOn(email, isConsentGiven, isStale));
    if (running.current === own) end(hasFailed);
  };
  const end = (hasFailed: boolean) => {
    running.current = undefined;
    setIsLookingUp(false);
    setHasError(hasFailed);
  };
  return { hasError, startAnew: () => end(false), isLookingUp, verifyEmail };
}

export function SignInScreen() {
  const t = useTranslate();
  const { navigateBackAfterSignIn } = (useRoute().params ?? {}) as SignInScreenParams;
  const isSignInRequired = useOnboardWorkflowStore(
    ({ variant }) => variant === ONBOARD_WORKFLOW_VARIANT.EARLIER_AUTH_REQUIRED,
  );
  const { hasError, startAnew, isLookingUp, verifyEmail } = useAddressCheck(navigateBackAfterSignIn);
  const [email, setEmail] = useState('');
  const [isConsentGiven, setIsConsentGiven] = useState(true);
  const verify = () => void verifyEmail(email, isConsentGiven);
  // What went wrong the last time is over.
  useEffect(() => useUserStore.getState().clearLoginError(), []);

  return (
    <EntryScreen
      testID="AuthScreen"
      title={t('signIn.title')}
      foot={!isSignInRequired && <SignInLink unauthenticated />}
    >
      <Typography type="body3" textAlign="center" style={styles.intro} testID="Intro">
        {t('signIn.intro')}
      </Typography>
      <LoginError of={['google', 'apple']} />
      <GoogleSocialSignIn
        navigateBackAfterSignIn={navigateBackAfterSignIn}
        // Nobody has said yes by leaving the box as it was; a no also ends an earlier person's yes.
        onOpen={isConsentGiven ? undefined : () => void saveConsent(false)}
      />
      <Typography type="body4" textAlign="center" style={styles.separator} testID="OrEmail">
        {t('signIn.orUseEmail')}
      </Typography>
      <Typography
        type="body4"
        textAlign="center"
        color={hasError ? colors.red1 : undefined}
        style={styles.label}
        testID={hasError ? 'EmailLabelError' : 'EmailLabel'}
      >
        {t(hasError ? 'signIn.email.validationError' : 'signIn.email.address')}
      </Typography>
      <PaddedInput
        testID="EmailInput"
        accessibilityLabel={t('signIn.email.address')}
        error={hasError}
        value={email}
        placeholder={EXAMPLE_ADDRESS}
        keyboardType="email-address"
        autoComplete="email"
        textContentType="emailAddress"
        autoCapitalize="none"
        returnKeyType="next"
        onChangeText={(text) => {
          setEmail(text.toLowerCase());
          startAnew();
        }}
        onSubmitEditing={verify}
      />
      <View style={styles.next}>
        <SubmitButton isLoading={isLookingUp} isEnabled={!isLookingUp && emailValidation(email)} onPress={verify} />
      </View>
      <SignInTosPp isChecked={isConsentGiven} onToggleAcceptRecommendations={setIsConsentGiven} />
    </EntryScreen>
  );
}

const styles = StyleSheet.create({
  intro: { marginBottom: 20 },
  separator: { marginVertical: 20 },
  label: { marginBottom: 5 },
  next: { marginTop: 20 },
});
