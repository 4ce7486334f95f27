/*
 * Collects names and a password for the email address already in the user store and starts the
 * email sign-up. Local state holds the input, and the return key walks from first name to last
 * name to password, where it calls register just as the button does. The strength mark inside the
 * password field is advice: readiness depends on the names and the password's length alone.
 */
import { useRoute } from '@react-navigation/native';
import { useEffect, useRef, useState } from 'react';
import { Image, StyleSheet, type TextInput } from 'react-native';
import { isLoginUnderWay } from '@/account/flows/loginOverlay';
import { useUserStore } from '@/account/stores/user';
import { Analytics } from '@/analytics/Analytics';
import onboardingPasswordHidden from '@/assets/icons/onboardingPasswordHidden.png';
import onboardingPasswordVisible from '@/assets/icons/onboardingPasswordVisible.png';
import { NavigationService } from '@/core/navigation/NavigationService';
import type { SignInScreenParams } from '@/core/navigation/routes';
import { useTranslate } from '@/i18n/LocaleProvider';
import { keyboard } from '@/platform/keyboard';
import { OnBoardingField } from '@/ui/form/OnBoardingField';
import { FIELD_BUTTON_ROOM } from '@/ui/form/PaddedInput';
import { Touchable } from '@/ui/Touchable';
import { MIN_PASSWORD_LENGTH } from './credentialChecks';
import { areNamesThere, NameFields, trimmed } from './NameFields';
import { SignUpFrame } from './SignUpFrame';
import { usePasswordStrength } from './usePasswordStrength';

interface PasswordToggleProps {
  readonly password: string;
  readonly isHidden: boolean;
  readonly onPress: () => void;
}

/** The eye that shows the password, with the mark of its strength. */
function PasswordToggle({ password, isHidden, onPress }: PasswordToggleProps) {
  const t = useTranslate();
  // Undefined while there is no mark to show; the eye is then drawn alone.
  const strength = usePasswordStrength(password);
  return (
    <Touchable
      testID="SignUp_TogglePassword"
      accessibilityLabel={t('a11y.common.togglePasswordVisibility')}
      onPress={onPress}
      hitSlop={FIELD_BUTTON_ROOM}
      style={styles.toggle}
    >
      {strength !== undefined && <Image source={strength} style={styles.mark} testID="SignUp_Strength" />}
      <Image source={isHidden ? onboardingPasswordHidden : onboardingPasswordVisible} style={styles.eye} />
    </Touchable>
  );
}

export function SignUp() {
  const t = useTranslate();
  const { navigateBackAfterSignIn } = (useRoute().params ?? {}) as SignInScreenParams;
  const email = useUserStore((state) => state.email);
  const [names, setNames] = useState({ firstName: '', lastName: '' });
  const [password, setPassword] = useState('');
  const [isHidden, setIsHidden] = useState(true);
  // Given to NameFields as next and to the password field as its ref, which is how the last name's
  // return key can move the focus here.
  const passwordField = useRef<TextInput>(null);
  // Counts the password as typed, spaces included. With 7 characters the return key reads "done",
  // with 8 it reads "send".
  const isPasswordLong = password.length >= MIN_PASSWORD_LENGTH;
  const isReady = areNamesThere(names) && isPasswordLong;

  // The void makes the effect return undefined, because React would take another return value for
  // a cleanup function. The effect stands before the early return so that the order of hooks stays
  // the same when the address is missing.
  useEffect(() => void Analytics.logEvent('sailthru_onboarding_create_account'), []);
  if (!email) return null;

  // The password's return key calls this even when the form is incomplete; the press then merely
  // closes the keyboard, which is why dismissing comes before the check.
  const register = () => {
    keyboard.dismiss();
    if (!isReady || isLoginUnderWay()) return;
    // Only the names are trimmed. The password goes out exactly as typed, since a space may be
    // part of it.
    const payload = { email, password, ...trimmed(names), navigateBackAfterSignIn };
    void useUserStore.getState().doSignUp('email', payload);
  };
  const cancel = () => {
    void Analytics.logEvent('sailthru_onboarding_cancel');
    NavigationService.goBack();
  };

  return (
    <SignUpFrame
      testID="SignUpScreen"
      address={email}
      errorOf="email_sign_up"
      isReady={isReady}
      onSubmit={register}
      onCancel={cancel}
    >
      <NameFields
        names={names}
        onChange={(change) => setNames((known) => ({ ...known, ...change }))}
        next={passwordField}
      />
      <OnBoardingField
        testID="Password"
        label={t('signUp.password')}
        onRef={passwordField}
        autoCorrect={false}
        autoCapitalize="none"
        autoComplete="new-password"
        textContentType="newPassword"
        secureTextEntry={isHidden}
        returnKeyType={isPasswordLong ? 'send' : 'done'}
        value={password}
        onChangeText={setPassword}
        onSubmitEditing={register}
      >
        <PasswordToggle password={password} isHidden={isHidden} onPress={() => setIsHidden(!isHidden)} />
      </OnBoardingField>
    </SignUpFrame>
  );
}

/**
 * The mark is positioned absolutely, so the eye does not shift when the mark appears.
 */
const styles = StyleSheet.create({
  toggle: { width: 30, height: 30, marginEnd: FIELD_BUTTON_ROOM },
  eye: { width: 30, height: 30 },
  mark: { position: 'absolute', width: 30, height: 30 },
});
