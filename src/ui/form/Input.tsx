import type { Ref } from 'react';
import { StyleSheet, TextInput, type TextInputProps } from 'react-native';
import { scaleText } from '@/platform/fonts';
import { layoutDirection } from '@/platform/layoutDirection';
import { appStyles } from '../appStyles';
import { colors } from '../colors';
import { MAX_FONT_SCALE } from '../Typography';
import { useRouteAppTheme } from '../theme';
import { useFontScale } from '../useFontScale';

export interface InputProps extends TextInputProps {
  readonly ref?: Ref<TextInput>;
  /** Used when no `ref` is given. */
  readonly referenceHandler?: Ref<TextInput>;
}

/** The text input in the colours of the screen. */
export function Input({ style, ref, referenceHandler, ...props }: InputProps) {
  const theme = useRouteAppTheme();
  const isLight = theme === 'light';
  const scale = Math.min(useFontScale(), MAX_FONT_SCALE);
  const inputStyle = StyleSheet.flatten([isLight ? appStyles.inputLightMode : appStyles.input, style]);
  return (
    <TextInput
      maxFontSizeMultiplier={MAX_FONT_SCALE}
      placeholderTextColor={isLight ? colors.gray2 : colors.white1}
      // A browser takes the direction from what was typed, and has none yet for the placeholder.
      {...(props.value === '' && { dir: layoutDirection.isRtl() ? 'rtl' : 'ltr' })}
      {...props}
      ref={ref ?? referenceHandler}
      style={scaleText(inputStyle, scale)}
      keyboardAppearance={theme}
    />
  );
}
