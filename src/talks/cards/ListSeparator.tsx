/*
 * Draws a separator of hairline thickness in a colour that follows the route's theme.
 */
import { StyleSheet, View } from 'react-native';
import { colors } from '@/ui/colors';
import { useRouteAppTheme } from '@/ui/theme';

export function ListSeparator() {
  // A theme other than "light" gets the dark line.
  return <View style={[styles.line, useRouteAppTheme() === 'light' ? styles.light : styles.dark]} />;
}

const styles = StyleSheet.create({
  line: { height: StyleSheet.hairlineWidth },
  light: { backgroundColor: colors.white3 },
  dark: { backgroundColor: colors.black3 },
});
