import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { Animated, StyleSheet } from 'react-native';
import { homeColdPhases } from '@/analytics/timing/homeColdPhases';
import { homeEntryTiming } from '@/analytics/timing/homeEntryTiming';
import { useTranslate } from '@/i18n/LocaleProvider';
import { appStyles } from '@/ui/appStyles';
import { fillParent } from '@/ui/fillParent';
import { LoaderAnimation } from '@/ui/LoaderAnimation';
import { Z_INDEX_LOADING } from '@/ui/metrics';
import { useAppTheme } from '@/ui/theme';

const FADE_MS = 300;

const styles = StyleSheet.create({
  overlay: { ...fillParent, zIndex: Z_INDEX_LOADING },
  content: { flex: 1, alignItems: 'center', justifyContent: 'center' },
});

interface Props {
  readonly isGathering: boolean;
  /** Home counts as usable only once this overlay has gone. */
  readonly trackHomeEntryOverlay?: boolean;
}

function useOverlayTiming(isVisible: boolean, isTracked: boolean): void {
  const wasVisible = useRef(false);
  useLayoutEffect(() => {
    if (!isTracked) return;
    if (isVisible) wasVisible.current = true;
    else if (wasVisible.current) homeColdPhases.mark('global_overlay_released');
    homeEntryTiming.setGlobalOverlayVisible(isVisible);
  }, [isVisible, isTracked]);
}

/** Covers the screen while the app gathers what it needs; fades in and out. */
export function ContentLoading({ isGathering, trackHomeEntryOverlay = false }: Props) {
  const t = useTranslate();
  const isLight = useAppTheme() === 'light';
  const [isShown, setIsShown] = useState(isGathering);
  const isWanted = useRef(isGathering);
  isWanted.current = isGathering;
  // What covers the very first frame is there at once.
  const opacity = useRef(new Animated.Value(isGathering ? 1 : 0)).current;
  useOverlayTiming(isGathering || isShown, trackHomeEntryOverlay);

  useEffect(() => {
    if (isGathering) setIsShown(true);
    const fade = Animated.timing(opacity, {
      toValue: isGathering ? 1 : 0,
      duration: FADE_MS,
      useNativeDriver: true,
    });
    fade.start(({ finished }) => {
      if (finished && !isWanted.current) setIsShown(false);
    });
    return () => fade.stop();
  }, [isGathering, opacity]);

  if (!isShown) return null;
  return (
    <Animated.View
      testID="ContentLoading"
      accessible
      accessibilityLabel={t('a11y.contentLoading')}
      style={[styles.overlay, { opacity }]}
    >
      <Animated.View style={[styles.content, isLight ? appStyles.screenLightMode : appStyles.screenDarkMode]}>
        <LoaderAnimation />
      </Animated.View>
    </Animated.View>
  );
}
