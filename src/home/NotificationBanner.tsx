import { LinearGradient } from 'expo-linear-gradient';
import { useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { useTranslate } from '@/i18n/LocaleProvider';
import { useCleverTapState } from '@/notifications/state';
import { useClevertap } from '@/notifications/useClevertap';
import { appState } from '@/platform/appState';
import { cleverTap } from '@/platform/cleverTap';
import { notificationPermission } from '@/platform/notificationPermission';
import { colors } from '@/ui/colors';
import { ModalLayer } from '@/ui/ModalLayer';
import { GUTTER_HORIZONTAL } from '@/ui/metrics';
import { Touchable } from '@/ui/Touchable';
import { Typography } from '@/ui/Typography';

interface Props {
  /** Home is in front: a talk that was opened meanwhile isn't covered. */
  readonly isFocused: boolean;
  /** Milliseconds on home before it comes. */
  readonly delay?: number;
}

const stay = () => {};

/** Invites to notifications, once in the life of an installation. Only an answer closes it. */
export function NotificationBanner({ isFocused, delay = 3_000 }: Props) {
  const t = useTranslate();
  const { isOpen, notifyMe, maybeLater } = useInvitation(isFocused, delay);
  const title = t('notifications.banner.title');
  const answers = [
    { name: 'NotifyMe', label: t('notifications.banner.notifyMe'), onPress: notifyMe, look: styles.filled },
    { name: 'MaybeLater', label: t('notifications.banner.maybeLater'), onPress: maybeLater },
  ];
  return (
    <ModalLayer visible={isOpen} label={title} onBack={stay} animationType="fade" opensByItself>
      <View style={styles.backdrop}>
        <LinearGradient colors={GRADIENT} start={{ x: 0, y: 0 }} end={{ x: 1, y: 1 }} style={styles.card}>
          <ScrollView style={styles.text} contentContainerStyle={styles.textContent}>
            <Recommend />
            <Typography
              type="h4"
              weight="bold"
              color={colors.white1}
              textAlign="center"
              maxFontSizeMultiplier={LARGEST_TITLE}
              accessibilityRole="header"
            >
              {title}
            </Typography>
            <Typography type="body2" color={colors.white1} textAlign="center" maxFontSizeMultiplier={LARGEST_TEXT}>
              {t('notifications.banner.description')}
            </Typography>
          </ScrollView>
          {answers.map(({ name, label, onPress, look }) => (
            <Touchable
              key={name}
              onPress={onPress}
              accessibilityLabel={label}
              activeOpacity={PRESSED_OPACITY}
              style={[styles.button, look]}
              testID={`NotificationBanner_${name}`}
            >
              <Typography
                type="body1"
                weight="semibold"
                textAlign="center"
                maxFontSizeMultiplier={LARGEST_TEXT}
                color={look ? colors.black1 : colors.white1}
              >
                {label}
              </Typography>
            </Touchable>
          ))}
        </LinearGradient>
      </View>
    </ModalLayer>
  );
}

function useInvitation(isFocused: boolean, delay: number) {
  const clevertap = useClevertap();
  const { showNotificationBanner, needsNotifRuntimePermission, handleNotificationPermission } = clevertap;
  const [isDue, setDue] = useState(false);
  const [isAnswered, setAnswered] = useState(false);
  const isAsking = useRef(false);

  useEffect(() => {
    if (!isFocused || !showNotificationBanner) return;
    const show = () => setDue(true);
    let stopWaiting = () => {};
    const timer = setTimeout(() => {
      // On a slow device home may be there before the record that says whether the answer was given long ago.
      const { persist } = useCleverTapState;
      if (persist.hasHydrated()) show();
      else stopWaiting = persist.onFinishHydration(show);
    }, delay);
    return () => {
      clearTimeout(timer);
      stopWaiting();
      setDue(false);
    };
  }, [isFocused, showNotificationBanner, delay]);

  // The system's question takes the app away: its answer is there when the app is back. Whoever leaves without a word
  // comes back to the answer that the system had all along.
  useEffect(() => {
    if (!needsNotifRuntimePermission) return;
    return appState.subscribe((state) => {
      if (state === 'active') void readAnswer();
    });
    async function readAnswer() {
      try {
        const status = await notificationPermission.read();
        const wasAsked = isAsking.current;
        isAsking.current = false;
        setAnswered(true);
        await handleNotificationPermission(status === 'granted' || status === 'limited', wasAsked);
      } catch (error) {
        ErrorTracker.logError('NotificationBanner.permission', error);
      }
    }
  }, [needsNotifRuntimePermission, handleNotificationPermission]);

  const notifyMe = async () => {
    clevertap.markNotificationBannerInteracted();
    const status = needsNotifRuntimePermission ? await notificationPermission.read().catch(() => 'denied') : 'granted';
    if (status === 'granted') {
      // No question comes, so nothing would ever end the invitation.
      setAnswered(true);
      await handleNotificationPermission(true, true);
      return;
    }
    isAsking.current = true;
    try {
      cleverTap.registerForPush();
      cleverTap.promptForPushPermission(true);
    } catch (error) {
      ErrorTracker.logError('NotificationBanner.question', error);
    }
  };
  const maybeLater = () => {
    clevertap.markNotificationBannerInteracted();
    void handleNotificationPermission(false, true);
    // Not asked yet, or allowed without a question: either way it was no refusal to the system.
    clevertap.setDeviceNotificationPermission(needsNotifRuntimePermission ? null : true);
    setAnswered(true);
  };
  return { isOpen: isDue && !isAnswered, notifyMe, maybeLater };
}

/** A speech bubble with a heart. */
export function Recommend() {
  return (
    <Svg aria-hidden width={38} height={43} viewBox="0 0 38 43" fill="none">
      <Path
        d="M19 8H33A4 4 0 0 1 37 12V29A4 4 0 0 1 33 33H22L13 42V33H9A4 4 0 0 1 5 29V21"
        stroke={colors.white1}
        strokeWidth={2}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
      <Path d="M8.5 16.5L2.2 10.2A4.3 4.3 0 0 1 8.5 4.4A4.3 4.3 0 0 1 14.8 10.2Z" fill={colors.white1} />
    </Svg>
  );
}

const PRESSED_OPACITY = 0.7;
// The card is narrow, and some languages have long words for what it offers.
const LARGEST_TITLE = 1.2;
const LARGEST_TEXT = 1.6;
const GRADIENT = ['#C94F08', colors.brand.primary] as const;
const MAX_WIDTH = 433;

const styles = StyleSheet.create({
  backdrop: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    padding: GUTTER_HORIZONTAL,
    backgroundColor: 'rgba(0, 0, 0, 0.6)',
  },
  card: { width: '100%', maxWidth: MAX_WIDTH, maxHeight: '100%', padding: 24, gap: 8, borderRadius: 12 },
  // In a low window the texts scroll; the buttons stay in reach.
  text: { flexGrow: 0, flexShrink: 1 },
  textContent: { alignItems: 'center', gap: 12, paddingBottom: 12 },
  button: { minHeight: 42, justifyContent: 'center', paddingHorizontal: 16, paddingVertical: 8, borderRadius: 3 },
  filled: { backgroundColor: colors.white1 },
});
