import { Image, type StyleProp, StyleSheet, type TextStyle, View, type ViewStyle } from 'react-native';
import closeX from '@/assets/icons/closeX.png';
import { useTranslate } from '@/i18n/LocaleProvider';
import { A11yView } from './A11yView';
import { colors } from './colors';
import { Touchable } from './Touchable';
import { Typography, type TypographyProps } from './Typography';
import type { AppTheme } from './theme';

export interface PillProps<V> extends Omit<TypographyProps, 'style' | 'onPress' | 'appTheme' | 'ref'> {
  readonly value?: V;
  readonly selected?: boolean;
  /** A lower chip with a cross, for a filter that can be taken away. */
  readonly removable?: boolean;
  readonly onPress?: (value: V) => void;
  /** Dark unless told otherwise, whatever the screen. */
  readonly appTheme?: AppTheme | '';
  readonly style?: StyleProp<ViewStyle>;
  readonly labelStyle?: TypographyProps['style'];
}

const CREAM = '#fefbef';
const shape: ViewStyle = { overflow: 'hidden', minHeight: 36, borderRadius: 18 };
const pillWrap: ViewStyle = { ...shape, margin: 5 };
const pill: ViewStyle = {
  ...shape,
  borderWidth: 1,
  borderColor: colors.black4,
  alignItems: 'center',
  justifyContent: 'center',
  // The label keeps clear of the round ends, and two lines of it of the border.
  paddingHorizontal: 10,
  paddingVertical: 4,
};
const filled = (color: string): ViewStyle => ({ ...pill, backgroundColor: color, borderColor: color });
// A word too long for the pill is broken rather than cut off.
const pillText: TextStyle = { textAlign: 'center', maxWidth: '100%' };
const removablePill: ViewStyle = {
  flexDirection: 'row',
  alignItems: 'center',
  minHeight: 28,
  paddingHorizontal: 0,
  paddingVertical: 0,
};
/** As low as the chip in it, whose round ends it would cut off otherwise. */
const removableWrap: ViewStyle = { ...pillWrap, minHeight: 28 };
const removableText: TextStyle = { ...pillText, paddingVertical: 4, marginStart: 13, flexShrink: 1 };

const LOOKS = {
  dark: {
    plain: { box: pill, label: { ...pillText, color: colors.white1 } },
    selected: { box: filled(colors.white1), label: { ...pillText, color: colors.black1 } },
    removable: { ...removableText, color: CREAM },
  },
  light: {
    plain: { box: { ...pill, borderColor: colors.gray1 }, label: { ...pillText, color: colors.black1 } },
    selected: { box: filled(colors.black1), label: { ...pillText, color: colors.white1 } },
    removable: { ...removableText, color: colors.black1 },
  },
} as const;

const doNothing = () => {};
const isText = (part: unknown) => typeof part === 'string';

export function Pill<V = unknown>({
  value,
  selected = false,
  removable = false,
  onPress = doNothing,
  appTheme = '',
  style,
  labelStyle,
  ...props
}: PillProps<V>) {
  const t = useTranslate();
  const theme = appTheme === 'light' ? 'light' : 'dark';
  const look = LOOKS[theme];
  const { box, label } = look[selected ? 'selected' : 'plain'];
  const press = {
    accessible: true,
    accessibilityState: { selected },
    onPress: () => onPress(value as V),
    testID: `Pill_${value}`,
  };
  return (
    <View style={[removable ? removableWrap : pillWrap, style]} testID="Pill">
      {selected && <A11yView testID="SELECTED" />}
      {removable ? (
        // To a screen reader the cross alone is a button: one within another can't be told apart.
        <Touchable
          {...press}
          accessible={false}
          accessibilityRole="none"
          focusable={false}
          style={[box, removablePill]}
        >
          <Typography type="body4" {...props} style={[look.removable, selected && label, labelStyle]} />
          <Touchable
            accessibilityLabel={[t('a11y.content.remove'), props.children].filter(isText).join(', ')}
            hitSlop={10}
            onPress={press.onPress}
            testID="Pill_Remove"
          >
            <Image
              source={closeX}
              style={styles.cross}
              tintColor={(theme === 'light') === selected ? CREAM : colors.black4}
            />
          </Touchable>
        </Touchable>
      ) : (
        <Touchable {...press} style={styles.fill}>
          <View style={[box, styles.fill]}>
            <Typography
              android_hyphenationFrequency="normal" // else Android passes over the places where long words may part
              type="body2"
              weight="600"
              {...props}
              style={[label, labelStyle]}
            />
          </View>
        </Touchable>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flexGrow: 1 },
  cross: { width: 8, height: 8, marginStart: 8, marginEnd: 13, opacity: 0.5 },
});
