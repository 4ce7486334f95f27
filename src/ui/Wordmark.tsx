import { StyleSheet, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { colors } from '@/ui/colors';
import { WORDMARK_PATH } from './wordmarkPath';

interface LogoProps {
  readonly width?: number;
  readonly height?: number;
  readonly color?: string;
}

export function IconVocariLogo({ width = 71, height = 12, color = colors.white1 }: LogoProps) {
  return (
    <Svg aria-hidden width={width} height={height} viewBox="0 0 71 12" fill="none">
      <Path d={WORDMARK_PATH} fill={color} />
    </Svg>
  );
}

/** Marks a talk that can be heard in other languages, over its picture. */
export function VykVocariBadge({ width = 70, height = 22 }: Omit<LogoProps, 'color'>) {
  return (
    <View aria-hidden importantForAccessibility="no-hide-descendants" style={styles.badge}>
      <View style={styles.shade} />
      <Svg aria-hidden width={width} height={height} viewBox="-8 -8 87 28" fill="none">
        <Path d={WORDMARK_PATH} fill={colors.white1} />
      </Svg>
    </View>
  );
}

const styles = StyleSheet.create({
  badge: { alignSelf: 'flex-start' },
  // White letters on a pale picture: a line along their middle, whose shadow reaches a little beyond them.
  shade: {
    position: 'absolute',
    zIndex: -1,
    top: '48%',
    left: '16%',
    right: '16%',
    height: 1,
    backgroundColor: 'rgba(17, 17, 17, 0.5)',
    boxShadow: '0 0 10px 7px rgba(17, 17, 17, 0.65)',
  },
});
