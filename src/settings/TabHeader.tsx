/*
 * Draws a row with the logo at its start and a gear button at its end, which opens the settings
 * through `NavigationService`. The row keeps no state of its own; it takes only the button's
 * spoken label from the current translation.
 */
import { StyleSheet, View } from 'react-native';
import { NavigationService } from '@/core/navigation/NavigationService';
import { useTranslate } from '@/i18n/LocaleProvider';
import { GearIcon } from '@/ui/icons';
import { GUTTER_HORIZONTAL, ICON_SIZE, TOUCH_TARGET } from '@/ui/metrics';
import { Touchable } from '@/ui/Touchable';
import { VykHeaderLogo } from '@/ui/VykHeaderLogo';

/** The row at the top of a tab: the wordmark, and the way to the settings. */
export function TabHeader() {
  const t = useTranslate();
  return (
    <View style={styles.row}>
      <VykHeaderLogo size={ICON_SIZE} />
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
 * Widens the gear's touch area by 10 on each side without moving anything in the row. It is read
 * at render time, after the module has been evaluated, so it may stand below the component.
 */
const SETTINGS_REACH = 10;

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    justifyContent: 'space-between',
    alignItems: 'center',
    marginHorizontal: GUTTER_HORIZONTAL,
    marginVertical: 20,
  },
  settings: {
    minWidth: TOUCH_TARGET,
    minHeight: TOUCH_TARGET,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
