/*
 * Shows the notification settings: a master switch, a card for each kind, and a bottom sheet that
 * leads to the system's settings. What the switches show and do comes from usePreferences, which
 * is handed the callback that opens the sheet. The sheet reports back when it has opened or
 * closed, and that state decides whether going back closes it. Its content measures itself and
 * passes the height up, from which the sheet's single resting height is worked out.
 * UserNotifications puts the same content on a page and also records that the banner has been
 * shown.
 */
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { ActivityIndicator, ScrollView, StyleSheet, View } from 'react-native';
import { rtlParagraph } from '@/i18n/bidi';
import { useTranslate } from '@/i18n/LocaleProvider';
import type { TextKey } from '@/i18n/textKeys';
import { layoutDirection } from '@/platform/layoutDirection';
import { links } from '@/platform/links';
import { AppVersion } from '@/settings/AppVersion';
import { BottomSheet, type BottomSheetHandle, HANDLE_HEIGHT } from '@/ui/BottomSheet/BottomSheet';
import { colors } from '@/ui/colors';
import { ToggleAnimated } from '@/ui/ListInner/ToggleAnimated';
import { GUTTER_HORIZONTAL, GUTTER_VERTICAL } from '@/ui/metrics';
import { useBackCloses } from '@/ui/navigation/useBackCloses';
import { ScreenTemplate } from '@/ui/ScreenTemplate';
import { Touchable } from '@/ui/Touchable';
import { Typography } from '@/ui/Typography';
import { useRouteAppTheme } from '@/ui/theme';
import { NotificationCard } from './Card';
import { useCleverTapState } from './state';
import { type Kind, statusOf, usePreferences } from './usePreferences';

/**
 * The shared start of the text keys. As a constant it keeps its literal type, so the keys built
 * from it in CARDS can be checked against TextKey.
 */
const TEXTS = 'notifications.notificationScreen';
interface Card {
  /**
   * Serves three ends: the index into preferences, the React key in the list, and the argument
   * that toggleCard gets.
   */
  readonly kind: Kind;
  /**
   * A key and not the words themselves: CARDS is built once when the module loads, while the
   * translation happens at each render in the language of that moment.
   */
  readonly label: TextKey;
  readonly title: TextKey;
  readonly description: TextKey;
  readonly testID: string;
}

/**
 * The order here is the order on the screen. The master switch takes its in-between thumb colour
 * when exactly one kind is on, which means "some but not all" only as long as there are two
 * entries.
 */
const CARDS = [
  {
    kind: 'newsUpdates',
    label: `${TEXTS}.appUpdates`,
    title: `${TEXTS}.newsAndUpdates`,
    description: `${TEXTS}.newsAndUpdatesDescription`,
    testID: 'Notifications_NewsUpdatesToggle',
  },
  {
    kind: 'personalizedRecs',
    label: `${TEXTS}.content`,
    title: `${TEXTS}.personalizedRecommendations`,
    description: `${TEXTS}.personalizedRecommendationsDescription`,
    testID: 'Notifications_PersonalizedRecsToggle',
  },
] as const satisfies readonly Card[];

/** Which notifications the user wants, as a whole and by kind. */
export function UserNotifications() {
  // Who has found the way here needs no invitation.
  useEffect(() => useCleverTapState.getState().setNotificationBannerShownOnce(true), []);
  return (
    <View style={styles.page} testID="Settings_UserNotifications">
      <NotificationPreferences />
    </View>
  );
}

/**
 * While the preferences load, the status text is empty and a spinner takes the master switch's
 * place, so no state is shown that might be contradicted a moment later.
 */
