import { type ReactNode, useLayoutEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Reanimated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { colors } from '@/ui/colors';
import { fillParent } from '@/ui/fillParent';
import { GUTTER_HORIZONTAL_SMALL } from '@/ui/metrics';
import { SafeAreaView } from '@/ui/SafeAreaView';
import { Touchable } from '@/ui/Touchable';
import { Typography } from '@/ui/Typography';
import { useTabletMetrics } from '@/ui/tablet';
import { useOffscreenOffset } from '../useOffscreenOffset';
import { useDarkPageBelow } from './useDarkPageBelow';
import { useDismissal } from './useDismissal';

interface Props {
  readonly isOpen: boolean;
  readonly title: string;
  /** Comes in from the right edge, for a picture that fills a device held sideways. */
  readonly isSideways?: boolean;
  readonly onPressDone: () => void;
  /** Closes the sheet without a choice: at the back button, and when the player goes. Without it only "Done" closes. */
  readonly onDismiss?: () => void;
  readonly headerTestID?: string;
  readonly doneTestID?: string;
  /** Mounted anew at each opening, until the sheet has slid away. */
  readonly children: ReactNode;
}

const SLIDE_MS = 200;
const LARGEST_TEXT = 1.4; // title and "Done" share the width of a small phone

/** 0 out of sight, 1 in place. `isShown` until the sheet has left. */
function useSlide(isOpen: boolean) {
  const slide = useSharedValue(0);
  const [isShown, setShown] = useState(isOpen);
  if (isOpen && !isShown) setShown(true);
  useLayoutEffect(() => {
    slide.value = withTiming(isOpen ? 1 : 0, { duration: SLIDE_MS }, (isFinished) => {
      'worklet';
      if (isFinished && !isOpen) scheduleOnRN(setShown, false);
    });
  }, [isOpen, slide]);
  return { slide, isShown };
}

/** A dark sheet over the whole window, with a title, "Done" and a list to choose from. Both players use it. */
export function PlayerSheet({
  isOpen,
  title,
  isSideways = false,
  onPressDone,
  onDismiss,
  headerTestID,
  doneTestID,
  children,
}: Props) {
  const { slide, isShown } = useSlide(isOpen);
  useDismissal(isOpen, onDismiss);
  useDarkPageBelow(isOpen);
  const distance = useOffscreenOffset();
  const { navbarHeight } = useTabletMetrics();
  const place = useAnimatedStyle(() => {
    const offset = (1 - slide.value) * distance;
    return { transform: [isSideways ? { translateX: offset } : { translateY: offset }] };
  }, [distance, isSideways]);
  if (!isShown) return null;

  return (
    <Reanimated.View
      style={[styles.sheet, place]}
      pointerEvents={isOpen ? 'auto' : 'none'}
      role="dialog"
      aria-modal
      aria-label={title}
      aria-hidden={!isOpen}
      importantForAccessibility={isOpen ? 'auto' : 'no-hide-descendants'}
    >
      <SafeAreaView style={styles.fill}>
        <View style={[styles.header, { height: navbarHeight }, !isSideways && styles.round]} testID={headerTestID}>
          <Typography
            type="body1"
            weight="semibold"
            color={colors.white1}
            maxFontSizeMultiplier={LARGEST_TEXT}
            accessibilityRole="header"
          >
            {title}
          </Typography>
          <Touchable onPress={onPressDone} style={styles.done} testID={doneTestID}>
            <Typography type="body1" color={colors.white1} maxFontSizeMultiplier={LARGEST_TEXT}>
              Done
            </Typography>
          </Touchable>
        </View>
        {children}
      </SafeAreaView>
    </Reanimated.View>
  );
}

const styles = StyleSheet.create({
  sheet: { ...fillParent, zIndex: 9999, backgroundColor: colors.black1 },
  fill: { flex: 1 },
  header: { alignItems: 'center', justifyContent: 'center', backgroundColor: colors.black1 },
  round: { borderTopLeftRadius: 12, borderTopRightRadius: 12 },
  done: {
    position: 'absolute',
    end: 0,
    top: 0,
    bottom: 0,
    justifyContent: 'center',
    paddingHorizontal: GUTTER_HORIZONTAL_SMALL,
  },
});
