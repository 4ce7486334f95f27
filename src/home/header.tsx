/*
 * Draws home's top row, the logo at the leading side and the settings button at the trailing one,
 * from the same gutter and button size that headerBand.ts reckons the free band with, so a change
 * of the margins or the button's width here must be made there too.
 */
import { StyleSheet, View } from 'react-native';
import { NavigationService } from '@/core/navigation/NavigationService';
import { useTranslate } from '@/i18n/LocaleProvider';
import { GearIcon } from '@/ui/icons';
import { Touchable } from '@/ui/Touchable';
import { VykHeaderLogo } from '@/ui/VykHeaderLogo';
import { HOME_HEADER_GUTTER, HOME_HEADER_ICON_SIZE, HOME_HEADER_SETTINGS_TARGET } from './headerBand';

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

/**
 * Widens the touch area by 10 on each side without taking room in the row.
 */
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
