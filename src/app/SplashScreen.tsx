/*
 * Covers the app with an animated logo that stays for 600 ms and then fades out over 155 ms. The
 * end of the fade, or a failure of the animation, sets the shared splashIsOver observable, and
 * that value alone decides whether the component draws anything. An effect passes each change of
 * visibility on to the two timing modules.
 */
import { useEffect, useRef } from 'react';
import { StyleSheet } from 'react-native';
import { homeColdPhases } from '@/analytics/timing/homeColdPhases';
import { homeEntryTiming } from '@/analytics/timing/homeEntryTiming';
import splash from '@/assets/animations/splash.json';
import { Animation } from '@/platform/animation';
import { Fading } from '@/platform/fading';
import { useObservable } from '@/platform/useObservable';
import { colors } from '@/ui/colors';
import { fillParent } from '@/ui/fillParent';
import { VYK_SPLASH_SCREEN_LOGO, Z_INDEX_SPLASH } from '@/ui/metrics';
import { splashIsOver } from '@/ui/splashIsOver';

const SHOWN_MS = 600;
const FADE_MS = 155;

const styles = StyleSheet.create({
  overlay: {
    ...fillParent,
    backgroundColor: colors.black1, // not from a style sheet: the splash would wait until that one is made
    zIndex: Z_INDEX_SPLASH,
    alignItems: 'center',
    justifyContent: 'center',
  },
  logo: { width: VYK_SPLASH_SCREEN_LOGO, height: VYK_SPLASH_SCREEN_LOGO },
});

/** Once a run: a splash that is mounted again has nothing to cover. */
export function SplashScreen() {
  const isVisible = !useObservable(splashIsOver);
  // Tells a splash that ended during this mount from one that was over before it: without this, a
  // later mount would mark splash_released although it had shown nothing.
  const wasVisible = useRef(false);
  const hide = () => splashIsOver.set(true);

  useEffect(() => {
    homeEntryTiming.setSplashVisible(isVisible);
    if (isVisible) wasVisible.current = true;
    else if (wasVisible.current) homeColdPhases.mark('splash_released');
  }, [isVisible]);

  if (!isVisible) return null;
  return (
    <Fading
      from={1}
      to={0}
      delayMs={SHOWN_MS}
      durationMs={FADE_MS}
      onEnd={hide}
      testID="SplashScreen"
      style={styles.overlay}
    >
      <Animation source={splash} style={styles.logo} onFailure={hide} />
    </Fading>
  );
}
