import type { ComponentProps } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Circle, Path } from 'react-native-svg';
import { NavigationService } from '@/core/navigation/NavigationService';
import { useTranslate } from '@/i18n/LocaleProvider';
import { colors } from '@/ui/colors';
import { ICON_SIZE, ICON_STROKE } from '@/ui/metrics';
import { Touchable } from '@/ui/Touchable';
import { useAppTheme } from '@/ui/theme';
import { VykHeaderLogo } from '@/ui/VykHeaderLogo';
import { HOME_HEADER_GUTTER, HOME_HEADER_ICON_SIZE, HOME_HEADER_SETTINGS_TARGET } from './headerBand';

const GEAR =
  'M10.16 4.63L10.47 2.37A9.75 9.75 0 0 1 13.53 2.37L13.84 4.63A7.6 7.6 0 0 1 15.91 5.49L17.73 4.11A9.75 9.75 0 0 1 19.89 6.27L18.51 8.09A7.6 7.6 0 0 1 19.37 10.16L21.63 10.47A9.75 9.75 0 0 1 21.63 13.53L19.37 13.84A7.6 7.6 0 0 1 18.51 15.91L19.89 17.73A9.75 9.75 0 0 1 17.73 19.89L15.91 18.51A7.6 7.6 0 0 1 13.84 19.37L13.53 21.63A9.75 9.75 0 0 1 10.47 21.63L10.16 19.37A7.6 7.6 0 0 1 8.09 18.51L6.27 19.89A9.75 9.75 0 0 1 4.11 17.73L5.49 15.91A7.6 7.6 0 0 1 4.63 13.84L2.37 13.53A9.75 9.75 0 0 1 2.37 10.47L4.63 10.16A7.6 7.6 0 0 1 5.49 8.09L4.11 6.27A9.75 9.75 0 0 1 6.27 4.11L8.09 5.49A7.6 7.6 0 0 1 10.16 4.63Z';

export function GearIcon({
  size = HOME_HEADER_ICON_SIZE,
  ...props
}: ComponentProps<typeof Svg> & { readonly size?: number }) {
  const stroke = {
    stroke: useAppTheme() === 'light' ? colors.black1 : colors.white1,
    strokeWidth: ICON_STROKE,
    strokeLinejoin: 'round',
  } as const;
  return (
    <Svg aria-hidden width={size} height={size} viewBox={`0 0 ${ICON_SIZE} ${ICON_SIZE}`} fill="none" {...props}>
      <Circle cx={12} cy={12} r={2.727} {...stroke} />
      <Path d={GEAR} {...stroke} />
    </Svg>
  );
}

/** The row at the top of home. */
export function HomeHeader() {
  const t = useTranslate();
  return (
    <View style={styles.row}>
      <VykHeaderLogo size={HOME_HEADER_ICON_SIZE} />
      <Touchable
        onPress={NavigationService.navigateToSettings}
        accessibilityLabel={t('settings.title')}
        hitSlop={SETTINGS_REACH}
        style={styles.settings}
        testID="MyProfilePageButton"
      >
        <GearIcon />
      </Touchable>
    </View>
  );
}

const SETTINGS_REACH = 10;

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    justifyContent: 'space-between',
    alignItems: 'center',
    marginHorizontal: HOME_HEADER_GUTTER,
    marginVertical: 20,
  },
  settings: {
    minWidth: HOME_HEADER_SETTINGS_TARGET,
    minHeight: HOME_HEADER_SETTINGS_TARGET,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
