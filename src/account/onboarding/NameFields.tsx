/*
 * Renders the first and last name inputs as a controlled pair and supplies the checks that go with
 * them. The text lives with the caller, and each edit reports just the field that changed. The
 * return key leads from the first name to the last, then to the field in next, or to onSubmit
 * where there is none.
 */
import { type RefObject, useRef } from 'react';
import type { TextInput } from 'react-native';
import { useTranslate } from '@/i18n/LocaleProvider';
import { OnBoardingField } from '@/ui/form/OnBoardingField';

export interface Names {
  readonly firstName: string;
  readonly lastName: string;
}

/**
 * Gives a copy and leaves spaces inside a name alone. It is meant for the moment of submitting:
 * trimming during typing would swallow the space before a second word.
 */
export const trimmed = ({ firstName, lastName }: Names): Names => ({
  firstName: firstName.trim(),
  lastName: lastName.trim(),
});

/**
 * Judges the trimmed names, so a name of spaces alone counts as missing.
 */
export const areNamesThere = (names: Names): boolean => {
  const { firstName, lastName } = trimmed(names);
  return firstName !== '' && lastName !== '';
};

interface Props {
  readonly names: Names;
  /**
   * Carries one of the two names, so the caller must merge it into what it holds.
   */
  readonly onChange: (change: Partial<Names>) => void;
  /** The field after the names; without one, the last name's "send" submits. */
  readonly next?: RefObject<TextInput | null>;
  readonly onSubmit?: () => void;
  readonly onFocusChange?: (isFocused: boolean) => void;
}

export function NameFields({ names, onChange, next, onSubmit, onFocusChange }: Props) {
  const t = useTranslate();
  const lastName = useRef<TextInput>(null);
  const focus = { onFocus: () => onFocusChange?.(true), onBlur: () => onFocusChange?.(false) };
  return (
    <>
      <OnBoardingField
        testID="FirstName"
        label={t('signUp.firstName')}
        autoCorrect={false}
        autoComplete="given-name"
        returnKeyType="next"
        submitBehavior="submit"
        value={names.firstName}
        onChangeText={(firstName) => onChange({ firstName })}
        onSubmitEditing={() => lastName.current?.focus()}
        {...focus}
      />
      <OnBoardingField
        testID="LastName"
        label={t('signUp.lastName')}
        onRef={lastName}
        autoCorrect={false}
        autoComplete="family-name"
        returnKeyType={next ? 'next' : 'send'}
        submitBehavior="submit"
        value={names.lastName}
        onChangeText={(text) => onChange({ lastName: text })}
        onSubmitEditing={() => (next ? next.current?.focus() : onSubmit?.())}
        {...focus}
      />
    </>
  );
}
