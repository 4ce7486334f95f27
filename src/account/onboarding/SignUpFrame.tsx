import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { EntryColumn } from '@/account/screens/EntryColumn';
import { LoginError } from '@/account/screens/LoginError';
import { TextWithAddress } from '@/account/screens/TextWithAddress';
import { useTranslate } from '@/i18n/LocaleProvider';
import { Button } from '@/ui/Button';
import { Link } from '@/ui/form/Link';
import { OnBoardingHeader } from '@/ui/form/OnBoardingHeader';
import { ScreenTemplate } from '@/ui/ScreenTemplate';

interface Props {
  readonly testID: string;
  readonly address: string | null | undefined;
  readonly isAvoidingKeyboard?: boolean;
  /** The flow whose failure is told here. */
  readonly errorOf: string;
  readonly isReady: boolean;
  readonly onSubmit: () => void;
  readonly onCancel: () => void;
  readonly children: ReactNode;
}

/** What the two forms of a new account have in common. */
export function SignUpFrame({
  testID,
  address,
  isAvoidingKeyboard,
  errorOf,
  isReady,
  onSubmit,
  onCancel,
  children,
}: Props) {
  const t = useTranslate();
  return (
    <ScreenTemplate
      testID={testID}
      accessible={false}
      forceSafeArea
      keyboardDismiss
      keyboardShouldPersistTaps="handled"
      contentContainerStyle={styles.content}
    >
      <EntryColumn isAvoidingKeyboard={isAvoidingKeyboard}>
        <OnBoardingHeader>
          <OnBoardingHeader.Title testID="Title">{t('signUp.title')}</OnBoardingHeader.Title>
        </OnBoardingHeader>
        <TextWithAddress testID="Intro" text={t('signUp.intro')} address={address} />
        {children}
        <LoginError of={[errorOf]} />
        <Button
          testID="Next"
          block
          blue
          text={t('common.continue')}
          accessibilityLabel={t('common.continue')}
          enabled={isReady}
          onPress={onSubmit}
        />
        <View style={styles.space} />
        <Link testID="Cancel" onPress={onCancel}>
          {t('common.cancel')}
        </Link>
      </EntryColumn>
    </ScreenTemplate>
  );
}

const styles = StyleSheet.create({ content: { flexGrow: 1 }, space: { flex: 1, minHeight: 20 } });
