import { StyleSheet, View } from 'react-native';
import { useUserStore } from '@/account/stores/user';
import { NavigationService } from '@/core/navigation/NavigationService';
import { useTranslate } from '@/i18n/LocaleProvider';
import { Button } from '@/ui/Button';
import { OnBoardingHeader } from '@/ui/form/OnBoardingHeader';
import { ScreenTemplate } from '@/ui/ScreenTemplate';
import { EntryColumn } from './EntryColumn';
import { TextWithAddress } from './TextWithAddress';

export function ForgotPasswordSuccess() {
  const t = useTranslate();
  const email = useUserStore((state) => state.email);
  return (
    <ScreenTemplate testID="ForgotPasswordSuccessScreen" forceSafeArea>
      <EntryColumn>
        <OnBoardingHeader>
          <OnBoardingHeader.Title testID="Title">{t('signIn.forgotPassword.successTitle')}</OnBoardingHeader.Title>
        </OnBoardingHeader>
        <TextWithAddress testID="IntroEmail" text={t('signIn.forgotPassword.successDesc')} address={email} />
        <Button
          testID="BackToSignIn"
          block
          blue
          text={t('signIn.backToSignIn')}
          accessibilityLabel={t('signIn.backToSignIn')}
          onPress={() => NavigationService.navigateToSignIn()}
        />
        <View style={styles.space} />
      </EntryColumn>
    </ScreenTemplate>
  );
}

const styles = StyleSheet.create({ space: { flex: 1 } });
