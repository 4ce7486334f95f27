import { useCallback, useEffect, useMemo, useState } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import Reanimated, { useAnimatedStyle, useSharedValue, withDelay, withTiming } from 'react-native-reanimated';
import { useRuntimeStore } from '@/core/stores/runtimeStore';
import { useTranslate } from '@/i18n/LocaleProvider';
import { createSource } from '@/platform/observable';
import { useObservable } from '@/platform/useObservable';
import { colors } from './colors';
import { hasPlaylistConnection } from './connections';
import { fillParent } from './fillParent';
import { useOrientationStore } from './orientationStore';
import { SafeAreaView } from './SafeAreaView';
import { Typography } from './Typography';
import { useTabletMetrics } from './tablet';
import { useNavTheme } from './theme';

/** 0 while the offline banner is away, 1 while it is fully shown: for everything that has to move with it. */
export const offlineLifterAnimatedValue = new Animated.Value(0);

const SLIDE_MS = 300;
/** How far the app rises above the banner's own height. */
const LIFT_GAP = 10;
const BANNER_TRAVEL = 100;
const RED_MS = 1_300;
const FADE_MS = 300;

/** Of the banner's text: with large letters it needs more than a tab bar's height. */
const bodyHeight = createSource(0);

type Status = 'HIDDEN' | 'SHOWING' | 'HIDING';

function slideTo(toValue: 0 | 1, onEnd?: () => void): void {
  Animated.timing(offlineLifterAnimatedValue, { toValue, duration: SLIDE_MS, useNativeDriver: false }).start(
    ({ finished }) => finished && onEnd?.(),
  );
}

function useBannerStatus(): Status {
  // Unknown counts as offline until the first report.
  const isOffline = useRuntimeStore((state) => state.isConnected !== true);
  const isLandscape = useOrientationStore((state) => state.current === 'LANDSCAPE');
  const isWatchingFullScreen = useObservable(hasPlaylistConnection) && isLandscape;
  const isWanted = isOffline && !isWatchingFullScreen;
  const [status, setStatus] = useState<Status>('HIDDEN');
  useEffect(() => {
    if (isWanted && status === 'HIDDEN') {
      setStatus('SHOWING');
      slideTo(1);
    } else if (!isWanted && status === 'SHOWING') {
      setStatus('HIDING');
      slideTo(0, () => setStatus('HIDDEN'));
    }
  }, [isWanted, status]);
  return status;
}

/** Lies along the bottom edge while there is no connection, and lifts the app above itself. */
export function OfflineToaster() {
  const isShown = useBannerStatus() !== 'HIDDEN';
  const { tabHeight } = useTabletMetrics();
  const t = useTranslate();
  if (!isShown) return null;
  const translateY = offlineLifterAnimatedValue.interpolate({ inputRange: [0, 1], outputRange: [BANNER_TRAVEL, 0] });
  return (
    <>
      <OfflineLifter />
      <View style={styles.clip} pointerEvents="none">
        <Animated.View style={[styles.banner, { transform: [{ translateY }] }]} testID="OfflineToaster">
          <BlackFade />
          <SafeAreaView top="never">
            <View
              onLayout={({ nativeEvent }) => bodyHeight.set(nativeEvent.layout.height)}
              style={[styles.body, { minHeight: tabHeight }]}
              testID="OfflineToasterBody"
            >
              <Typography type="body3" textAlign="center" accessibilityLiveRegion="polite">
                {t('error.toast')}
              </Typography>
            </View>
          </SafeAreaView>
        </Animated.View>
      </View>
    </>
  );
}

/** Turns the red banner black, a little after each time that it was laid out. */
function BlackFade() {
  const opacity = useSharedValue(0);
  const restart = useCallback(() => {
    opacity.value = 0;
    opacity.value = withDelay(RED_MS, withTiming(1, { duration: FADE_MS }));
  }, [opacity]);
  const style = useAnimatedStyle(() => ({ opacity: opacity.value }));
  return <Reanimated.View onLayout={restart} style={[styles.fade, style]} testID="OfflineToasterBackground" />;
}

interface OfflineLifterProps {
  readonly transparent?: boolean;
}

/** How far the banner lifts the app now. */
export function useOfflineLift() {
  const { tabHeight } = useTabletMetrics();
  const height = Math.max(tabHeight, useObservable(bodyHeight));
  return useMemo(
    () => offlineLifterAnimatedValue.interpolate({ inputRange: [0, 1], outputRange: [0, height + LIFT_GAP] }),
    [height],
  );
}

/** Takes as much room as the banner needs, so that what stands above it rises. */
export function OfflineLifter({ transparent = false }: OfflineLifterProps) {
  const { card } = useNavTheme();
  const height = useOfflineLift();
  return (
    <Animated.View
      style={[styles.lifter, { height }, !transparent && { backgroundColor: card }]}
      testID="OfflineLifter"
    />
  );
}

const styles = StyleSheet.create({
  lifter: { width: '100%' },
  // While it slides in, the banner stands below the screen's edge.
  clip: { position: 'absolute', left: 0, right: 0, bottom: 0, overflow: 'hidden' },
  banner: { backgroundColor: colors.red1 },
  fade: { ...fillParent, backgroundColor: colors.black1 },
  body: { alignItems: 'center', justifyContent: 'center' },
});
