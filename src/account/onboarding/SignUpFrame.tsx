/*
 * Wraps a sign-up form in the common entry screen: title, intro with the address, the caller's
 * fields, the error of one flow, the submit button and a cancel link at the foot. It holds no
 * state; the caller decides when the form is ready and what submitting and cancelling do.
 */
import type { ReactNode } from 'react';
import { EntryScreen, SubmitButton } from '@/account/screens/EntryScreen';
import { LoginError } from '@/account/screens/LoginError';
import { TextWithAddress } from '@/account/screens/TextWithAddress';
import { useTranslate } from '@/i18n/LocaleProvider';
import { Link } from '@/ui/form/Link';

interface Props {
  readonly testID: string;
  readonly address: string | null | undefined;
  readonly isAvoidingKeyboard?: boolean;
  /** The flow whose failure is told here. */
  readonly errorOf: string;
  /**
   * Enables the button only. A field's return key can reach the caller's submit handler without
   * it, so that handler has to check readiness itself.
   */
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
    <EntryScreen
      testID={testID}
      accessible={false}
      title={t('signUp.title')}
      isAvoidingKeyboard={isAvoidingKeyboard}
      foot={
        <Link testID="Cancel" onPress={onCancel}>
          {t('common.cancel')}
        </Link>
      }
    >
      <TextWithAddress testID="Intro" text={t('signUp.intro')} address={address} />
      {children}
      <LoginError of={[errorOf]} />
      <SubmitButton isEnabled={isReady} onPress={onSubmit} />
    </EntryScreen>
  );
}
