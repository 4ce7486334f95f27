import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { Animated, StyleSheet } from 'react-native';
import { useTranslate } from '@/i18n/LocaleProvider';
import { appStyles } from './appStyles';
import { fillParent } from './fillParent';
import { LoaderAnimation } from './LoaderAnimation';
import { Z_INDEX_LOADING } from './metrics';
import { useAppTheme } from './theme';

const FADE_MS = 300;

const styles = StyleSheet.create({
  overlay: { ...fillParent, zIndex: Z_INDEX_LOADING },
  content: { flex: 1, alignItems: 'center', justifyContent: 'center' },
});

interface Props {
  readonly isGathering: boolean;
  /** Hears of every change, and of the first state; the fading out still counts as visible. */
  readonly onVisibleChange?: (isVisible: boolean) => void;
}

/** Covers what is around it while something is being gathered; fades in and out. */
export function GatheringOverlay({ isGathering, onVisibleChange }: Props) {
  const t = useTranslate();
  const isLight = useAppTheme() === 'light';
  const [isShown, setIsShown] = useState(isGathering);
  const isWanted = useRef(isGathering);
  isWanted.current = isGathering;
  // What covers the very first frame is there at once.
  const opacity = useRef(new Animated.Value(isGathering ? 1 : 0)).current;
  const isVisible = isGathering || isShown;
  useLayoutEffect(() => onVisibleChange?.(isVisible), [isVisible, onVisibleChange]);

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
