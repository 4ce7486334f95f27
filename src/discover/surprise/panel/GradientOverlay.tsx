import { LinearGradient } from 'expo-linear-gradient';
import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { colors } from '@/ui/colors';
import { fillParent } from '@/ui/fillParent';
import { useAppTheme } from '@/ui/theme';

const CLEAR_WHITE = '#FFFFFF00';
const CLEAR_BLACK = '#00000000';
const LIGHT = [CLEAR_WHITE, CLEAR_WHITE, CLEAR_WHITE] as const;
const DARK = [CLEAR_BLACK, CLEAR_BLACK, colors.black1] as const;
const STOPS = [0.1, 0.7, 1] as const;

/** Lets the lower end of a picture sink into a dark page. Without children it lies over its parent. */
export const GradientOverlay = ({ children }: { readonly children?: ReactNode }) => (
  <LinearGradient
    colors={useAppTheme() === 'light' ? LIGHT : DARK}
    locations={STOPS}
    style={children ? styles.fill : styles.over}
    pointerEvents={children ? 'auto' : 'none'}
  >
    {children}
  </LinearGradient>
);

const styles = StyleSheet.create({ fill: { flex: 1 }, over: { ...fillParent, zIndex: 2 } });
