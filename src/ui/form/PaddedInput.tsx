import { type ReactNode, type Ref, useState } from 'react';
import { Image, type ImageSourcePropType, StyleSheet, type TextInput, TouchableOpacity, View } from 'react-native';
import { useTranslate } from '@/i18n/LocaleProvider';
import { press } from '@/platform/press';
import { appStyles } from '../appStyles';
import { colors } from '../colors';
import { useRouteAppTheme } from '../theme';
import { Input, type InputProps } from './Input';

export interface PaddedInputProps extends Omit<InputProps, 'ref' | 'referenceHandler' | 'onPress'> {
  readonly error?: boolean;
  readonly onRef?: Ref<TextInput>;
  /** The picture of a button at the field's end, and what it does. */
  readonly icon?: ImageSourcePropType;
  readonly onPress?: () => void;
  readonly children?: ReactNode;
}

/** The free room around a button at a field's end. A finger may land in it, too. */
export const FIELD_BUTTON_ROOM = 10;

/** A text input in its box. */
export function PaddedInput({
  onFocus,
  onBlur,
  error,
  style,
  children,
  onRef,
  testID,
  icon,
  onPress,
  ...props
}: PaddedInputProps) {
  const t = useTranslate();
  const isLight = useRouteAppTheme() === 'light';
  const [selected, setSelected] = useState(false);
  return (
    <View
      style={[
        appStyles.paddedInputView,
        styles.box,
        isLight && styles.light,
        selected && styles.selected,
        error && styles.error,
      ]}
      testID={testID}
    >
      <Input
        placeholderTextColor={colors.gray4}
        {...props}
        aria-invalid={error || undefined}
        accessibilityState={{ selected }}
        ref={onRef}
        style={[isLight ? appStyles.paddedInputLightMode : appStyles.paddedInput, styles.input, style]}
        onFocus={(event) => {
          setSelected(true);
          onFocus?.(event);
        }}
        onBlur={(event) => {
          setSelected(false);
          onBlur?.(event);
        }}
        testID={`${testID}>Input`}
      />
      {icon !== undefined && (
        <TouchableOpacity
          accessibilityLabel={t('a11y.common.togglePasswordVisibility')}
          accessibilityRole="button"
          onPress={onPress}
          {...press.reach(FIELD_BUTTON_ROOM)}
          style={styles.eye}
          testID={`${testID}>EyeIcon`}
        >
          <Image source={icon} />
        </TouchableOpacity>
      )}
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  box: { borderWidth: 1, borderColor: colors.transparent },
  // As high as its box, so that a finger can't miss it. The box shows the focus, so the input need not.
  input: { alignSelf: 'stretch', flexShrink: 1, outlineStyle: 'solid', outlineWidth: 0 },
  eye: { marginEnd: FIELD_BUTTON_ROOM },
  light: { backgroundColor: colors.white3 },
  selected: { borderColor: colors.gray1 },
  error: { borderColor: colors.red1 },
});
