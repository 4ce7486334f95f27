import { BottomTabBar, type BottomTabBarProps } from '@react-navigation/bottom-tabs';
import { memo, useEffect, useRef, useSyncExternalStore } from 'react';
import { Animated, Easing, StyleSheet, View } from 'react-native';
import datasyncAnimation from '@/assets/images/datasyncAnimation.png';
import { getHomePreparationState, subscribeHomePreparation } from '@/homeContent/state';
import { APP_HEIGHT, APP_WIDTH } from '@/ui/metrics';
import { useOrientationStore } from '@/ui/orientationStore';

const BAR_WIDTH = 30;
const ROUND_TRIP_MS = 3_000;

const styles = StyleSheet.create({
  // Clips the stripe at the screen's sides, not at the tab bar's top, above which it runs.
  sides: { position: 'absolute', top: -2, left: 0, right: 0, height: 2, overflow: 'hidden', zIndex: 999 },
  stripe: { width: BAR_WIDTH, height: 2, overflow: 'hidden' },
});

/** A small light that runs along the tab bar while talks are brought up to date. */
const DatasyncIndicator = memo(function DatasyncIndicator() {
  const isLandscape = useOrientationStore((state) => state.current === 'LANDSCAPE');
  const travel = (isLandscape ? APP_HEIGHT : APP_WIDTH) - BAR_WIDTH / 2;
  const progress = useRef(new Animated.Value(0)).current;
  useEffect(() => {
    const run = Animated.loop(
      Animated.timing(progress, {
        toValue: 2,
        duration: ROUND_TRIP_MS,
        easing: Easing.linear,
        useNativeDriver: true,
        isInteraction: false,
      }),
    );
    run.start();
    return () => run.stop();
  }, [progress]);
  const translateX = progress.interpolate({
    inputRange: [0, 1, 2],
    outputRange: [-BAR_WIDTH / 2, travel, -BAR_WIDTH / 2],
  });
  return (
    <View style={styles.sides} pointerEvents="none">
      <Animated.Image
        testID="DatasyncIndicator"
        source={datasyncAnimation}
        style={[styles.stripe, { transform: [{ translateX }] }]}
      />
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
