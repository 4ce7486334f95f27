import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { createPasswordResetRequest } from '@/account/auth/client';
import { useUserStore } from '@/account/stores/user';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { NavigationService } from '@/core/navigation/NavigationService';
import { useTranslate } from '@/i18n/LocaleProvider';
import { links } from '@/platform/links';
import { Button } from '@/ui/Button';
import { Link } from '@/ui/form/Link';
import { LoadingIndicator } from '@/ui/form/LoadingIndicator';
import { OnBoardingHeader } from '@/ui/form/OnBoardingHeader';
import { ScreenTemplate } from '@/ui/ScreenTemplate';
import { EntryColumn } from './EntryColumn';
import { TextWithAddress } from './TextWithAddress';

const SUPPORT = 'mailto:support@vyk.example';

const report = (error: unknown, method: string) =>
  ErrorTracker.logError('ForgotPassword', error, { method: `ForgotPassword::${method}` });

export function ForgotPassword() {
  const t = useTranslate();
  const email = useUserStore((state) => state.email);
  const [isSubmitting, setIsSubmitting] = useState(false);
  if (!email) return null;

  const submit = async () => {
    setIsSubmitting(true);
    try {
      await createPasswordResetRequest(email);
      NavigationService.replace('ForgotPasswordSuccessScreen');
    } catch (error) {
      report(error, 'onPressSubmit');
    }
    setIsSubmitting(false);
  };

  return (
    <ScreenTemplate testID="ForgotPasswordScreen" forceSafeArea>
      <EntryColumn>
        <OnBoardingHeader>
          <OnBoardingHeader.Title testID="Title">{t('signIn.forgotPassword.question')}</OnBoardingHeader.Title>
        </OnBoardingHeader>
        <TextWithAddress testID="Intro" text={t('signIn.forgotPassword.subtitle')} address={email} />
        {isSubmitting ? (
          <LoadingIndicator hideLabel style={styles.loading} />
        ) : (
          <Button
            testID="Next"
            block
            blue
            text={t('common.submit')}
            accessibilityLabel={t('common.submit')}
            onPress={() => void submit()}
          />
        )}
        <Link testID="Help" onPress={() => void links.open(SUPPORT).catch((error) => report(error, 'help'))}>
          {t('signIn.forgotPassword.forHelp')}
        </Link>
        <View style={styles.space} />
        <Link testID="Cancel" onPress={() => NavigationService.navigate('SignInScreen')}>
          {t('common.cancel')}
        </Link>
      </EntryColumn>
    </ScreenTemplate>
  );
}

// As high as the button, so that nothing moves when it comes back.
const styles = StyleSheet.create({ loading: { flexGrow: 0, minHeight: 40 }, space: { flex: 1 } });
