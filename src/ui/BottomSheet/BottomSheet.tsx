/*
 * Draws a sheet over its parent, with an optional backdrop and handle, and derives their looks
 * from two shared values. useSheet owns the position, the gestures and the handle given to the
 * ref; this component turns snap points into heights for it and maps `translateY` and `containerH`
 * to opacity, offset and content height. Those three follow a drag through animated styles,
 * without a React render for each frame. Children go through SheetContent when the content may
 * drag the sheet, else they are placed as they are.
 */
import { memo, type ReactNode, type Ref, useImperativeHandle, useMemo } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import Reanimated, { interpolate, useAnimatedStyle, type WithSpringConfig } from 'react-native-reanimated';
import { useTranslate } from '@/i18n/LocaleProvider';
import { fillParent } from '../fillParent';
import { useScreenDimensions } from '../navigation/navDimensions';
import { Touchable } from '../Touchable';
import { DEFAULT_SPRING_CONFIG, HANDLE_HEIGHT, SCREEN_HEIGHT } from './constants';
import { parseSnapPoint, type SnapPoint } from './parseSnapPoint';
import { SheetContent } from './SheetContent';
import { type BottomSheetHandle, useSheet } from './useSheet';

export {
  DEFAULT_SPRING_CONFIG,
  DEFAULT_TIMING_CONFIG,
  HANDLE_HEIGHT,
  SCREEN_HEIGHT,
  SCROLL_TOP_THRESHOLD,
} from './constants';

export { isScrollableList } from './isScrollableList';
export { parseSnapPoint } from './parseSnapPoint';
export { triggerHaptic } from './triggerHaptic';
export type { BottomSheetHandle } from './useSheet';

export interface BottomSheetProps {
  readonly children?: ReactNode;
  /** Visible heights at which the sheet rests, lowest first: layout units, or "92%" of the window. */
  readonly snapPoints: readonly SnapPoint[];
  /**
   * Without it, touches beside the sheet reach what lies behind, as the container itself takes
   * none.
   */
  readonly enableBackdrop?: boolean;
  /** With the sheet at its highest. */
  readonly backdropOpacity?: number;
  /**
   * When false, the backdrop still takes the tap but the sheet stays open.
   */
  readonly dismissOnBackdropPress?: boolean;
  readonly dismissOnSwipeDown?: boolean;
  readonly onSnapPointChange?: (index: number) => void;
  readonly onClose?: () => void;
  readonly springConfig?: WithSpringConfig;
  /**
   * Applied last, so it can override the background colour and the corners set by the props below.
   */
  readonly sheetStyle?: StyleProp<ViewStyle>;
  readonly backdropStyle?: StyleProp<ViewStyle>;
  /**
   * Styles the small bar, not the area around it that takes the drag.
   */
  readonly handleStyle?: StyleProp<ViewStyle>;
  /**
   * Without the handle its 28 units go to the content. With `enableContentDrag` off as well, no
   * gesture is left to move the sheet, only the ref and the backdrop.
   */
  readonly showHandle?: boolean;
  readonly enableOverDrag?: boolean;
  readonly enableHapticFeedback?: boolean;
  /** Without it the handle alone moves the sheet, and the content scrolls by itself at every height. */
  readonly enableContentDrag?: boolean;
  /** A release faster than this goes to the neighbouring height. */
  readonly snapVelocityThreshold?: number;
  readonly backgroundColor?: string;
  /**
   * Rounds the top corners only.
   */
  readonly borderRadius?: number;
  /** For content that does not scroll by itself. */
  readonly contentContainerStyle?: StyleProp<ViewStyle>;
  readonly ref?: Ref<BottomSheetHandle>;
}

