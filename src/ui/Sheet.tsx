import { type ReactNode, useLayoutEffect, useState } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Reanimated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { fillParent } from './fillParent';
import { Touchable } from './Touchable';
import { Typography, type TypographyProps } from './Typography';
import { useOffscreenOffset } from './useOffscreenOffset';

interface SheetProps {
  readonly isOpen: boolean;
  /** Its name to a screen reader. */
  readonly title: string;
  /** Comes in from the right edge, else from below. */
  readonly isSideways: boolean;
  readonly slideMs: number;
  /** The content stays mounted while the sheet is out; else it is mounted anew at each opening. */
  readonly isKept?: boolean;
  readonly style?: StyleProp<ViewStyle>;
  readonly children: ReactNode;
}

/** Covers its whole parent to choose from a list, and takes all touches there until it has slid out. */
export function Sheet({ isOpen, title, isSideways, slideMs, isKept = false, style, children }: SheetProps) {
  const away = useSharedValue(1);
  const [isShown, setShown] = useState(isOpen);
  if (isOpen && !isShown) setShown(true);
  useLayoutEffect(() => {
    away.value = withTiming(isOpen ? 0 : 1, { duration: slideMs }, (isFinished) => {
      'worklet';
      if (isFinished && !isOpen) scheduleOnRN(setShown, false);
    });
  }, [isOpen, away, slideMs]);
  const distance = useOffscreenOffset();
  const place = useAnimatedStyle(() => {
    const offset = away.value * distance;
    return { transform: [isSideways ? { translateX: offset } : { translateY: offset }] };
  }, [distance, isSideways]);
  if (!isShown && !isKept) return null;
  return (
    <View style={[styles.cover, style, !isShown && styles.gone]}>
      <Reanimated.View
        style={[styles.cover, place]}
        pointerEvents={isOpen ? 'auto' : 'none'}
        role="dialog"
        aria-modal
        aria-label={title}
        aria-hidden={!isOpen}
        importantForAccessibility={isOpen ? 'auto' : 'no-hide-descendants'}
      >
        {children}
      </Reanimated.View>
    </View>
  );
}

interface HeaderProps {
  readonly title: string;
  readonly titleLook: TypographyProps;
  readonly done: string;
  readonly doneLook: TypographyProps;
  readonly onPressDone: () => void;
  /** Between "Done" and the edge. */
  readonly gutter: number;
  readonly style?: StyleProp<ViewStyle>;
  readonly testID?: string;
  readonly doneTestID?: string;
}

const LARGEST_TEXT = 1.4; // title and "Done" share the width of a small phone

export function SheetHeader(props: HeaderProps) {
  return (
    <View style={[styles.header, props.style]} testID={props.testID}>
      <Typography type="body1" {...props.titleLook} maxFontSizeMultiplier={LARGEST_TEXT} accessibilityRole="header">
        {props.title}
      </Typography>
      <Touchable
        onPress={props.onPressDone}
        style={[styles.done, { paddingHorizontal: props.gutter }]}
        testID={props.doneTestID}
      >
        <Typography type="body1" {...props.doneLook} maxFontSizeMultiplier={LARGEST_TEXT}>
          {props.done}
        </Typography>
      </Touchable>
    </View>
  );
}

const styles = StyleSheet.create({
  cover: fillParent,
  gone: { display: 'none' },
  header: { alignItems: 'center', justifyContent: 'center' },
  done: { position: 'absolute', end: 0, top: 0, bottom: 0, justifyContent: 'center' },
});
