import { useRoute } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { isLoginUnderWay } from '@/account/flows/loginOverlay';
import { MIN_PASSWORD_LENGTH } from '@/account/onboarding/credentialChecks';
import { useUserStore } from '@/account/stores/user';
import { homeEntryTiming } from '@/analytics/timing/homeEntryTiming';
import onboardingPasswordHidden from '@/assets/icons/onboardingPasswordHidden.png';
import onboardingPasswordVisible from '@/assets/icons/onboardingPasswordVisible.png';
import { NavigationService } from '@/core/navigation/NavigationService';
import type { SignInScreenParams } from '@/core/navigation/routes';
import { useTranslate } from '@/i18n/LocaleProvider';
import { keyboard } from '@/platform/keyboard';
import { Link } from '@/ui/form/Link';
import { OnBoardingField } from '@/ui/form/OnBoardingField';
import { Typography } from '@/ui/Typography';
import { EntryScreen, SubmitButton } from './EntryScreen';
import { LoginError } from './LoginError';

export function SignInPasswordScreen() {
  const t = useTranslate();
  const { navigateBackAfterSignIn } = (useRoute().params ?? {}) as SignInScreenParams;
  const email = useUserStore((state) => state.email);
  const [password, setPassword] = useState('');
  const [isHidden, setIsHidden] = useState(true);

  useEffect(() => {
    if (!email) NavigationService.goBack();
  }, [email]);
  if (!email) return null;

  // The service judges the password: the keyboard's "send" is not held back by the length that the button asks for.
  const signIn = () => {
    keyboard.dismiss();
    if (isLoginUnderWay()) return;
    const timingAttemptId = homeEntryTiming.startLogin('email');
    void useUserStore.getState().doSignIn('email', { email, password, navigateBackAfterSignIn, timingAttemptId });
  };

  return (
    <EntryScreen
      testID="SignInScreen"
      title={t('signIn.welcomeBack')}
      foot={
        <Link testID="Cancel" onPress={NavigationService.goBack}>
          {t('common.cancel')}
        </Link>
      }
    >
      <View testID="Intro" style={styles.intro}>
        <Typography type="body4" textAlign="center">
          {t('signIn.email.address')}
        </Typography>
        <Typography type="body3" weight="regular" textAlign="center" testID="IntroEmail">
          {email}
        </Typography>
      </View>
      <LoginError of={['email_sign_in']} />
      <OnBoardingField
        testID="Password"
        label={t('signIn.password')}
        autoFocus
        autoCapitalize="none"
        autoComplete="current-password"
        textContentType="password"
        secureTextEntry={isHidden}
        icon={isHidden ? onboardingPasswordHidden : onboardingPasswordVisible}
        onPress={() => setIsHidden(!isHidden)}
        value={password}
        onChangeText={setPassword}
        onSubmitEditing={signIn}
      />
      <SubmitButton isEnabled={password.length >= MIN_PASSWORD_LENGTH} onPress={signIn} />
      <Link testID="ForgotPassword" onPress={() => NavigationService.navigate('ForgotPasswordScreen')}>
        {t('signIn.forgotPassword.question')}
      </Link>
    </EntryScreen>
  );
}

const styles = StyleSheet.create({
  intro: { marginBottom: 20, gap: 4 },
});
