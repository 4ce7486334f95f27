import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTranslate } from '@/i18n/LocaleProvider';
import { Fading } from '@/platform/fading';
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
  // What covers the very first frame is there at once.
  const from = useRef<0 | 1>(isGathering ? 1 : 0);
  const isVisible = isGathering || isShown;
  useLayoutEffect(() => onVisibleChange?.(isVisible), [isVisible, onVisibleChange]);

  useEffect(() => {
    if (isGathering) setIsShown(true);
  }, [isGathering]);

  if (!isShown) return null;
  return (
    <Fading
      from={from.current}
      to={isGathering ? 1 : 0}
      durationMs={FADE_MS}
      onEnd={() => {
        from.current = 0;
        setIsShown(isGathering);
      }}
      testID="ContentLoading"
      accessible
      accessibilityLabel={t('a11y.contentLoading')}
      style={styles.overlay}
    >
      <View style={[styles.content, isLight ? appStyles.screenLightMode : appStyles.screenDarkMode]}>
        <LoaderAnimation />
      </View>
    </Fading>
  );
}