export function NotificationPreferences() {
  const t = useTranslate();
  const isLight = useRouteAppTheme() === 'light';
  const sheet = useRef<BottomSheetHandle>(null);
  // Follows what the sheet reports through onSnapPointChange and onClose; openSheet doesn't set
  // it.
  const [isSheetOpen, setSheetOpen] = useState(false);
  // Index 0 is the only entry of sheetHeights. The empty dependency list keeps the function the
  // same from render to render, and before the sheet is mounted a call does nothing.
  const openSheet = useCallback(() => sheet.current?.snapToIndex(0), []);
  useBackCloses(isSheetOpen, () => sheet.current?.close());
  // Stays 0 until the hint has been laid out for the first time; until then SHEET_HEIGHT acts as
  // the lower bound.
  const [hintHeight, setHintHeight] = useState(0);
  // The hint's height doesn't include the handle, so that is added: a hint of 300 gives 300 plus
  // HANDLE_HEIGHT, while a short one still gets 260. The memo hands the sheet a new array only
  // when the measured height changes. SHEET_HEIGHT is declared further down, which works because
  // it is read at render, after the whole module has run.
  const sheetHeights = useMemo(() => [Math.max(SHEET_HEIGHT, HANDLE_HEIGHT + hintHeight)], [hintHeight]);
  const { pushEnabled, osBlocked, isLoading, preferences, toggleAll, toggleCard } = usePreferences(openSheet);
  // Both the app's own switch and the system must allow notifications. Otherwise all the switches
  // show off and the cards are disabled, whatever is stored for each kind.
  const isActive = pushEnabled && !osBlocked;
  // Counts the stored choices, even while the system blocks them. With both kinds chosen and
  // osBlocked true it is 2, so the master switch has to test isActive as well.
  const count = CARDS.filter(({ kind }) => preferences[kind]).length;
  const background = isLight ? colors.gray[100] : colors.brand.secondary;
  const paragraph = (text: string) => rtlParagraph(text, layoutDirection.isRtl());
  return (
    <ScreenTemplate testID="Settings_NotificationPreferences">
      <ScrollView showsVerticalScrollIndicator={false} contentContainerStyle={styles.content}>
        <View style={styles.texts}>
          <Typography type="h3" weight="semibold" accessibilityRole="header">
            {t(`${TEXTS}.notifications`)}
          </Typography>
          <Typography type="body4" quiet>
            {paragraph(t(`${TEXTS}.notificationsDescription`))}
          </Typography>
        </View>
        <View style={styles.texts}>
          <View style={styles.row} testID="Notifications_AllRow">
            <View style={styles.label} testID="Notifications_AllLabelColumn">
              <Typography type="body2" weight="semibold">
                {t(`${TEXTS}.allNotifications`)}
              </Typography>
              <Typography type="body4" quiet>
                {isLoading ? '' : t(statusOf({ pushEnabled, osBlocked, preferences }))}
              </Typography>
            </View>
            <View testID="Notifications_AllToggleSlot">
              {isLoading ? (
                <ActivityIndicator />
              ) : (
                <ToggleAnimated
                  value={isActive && count > 0}
                  thumbColor={isActive && count === 1 ? colors.dark.tertiary : undefined}
                  onValueChange={(isOn) => void toggleAll(isOn)}
                  accessibilityLabel={t(`${TEXTS}.allNotifications`)}
                  testID="Notifications_AllToggle"
                />
              )}
            </View>
          </View>
          <Typography type="body4" quiet>
            {t(`${TEXTS}.toggleAllNotificationsDescription`)}
          </Typography>
        </View>
        <View style={styles.divider} />
        {CARDS.map(({ kind, label, title, description, testID }) => (
          <NotificationCard
            key={kind}
            label={t(label)}
            title={t(title)}
            description={t(description)}
            value={isActive && preferences[kind]}
            isLoading={isLoading}
            disabled={!isActive}
            onToggle={(isOn) => toggleCard(kind, isOn)}
            backgroundColor={background}
            toggleTestID={testID}
          />
        ))}
        <AppVersion showDivider={false} />
      </ScrollView>
      <BottomSheet
        ref={sheet}
        snapPoints={sheetHeights}
        onSnapPointChange={() => setSheetOpen(true)}
        onClose={() => setSheetOpen(false)}
        enableHapticFeedback={false}
        enableBackdrop={false}
        borderRadius={14}
        backgroundColor={background}
        handleStyle={styles.handle}
        sheetStyle={!isLight && styles.sheetBorder}
      >
        <SettingsHint onPress={() => sheet.current?.close()} onHeight={setHintHeight} />
      </BottomSheet>
    </ScreenTemplate>
  );
}

/** The app may not turn on what the system's settings forbid: it says where to go. */
function SettingsHint({
  onPress,
  onHeight,
}: {
  readonly onPress: () => void;
  /**
   * Gets the height of the content alone, without the sheet's handle.
   */
  readonly onHeight: (height: number) => void;
}) {
  const t = useTranslate();
  const isLight = useRouteAppTheme() === 'light';
  // The button inverts the theme: dark with light text on the light theme, and the other way round
  // on the dark one.
  const [ground, text] = isLight ? [colors.black1, colors.white1] : [colors.white1, colors.black1];
  const goToSettings = () => {
    // Not awaited, so the sheet begins to close at once and doesn't wait for the settings to open.
    void links.openSystemSettings();
    onPress();
  };
  // onLayout runs after the first layout and again when the size changes, for example with a
  // longer translation, so the sheet grows along with its text.
  return (
    <View style={styles.hint} onLayout={({ nativeEvent }) => onHeight(nativeEvent.layout.height)}>
      <Typography type="h5" weight="semibold">
        {t(`${TEXTS}.popup.title`)}
      </Typography>
      <Typography type="body3">{t(`${TEXTS}.popup.description`)}</Typography>
      <Touchable
        onPress={goToSettings}
        accessibilityLabel={t('a11y.user.openNotificationSettings')}
        style={[styles.button, { backgroundColor: ground }]}
        testID="NotificationPreference_GoToSettingsButton"
      >
        <Typography type="body2" weight="semibold" color={text} textAlign="center">
          {t(`${TEXTS}.popup.goToSettings`)}
        </Typography>
      </Touchable>
      <Typography type="body4" quiet>
        {t(`${TEXTS}.popup.instructions`)}
      </Typography>
    </View>
  );
}

/** Large or long texts take more. */
const SHEET_HEIGHT = 260;

/**
 * The label column takes the width that the switch leaves over, so a long status text wraps and
 * doesn't push the switch out of the row.
 */
const styles = StyleSheet.create({
  page: { flex: 1 },
  content: { paddingHorizontal: GUTTER_HORIZONTAL, paddingBottom: GUTTER_VERTICAL, gap: 20 },
  texts: { gap: 8 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  label: { flex: 1 },
  divider: { height: 1, backgroundColor: colors.light.tertiary },
  handle: { width: 75, backgroundColor: '#c4c4c4' },
  sheetBorder: { borderWidth: 1, borderBottomWidth: 0, borderColor: colors.light.tertiary },
  hint: { paddingHorizontal: GUTTER_HORIZONTAL, paddingBottom: GUTTER_VERTICAL, gap: 12 },
  button: { borderRadius: 6, paddingVertical: 12 },
});
