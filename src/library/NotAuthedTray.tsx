/*
 * Slides a card with a sign-in button up from the bottom of its parent and lets the user put it
 * off. Whether it was put off is read from a store under dismissKey, while a local flag keeps the
 * card drawn for as long as it slides out. Dismissing raises the flag, writes the store, logs the
 * event and starts the slide together with a timer; the timer lowers the flag, and the card is
 * gone.
 */
import { useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import Reanimated, { Easing, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { Analytics } from '@/analytics/Analytics';
import { DEVICE_ORIENTATIONS } from '@/core/enums';
import { NavigationService } from '@/core/navigation/NavigationService';
import { breakableAfter } from '@/i18n/breakableAfter';
import { useTranslate } from '@/i18n/LocaleProvider';
import type { TextKey } from '@/i18n/textKeys';
import { Button } from '@/ui/Button';
import { colors } from '@/ui/colors';
import { fillParent } from '@/ui/fillParent';
import { GUTTER_HORIZONTAL, GUTTER_VERTICAL } from '@/ui/metrics';
import { Typography } from '@/ui/Typography';
import { useIsTablet } from '@/ui/tablet';
import { useAppTheme } from '@/ui/theme';
import { useOrientation } from '@/ui/useOrientation';
import { useNotAuthedTrayStore } from './notAuthedTrayStore';

/**
 * How far below its resting place the card starts and ends.
 */
const TRAVEL = 200;
const COMING_MS = 1_000;
const GOING_MS = 500;

interface Props {
  /**
   * Both text keys may be left out; Tray then falls back to the general texts.
   */
  readonly headerKey?: TextKey;
  readonly bodyKey?: TextKey;
  /** Under this key "Maybe later" is remembered. */
  readonly dismissKey: string;
}

/** Asks to sign in, over the page that would be fuller then. */
export const NotAuthedTray = (props: Props) => <Tray key={props.dismissKey} {...props} />;

/**
 * Mounted with dismissKey as its React key, so another key starts a new Tray with its own timer,
 * flag and offset instead of carrying over a slide that is under way.
 */
function Tray({
  headerKey = 'library.notAuthedTray.header',
  bodyKey = 'library.notAuthedTray.body',
  dismissKey,
}: Props) {
  const t = useTranslate();
  const isTablet = useIsTablet();
  // A phone held sideways has no room for the words beside two rows of buttons.
  const isLow = useOrientation() === DEVICE_ORIENTATIONS.LANDSCAPE && !isTablet;
  // The buttons stand side by side on a tablet in either orientation and on a phone held sideways;
  // on an upright phone they are stacked.
  const isRow = isTablet || isLow;
  const isLight = useAppTheme() === 'light';
  const offset = useSharedValue(TRAVEL);
  // A key without an entry gives undefined, which counts as not dismissed.
  const isDismissed = useNotAuthedTrayStore(({ dismissed }) => dismissed[dismissKey] === true);
  const [isGoing, setGoing] = useState(false);
  // Held so that the timer can be cleared when the tray is unmounted.
  const going = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Not dismissed: shown. Dismissed and still sliding: shown. Dismissed and the timer has run out:
  // not drawn.
  const isShown = !isDismissed || isGoing;
  useEffect(() => {
    // Runs on mounting and whenever the tray comes back. A dismissal doesn't trigger it, because
    // isShown stays true through the slide; otherwise the card would be sent up again on its way
    // down.
    if (isShown) offset.value = withTiming(0, { duration: COMING_MS, easing: Easing.out(Easing.cubic) });
  }, [offset, isShown]);
  // Without this the timer could still fire after the tray has been unmounted.
  useEffect(() => () => clearTimeout(going.current), []);

  const dismiss = () => {
    const answers = useNotAuthedTrayStore.getState();
    // Reads the store directly, not the value of the last drawing, so a second tap during the
    // slide neither logs another event nor starts the timer again.
    if (answers.isDismissed(dismissKey)) return;
    // Kept at once: an app that is closed in the middle of the slide has been answered all the same.
    setGoing(true);
    // The flag is raised before this: once the store says dismissed, the flag alone keeps the card
    // drawn.
    answers.dismiss(dismissKey);
    const route = NavigationService.getFullRoutePath();
    void Analytics.logDismissModalEvent({
      app_route: route,
      app_internal_route: route,
      content_discovery_page_type: 'History',
      content_discovery_context: 'Library',
    });
    offset.value = withTiming(TRAVEL, { duration: GOING_MS, easing: Easing.in(Easing.cubic) });
    // As long as the slide itself; a shorter time would cut the card off halfway.
    going.current = setTimeout(() => setGoing(false), GOING_MS);
  };
  const place = useAnimatedStyle(() => ({ transform: [{ translateY: offset.value }] }));
  const filled = isLight ? colors.black1 : colors.white1;
  const later = t('library.notAuthedTray.dismiss');
  const signIn = t('library.notAuthedTray.signIn');
  // Comes after all the hooks, which have to run in the same order whether or not anything is
  // drawn.
  if (!isShown) return null;
  return (
    <View style={styles.overlay}>
      <Reanimated.View
        style={[
          styles.card,
          isLow && styles.low,
          { backgroundColor: isLight ? colors.gray[200] : colors.brand.secondary },
          place,
        ]}
      >
        <ScrollView style={styles.texts} contentContainerStyle={styles.spaced}>
          <Typography type="h3" weight="600">
            {t(headerKey)}
          </Typography>
          <Typography type="body2">{t(bodyKey)}</Typography>
        </ScrollView>
        <View style={[styles.buttons, isRow && styles.row, isLow && styles.close]}>
          <View style={isRow && styles.half}>
            <Button
              ghostOnly
              block
              style={styles.wide}
              text={later}
              accessibilityLabel={later}
              onPress={dismiss}
              testID="TrayDismissButton"
            />
          </View>
          <View style={isRow && styles.half}>
            <Button
              block
              style={[styles.wide, styles.outline, { backgroundColor: filled, borderColor: filled }]}
              textStyle={{ color: isLight ? colors.white1 : colors.black1 }}
              text={breakableAfter('/', signIn)}
              accessibilityLabel={signIn}
              onPress={() => NavigationService.navigateToSignIn()}
              testID="TraySignInButton"
            />
          </View>
        </View>
      </Reanimated.View>
    </View>
  );
}

/**
 * The overlay holds the card at its lower edge and clips what slides past it. The card can't grow
 * higher than the overlay, and the texts give way by scrolling, so the buttons stay in reach.
 */
const styles = StyleSheet.create({
  overlay: { ...fillParent, zIndex: 1, justifyContent: 'flex-end', alignItems: 'center', overflow: 'hidden' },
  card: {
    width: '100%',
    maxWidth: 480,
    maxHeight: '100%',
    paddingHorizontal: GUTTER_HORIZONTAL,
    paddingVertical: GUTTER_VERTICAL,
    gap: 12,
    borderRadius: 8,
    boxShadow: '0 -4px 24px #0006',
  },
  low: { maxWidth: 640, paddingVertical: 12, gap: 8 },
  // Large ones scroll above the buttons where a small phone has no room for all.
  texts: { flexGrow: 0 },
  spaced: { gap: 12 },
  buttons: { gap: 12, marginTop: 8 },
  row: { flexDirection: 'row' },
  close: { marginTop: 0 },
  half: { flex: 1 },
  wide: { width: '100%' },
  // As high as the outlined one beside it.
  outline: { borderWidth: 1 },
});
