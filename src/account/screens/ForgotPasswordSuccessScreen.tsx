import { useUserStore } from '@/account/stores/user';
import { NavigationService } from '@/core/navigation/NavigationService';
import { useTranslate } from '@/i18n/LocaleProvider';
import { EntryScreen, SubmitButton } from './EntryScreen';
import { TextWithAddress } from './TextWithAddress';

export function ForgotPasswordSuccess() {
  const t = useTranslate();
  const email = useUserStore((state) => state.email);
  return (
    <EntryScreen testID="ForgotPasswordSuccessScreen" title={t('signIn.forgotPassword.successTitle')}>
      <TextWithAddress testID="IntroEmail" text={t('signIn.forgotPassword.successDesc')} address={email} />
      <SubmitButton
        testID="BackToSignIn"
        label={t('signIn.backToSignIn')}
        onPress={() => NavigationService.navigateToSignIn()}
      />
    </EntryScreen>
  );
}
