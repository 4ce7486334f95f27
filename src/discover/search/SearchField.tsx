import { type Ref, useImperativeHandle, useRef, useState } from 'react';
import { Animated, Image, StyleSheet, type TextInput, useWindowDimensions, View } from 'react-native';
import closeX from '@/assets/icons/closeX.png';
import { useTranslate } from '@/i18n/LocaleProvider';
import { colors } from '@/ui/colors';
import { Input, type InputProps } from '@/ui/form/Input';
import { GUTTER_HORIZONTAL, INPUT_HEIGHT } from '@/ui/metrics';
import { Touchable } from '@/ui/Touchable';
import { Typography } from '@/ui/Typography';
import { type AppTheme, useRouteAppTheme } from '@/ui/theme';
import { SearchIcon } from '../icons';

export interface SearchFieldProps extends Omit<InputProps, 'value' | 'onChangeText' | 'style' | 'ref'> {
  readonly appTheme?: AppTheme;
  /** What the field begins with. */
  readonly defaultValue?: string;
  readonly onChangeText?: (text: string) => void;
  readonly onClear?: () => void;
  /** After the field has become narrower or wider. */
  readonly onAnimateFinish?: () => void;
  /** 1 while the field has the whole row, 0 while Cancel stands beside it. */
  readonly animatedValueReference?: Animated.Value;
  readonly ref?: Ref<TextInput>;
}

const SLIDE_MS = 250;
/** For Cancel, unless its word needs more. */
const CANCEL_ROOM = 100;
/** Else its word would leave a small phone no room for what is typed. */
const LARGEST_CANCEL = 1.4;

/** A text field that makes room for Cancel while somebody types in it. */
export function SearchField({
  appTheme,
  defaultValue = '',
  onChangeText,
  onClear,
  onAnimateFinish,
  animatedValueReference,
  ref,
  ...props
}: SearchFieldProps) {
  const t = useTranslate();
  const routeTheme = useRouteAppTheme();
  const isLight = (appTheme ?? routeTheme) === 'light';
  const [text, setText] = useState(defaultValue);
  const input = useRef<TextInput>(null);
  useImperativeHandle(ref, () => input.current as TextInput);

  const ownWidth = useRef(new Animated.Value(defaultValue ? 0 : 1)).current;
  const width = animatedValueReference ?? ownWidth;
  // Out of sight, Cancel is gone: nobody can reach it, and it makes nothing wider.
  const [hasCancel, setHasCancel] = useState(defaultValue !== '');
  const [cancelRoom, setCancelRoom] = useState(CANCEL_ROOM);
  const quietColor = isLight ? colors.gray2 : colors.gray1;
  const fullWidth = useWindowDimensions().width - 2 * GUTTER_HORIZONTAL;

  const slideTo = (value: 0 | 1) => {
    if (value === 0) setHasCancel(true);
    Animated.timing(width, { toValue: value, duration: SLIDE_MS, useNativeDriver: false }).start(({ finished }) => {
      if (!finished) return;
      if (value === 1) setHasCancel(false);
      onAnimateFinish?.();
    });
  };
  const change = (next: string) => {
    setText(next);
    onChangeText?.(next);
  };
  const clear = () => {
    input.current?.blur();
    change('');
    slideTo(1);
    onClear?.();
  };

  return (
    <View style={styles.form}>
      <Animated.View
        style={[
          styles.field,
          isLight ? styles.light : styles.dark,
          { width: width.interpolate({ inputRange: [0, 1], outputRange: [fullWidth - cancelRoom, fullWidth] }) },
        ]}
      >
        <SearchIcon size={16} colorLight={colors.gray2} colorDark={colors.gray1} appTheme={appTheme} />
        <Input
          placeholderTextColor={quietColor}
          returnKeyType="search"
          autoCorrect={false}
          {...props}
          ref={input}
          value={text}
          onChangeText={change}
          onFocus={(event) => {
            slideTo(0);
            props.onFocus?.(event);
          }}
          onBlur={(event) => {
            if (!text) slideTo(1);
            props.onBlur?.(event);
          }}
          style={styles.input}
        />
        {text !== '' && (
          <Touchable
            onPress={clear}
            accessibilityLabel={t('a11y.search.clear')}
            hitSlop={14}
            style={styles.clear}
            testID="SearchInput_Clear"
          >
            <Image source={closeX} style={styles.cross} tintColor={quietColor} />
          </Touchable>
        )}
      </Animated.View>
      {hasCancel && (
        <Touchable
          onPress={clear}
          onLayout={({ nativeEvent }) =>
            setCancelRoom(Math.max(CANCEL_ROOM, Math.ceil(nativeEvent.layout.width) + GUTTER_HORIZONTAL))
          }
          hitSlop={10}
          // Beside an empty field it is on its way out when a key reaches it, and would take the focus along.
          focusable={text !== ''}
          style={styles.cancel}
          testID="SearchInput_Cancel"
        >
          <Typography type="body1" numberOfLines={1} maxFontSizeMultiplier={LARGEST_CANCEL} appTheme={appTheme}>
            {t('common.cancel')}
          </Typography>
        </Touchable>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  form: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: INPUT_HEIGHT,
    marginBottom: 10,
    paddingStart: GUTTER_HORIZONTAL,
    overflow: 'hidden',
  },
  field: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: 10,
    marginEnd: GUTTER_HORIZONTAL,
    borderRadius: 10,
  },
  light: { backgroundColor: colors.white3 },
  dark: { backgroundColor: colors.black3 },
  // The caret shows who has the focus; a frame within the field would be cut off.
  input: { flex: 1, minWidth: 0, backgroundColor: colors.transparent, outlineStyle: 'solid', outlineWidth: 0 },
  clear: { padding: 4 },
  cross: { width: 10, height: 10 },
  cancel: { flexShrink: 0, marginStart: 'auto', marginEnd: GUTTER_HORIZONTAL },
});
