import { BottomTabBar, type BottomTabBarProps } from '@react-navigation/bottom-tabs';
import { memo, useEffect, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';
import datasyncAnimation from '@/assets/images/datasyncAnimation.png';
import { getHomePreparationState, subscribeHomePreparation } from '@/homeContent/homePreparation';
import { APP_HEIGHT, APP_WIDTH } from '@/ui/metrics';
import { useOrientationStore } from '@/ui/orientationStore';

const BAR_WIDTH = 30;
const ONE_WAY_MS = 1_500;

const styles = StyleSheet.create({
  // Clips the stripe at the screen's sides, not at the tab bar's top, above which it runs.
  sides: { position: 'absolute', top: -2, left: 0, right: 0, height: 2, overflow: 'hidden', zIndex: 999 },
  // From the left in every language, since it moves by a distance to the right.
  stripe: { position: 'absolute', left: 0, width: BAR_WIDTH, height: 2, overflow: 'hidden' },
});

/** A small light that runs to and fro along the tab bar while talks are brought up to date. */
const DatasyncIndicator = memo(function DatasyncIndicator() {
  const isLandscape = useOrientationStore((state) => state.current === 'LANDSCAPE');
  const travel = isLandscape ? APP_HEIGHT : APP_WIDTH;
  const progress = useSharedValue(0);

  useEffect(() => {
    progress.value = withRepeat(withTiming(1, { duration: ONE_WAY_MS, easing: Easing.linear }), -1, true);
    return () => cancelAnimation(progress);
  }, [progress]);

  const place = useAnimatedStyle(() => ({ transform: [{ translateX: progress.value * travel - BAR_WIDTH / 2 }] }));
  return (
    <View style={styles.sides} pointerEvents="none">
      <Animated.Image testID="DatasyncIndicator" source={datasyncAnimation} style={[styles.stripe, place]} />
    </View>
  );
});

const selectIsSyncShown = (): boolean => {
  const { syncLoading, visible, homeLoaderVisibility } = getHomePreparationState();
  const isHomeShowingItsLoader = visible && (homeLoaderVisibility.pullAtom || homeLoaderVisibility.dueLoader);
  return syncLoading && !isHomeShowingItsLoader;
};

export function CustomBottomTabBar(props: BottomTabBarProps) {
  const isSyncShown = useSyncExternalStore(subscribeHomePreparation, selectIsSyncShown, selectIsSyncShown);
  return (
    <View testID="BottomTab">
      {isSyncShown && <DatasyncIndicator />}
      <BottomTabBar {...props} />
    </View>
  );
}
