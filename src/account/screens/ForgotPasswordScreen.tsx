import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { createPasswordResetRequest } from '@/account/auth/client';
import { useUserStore } from '@/account/stores/user';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { NavigationService } from '@/core/navigation/NavigationService';
import { useTranslate } from '@/i18n/LocaleProvider';
import { links } from '@/platform/links';
import { Link } from '@/ui/form/Link';
import { LoadingIndicator } from '@/ui/form/LoadingIndicator';
import { EntryScreen, SubmitButton } from './EntryScreen';
import { TextWithAddress } from './TextWithAddress';

const SUPPORT = 'mailto:support@vyk.example';

const report = (error: unknown, method: string) =>
  ErrorTracker.logError('ForgotPassword', error, { method: `ForgotPassword::${method}` });

export function ForgotPassword() {
  const t = useTranslate();
  const email = useUserStore((state) => state.email);
  const navigation = useNavigation();
  const [isSubmitting, setIsSubmitting] = useState(false);
  if (!email) return null;

  const submit = async () => {
    setIsSubmitting(true);
    try {
      await createPasswordResetRequest(email);
      if (navigation.isFocused()) NavigationService.replace('ForgotPasswordSuccessScreen');
    } catch (error) {
      report(error, 'onPressSubmit');
    }
    setIsSubmitting(false);
  };

  return (
    <EntryScreen
      testID="ForgotPasswordScreen"
      title={t('signIn.forgotPassword.question')}
      foot={
        <Link testID="Cancel" onPress={() => NavigationService.navigate('SignInScreen')}>
          {t('common.cancel')}
        </Link>
      }
    >
      <TextWithAddress testID="Intro" text={t('signIn.forgotPassword.subtitle')} address={email} />
      {isSubmitting ? (
        <LoadingIndicator hideLabel style={styles.loading} />
      ) : (
        <SubmitButton label={t('common.submit')} onPress={() => void submit()} />
      )}
      <Link testID="Help" onPress={() => void links.open(SUPPORT).catch((error) => report(error, 'help'))}>
        {t('signIn.forgotPassword.forHelp')}
      </Link>
    </EntryScreen>
  );
}

// As high as the button, so that nothing moves when it comes back.
const styles = StyleSheet.create({ loading: { flexGrow: 0, minHeight: 40 } });