/** A panel that waits below the bottom edge of its parent until it is opened through its ref. */
export const BottomSheet = memo(function BottomSheet({
  children,
  snapPoints,
  enableBackdrop = true,
  backdropOpacity = 0.5,
  dismissOnBackdropPress = true,
  dismissOnSwipeDown = true,
  onSnapPointChange,
  onClose,
  springConfig = DEFAULT_SPRING_CONFIG,
  sheetStyle,
  backdropStyle,
  handleStyle,
  showHandle = true,
  enableOverDrag = true,
  enableHapticFeedback = true,
  enableContentDrag = true,
  snapVelocityThreshold = 500,
  backgroundColor = '#FFFFFF',
  borderRadius = 24,
  contentContainerStyle,
  ref,
}: BottomSheetProps) {
  const t = useTranslate();
  const { height: windowHeight } = useScreenDimensions();
  // Percentages follow the window, so turning the device gives new heights. The memo goes by the
  // identity of `snapPoints`: an array written inline in the caller's JSX makes a new
  // `snapHeights` on each render.
  const snapHeights = useMemo(
    () => snapPoints.map((point) => parseSnapPoint(point, windowHeight)),
    [snapPoints, windowHeight],
  );
  const sheet = useSheet({
    snapHeights,
    springConfig,
    dismissOnSwipeDown,
    enableOverDrag,
    enableHapticFeedback,
    snapVelocityThreshold,
    onSnapPointChange,
    onClose,
  });
  // `translateY` is the distance from the container's top to the sheet's top, so the visible
  // height is `containerH - translateY`, and a closed sheet stands at `containerH`.
  const { containerH, translateY } = sheet;
  useImperativeHandle(ref, () => sheet.handle, [sheet.handle]);

  // Needs at least one snap point: the maximum of none is -Infinity, which would spoil the range
  // below.
  const highest = Math.max(...snapHeights);
  // In a container of 800 with a highest snap of 600 the range is 200 to 800: at 200 the opacity
  // is 0.5, at 500 it is 0.25, at 800 it is 0. The clamp keeps it within those limits while the
  // sheet is dragged past either end. Once fully transparent the backdrop lets touches through,
  // else it would block the screen under a closed sheet.
  const backdropLook = useAnimatedStyle(() => {
    const range = [containerH.value - highest, containerH.value];
    const opacity = interpolate(translateY.value, range, [backdropOpacity, 0], 'clamp');
    return { opacity, pointerEvents: opacity > 0 ? 'auto' : 'none' };
  });
  const position = useAnimatedStyle(() => ({ transform: [{ translateY: translateY.value }] }));
  const handleHeight = showHandle ? HANDLE_HEIGHT : 0;
  // The sheet reaches below the container's edge, so its content gets only the visible part;
  // otherwise the end of a list could not be scrolled into view at a low snap height. With 800, a
  // position of 400 and the handle's 28, that is 372. For a closed sheet the difference is -28,
  // hence the floor of 0.
  const contentHeight = useAnimatedStyle(() => ({
    height: Math.max(0, containerH.value - translateY.value - handleHeight),
  }));

  // The tree stays mounted while the sheet is away, so it is hidden from screen readers and focus
  // instead. The backdrop comes before the sheet and thus lies under it. `contentContainerStyle`
  // has no effect when `enableContentDrag` is off.
  return (
    <View
      onLayout={sheet.onLayout}
      pointerEvents="box-none"
      accessibilityElementsHidden={sheet.isAway}
      importantForAccessibility={sheet.isAway ? 'no-hide-descendants' : 'auto'}
      style={[styles.container, sheet.isAway && styles.away]}
      testID="BottomSheet"
    >
      {enableBackdrop && (
        <Reanimated.View style={[styles.backdrop, backdropLook, backdropStyle]}>
          <Touchable
            withoutFeedback
            accessibilityLabel={t('a11y.common.dismiss')}
            onPress={() => dismissOnBackdropPress && sheet.handle.close()}
            style={StyleSheet.absoluteFill}
            testID="BottomSheet_Backdrop"
          />
        </Reanimated.View>
      )}
      <Reanimated.View
        style={[
          styles.sheet,
          { backgroundColor, borderTopLeftRadius: borderRadius, borderTopRightRadius: borderRadius },
          position,
          sheetStyle,
        ]}
        testID="BottomSheet_Sheet"
      >
        {showHandle && (
          <GestureDetector gesture={sheet.gestures.handle}>
            <View style={styles.handleArea} testID="BottomSheet_Handle">
              <View style={[styles.handle, handleStyle]} />
            </View>
          </GestureDetector>
        )}
        <Reanimated.View style={[styles.content, contentHeight]}>
          {enableContentDrag ? (
            <SheetContent
              contentContainerStyle={contentContainerStyle}
              isScrollEnabled={sheet.isScrollEnabled}
              gesture={sheet.gestures.content}
              scrollY={sheet.scrollY}
              scrollRef={sheet.scrollRef}
            >
              {children}
            </SheetContent>
          ) : (
            children
          )}
        </Reanimated.View>
      </Reanimated.View>
    </View>
  );
});

/**
 * The sheet hangs from the container's top and is moved down by its transform; the container clips
 * what sticks out below. `minHeight` covers a container that is taller than the window was when
 * the app loaded.
 */
const styles = StyleSheet.create({
  container: { ...fillParent, overflow: 'hidden' },
  // Out of reach for the browser's focus too; phones go by the accessibility properties.
  away: { visibility: 'hidden' } as ViewStyle,
  backdrop: { ...fillParent, backgroundColor: '#000000' },
  sheet: {
    position: 'absolute',
    top: 0,
    width: '100%',
    height: SCREEN_HEIGHT,
    minHeight: '100%',
    shadowColor: '#000000',
    shadowOffset: { width: 0, height: -2 },
    shadowOpacity: 0.25,
    shadowRadius: 8,
    elevation: 5,
  },
  handleArea: { height: HANDLE_HEIGHT, alignItems: 'center', justifyContent: 'center' },
  handle: { width: 40, height: 4, borderRadius: 2, backgroundColor: '#D1D5DB' },
  content: { overflow: 'hidden' },
});
