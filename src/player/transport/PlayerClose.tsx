import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { colors } from '@/ui/colors';
import type { AppTheme } from '@/ui/theme';

/** The place of one button at the end of a mini player. */
export const PlayerSquareControl = ({ children }: { readonly children: ReactNode }) => (
  <View style={styles.square}>{children}</View>
);

export const PlayerClose = ({ appTheme = 'dark' }: { readonly appTheme?: AppTheme }) => (
  <PlayerSquareControl>
    <Svg aria-hidden width={14} height={14} viewBox="0 0 14 14" fill="none">
      <Path
        d="M1 1l12 12M13 1L1 13"
        stroke={appTheme === 'dark' ? colors.white1 : colors.black1}
        strokeWidth={1.5}
        strokeLinecap="round"
      />
    </Svg>
  </PlayerSquareControl>
);

const styles = StyleSheet.create({
  square: { width: 50, height: '100%', alignItems: 'center', justifyContent: 'center' },
});
