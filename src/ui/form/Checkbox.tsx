/*
 * Draws a small box that is filled and ticked when checked. It keeps no state and handles no
 * press: the holder passes `isChecked` in.
 */
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { colors } from '../colors';
import { IconCheck } from '../icons';
import { ICON_SIZE } from '../metrics';
import { type AppTheme, useAppTheme } from '../theme';

interface Props {
  readonly isChecked: boolean;
  readonly testID?: string;
  readonly style?: StyleProp<ViewStyle>;
  readonly appTheme?: AppTheme;
}

/** The mark alone: whatever holds it takes the press and tells the state. */
export function Checkbox({ isChecked, testID, style, appTheme }: Props) {
  const setting = useAppTheme();
  // Matters on light only, where a checked box gets a border in its fill colour. On dark the
  // border is white in both states.
  const lightBorder = isChecked ? colors.debug : colors.black1_70p;
  // The caller's theme goes before the user's setting.
  const borderColor = (appTheme || setting) === 'light' ? lightBorder : colors.white1;
  // Applied after the caller's `style`, which can therefore change the border colour but not the
  // fill.
  const backgroundColor = isChecked ? colors.debug : colors.transparent;
  return (
    <View style={[styles.box, { borderColor }, style, { backgroundColor }]} testID={testID}>
      {isChecked && <IconCheck size={ICON_SIZE / 2} />}
    </View>
  );
}

const styles = StyleSheet.create({
  box: { width: 12, height: 12, borderWidth: 1, borderRadius: 2, alignItems: 'center', justifyContent: 'center' },
});
