/*
 * Places a bottom sheet by one number, translateY, the distance of its top from the container's
 * top, and turns fingers, calls and layout changes into new values of it. A pan first goes through
 * drag on each move and then through release, which ends in closeSheet or snapToPoint, the same
 * two that the returned handle calls. Both write shared values and send news to React state and
 * the parent's callbacks through scheduleOnRN. A currentSnapIndex of -1 means closed, and
 * isClosing marks a way out that has not ended yet.
 */
import { useCallback, useLayoutEffect, useMemo, useRef, useState } from 'react';
import type { LayoutChangeEvent } from 'react-native';
import { Gesture } from 'react-native-gesture-handler';
import type Reanimated from 'react-native-reanimated';
import {
  type AnimatedRef,
  scrollTo,
  useAnimatedRef,
  useSharedValue,
  type WithSpringConfig,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { DEFAULT_TIMING_CONFIG, HANDLE_HEIGHT, SCREEN_HEIGHT, SCROLL_TOP_THRESHOLD } from './constants';
import { findClosestSnapPoint, fitHeights, followFinger, isThrownAway } from './motion';
import { triggerHaptic } from './triggerHaptic';

interface SheetOptions {
  /**
   * The last entry counts as the highest: expand goes there, and the content scrolls only there. A
   * new array builds the gestures anew, though equal numbers leave the sheet where it is.
   */
  readonly snapHeights: readonly number[];
  readonly springConfig: WithSpringConfig;
  readonly dismissOnSwipeDown: boolean;
  readonly enableOverDrag: boolean;
  readonly enableHapticFeedback: boolean;
  /**
   * Weighs in the choice of the next snap point only; isThrownAway decides on dismissal without
   * it.
   */
  readonly snapVelocityThreshold: number;
  readonly onSnapPointChange?: (index: number) => void;
  readonly onClose?: () => void;
}

/** How far a finger moves over the content before it drags rather than taps. */
const DRAG_FROM = 10;

/**
 * The sheet's position and everything that moves it. Drags, snaps and the closing run on the UI thread; the logic
 * thread hears of finished snaps and closes only.
 */
export function useSheet({
  snapHeights,
  springConfig,
  dismissOnSwipeDown,
  enableOverDrag,
  enableHapticFeedback,
  snapVelocityThreshold,
  onSnapPointChange,
  onClose,
}: SheetOptions) {
  const containerH = useSharedValue(SCREEN_HEIGHT);
  // Starts below the lower edge by the handle's height, so that the handle is out of sight too.
  const translateY = useSharedValue(SCREEN_HEIGHT + HANDLE_HEIGHT);
  // The index that the sheet is heading for or rests at. It changes as a snap begins, but goes
  // back to -1 only when a closing has run to its end.
  const currentSnapIndex = useSharedValue(-1);
  const isClosing = useSharedValue(false);
  const dragStart = useSharedValue(0);
  const scrollY = useSharedValue(0);
  // Where the content was scrolled to as the finger started, so that a scroll which merely arrives
  // at the top does not turn into a pull on the sheet.
  const gestureStartScrollY = useSharedValue(0);
  const isDraggingSheet = useSharedValue(false);
  const scrollRef: AnimatedRef<Reanimated.ScrollView> = useAnimatedRef<Reanimated.ScrollView>();
  const [isScrollEnabled, setScrollEnabled] = useState(false);
  const [isAway, setAway] = useState(true);

  // Read when called, so that new functions from the parent do not build the gestures anew.
  const callbacks = useRef({ onSnapPointChange, onClose, enableHapticFeedback });
  callbacks.current = { onSnapPointChange, onClose, enableHapticFeedback };

  // The state is set even when the parent listens to nothing, since scrolling depends on it. The
  // haptic goes with the callback: without onSnapPointChange there is none.
  const hearOfSnap = useCallback((index: number, isHighest: boolean) => {
    const { onSnapPointChange: onSnap, enableHapticFeedback: withHaptic } = callbacks.current;
    setAway(false);
    setScrollEnabled(isHighest);
    if (!onSnap) return;
    if (withHaptic) triggerHaptic();
    onSnap(index);
  }, []);

  const hearOfClose = useCallback(() => {
    const { onClose: onClosed, enableHapticFeedback: withHaptic } = callbacks.current;
    setAway(true);
    if (!onClosed) return;
    if (withHaptic) triggerHaptic();
    onClosed();
  }, []);

  const snapToPoint = useCallback(
    (index: number) => {
      'worklet';
      // Fitted anew on each call, because the container's height may have changed. An index
      // outside the list, such as -1, gives undefined and leaves the sheet alone.
      const height = fitHeights(snapHeights, containerH.value)[index];
      if (height === undefined) return;
      isClosing.value = false;
      // The position counts from the top: a fitted height of 300 in a container of 800 gives 500.
      translateY.value = withSpring(containerH.value - height, springConfig);
      currentSnapIndex.value = index;
      // Sent as the spring starts, not when it comes to rest.
      scheduleOnRN(hearOfSnap, index, index === snapHeights.length - 1);
    },
    [snapHeights, springConfig, translateY, containerH, currentSnapIndex, isClosing, hearOfSnap],
  );

  const closeSheet = useCallback(() => {
    'worklet';
    scheduleOnRN(setScrollEnabled, false);
    isClosing.value = true;
    // A finger, a snap or another closing that writes translateY meanwhile cancels this animation,
    // and finished is then false. The index stays as it was and onClose is not called, so a
    // closing that is started again reports once.
    translateY.value = withTiming(containerH.value + HANDLE_HEIGHT, DEFAULT_TIMING_CONFIG, (finished) => {
      'worklet';
      if (!finished) return;
      isClosing.value = false;
      currentSnapIndex.value = -1;
      // The content goes back to its top while out of sight. scrollY is set along with it, since
      // the content gesture reads it to tell whether a pull starts from the top.
      scrollTo(scrollRef, 0, 0, false);
      scrollY.value = 0;
      scheduleOnRN(hearOfClose);
    });
  }, [translateY, containerH, currentSnapIndex, isClosing, scrollRef, scrollY, hearOfClose]);

  const gestures = useMemo(() => {
    const readBounds = () => {
      'worklet';
      const containerHeight = containerH.value;
      return { containerHeight, snapHeights: fitHeights(snapHeights, containerHeight) };
    };
    const drag = (translation: number) => {
      'worklet';
      // A finger that catches the sheet on its way out ends the closing; otherwise the next settle
      // would send it out again.
      isClosing.value = false;
      // Counts from where the sheet was when the gesture took hold: with a start of 500 and a
      // finger 40 lower, followFinger gets 540.
      translateY.value = followFinger(dragStart.value + translation, readBounds(), enableOverDrag);
    };
    const release = (releaseVelocity: number, isReleased: boolean) => {
      'worklet';
      const velocity = isReleased ? releaseVelocity : 0; // a finger that the system takes away throws nothing
      const bounds = readBounds();
      // Dismissal is asked first, as findClosestSnapPoint picks among the snap points and has no
      // answer for closing.
      if (dismissOnSwipeDown && isThrownAway(translateY.value, velocity, bounds)) {
        closeSheet();
        return;
      }
      snapToPoint(
        findClosestSnapPoint(translateY.value, velocity, bounds, currentSnapIndex.value, snapVelocityThreshold),
      );
    };

    const handle = Gesture.Pan()
      .onBegin(() => {
        dragStart.value = translateY.value;
        isDraggingSheet.value = true;
      })
      .onUpdate(({ translationY }) => drag(translationY))
      .onEnd(({ velocityY }, isReleased) => {
        isDraggingSheet.value = false;
        release(velocityY, isReleased);
      });

    // Shares its area with the scrolling content, so it must decide on each move which of the two
    // the finger is for. Below the highest snap point the sheet takes every move; at the highest
    // it takes only a downward pull that began at the top.
    const content = Gesture.Pan()
      .activeOffsetY([-DRAG_FROM, DRAG_FROM])
      .onStart(() => {
        dragStart.value = translateY.value;
        gestureStartScrollY.value = scrollY.value;
        isDraggingSheet.value = false;
      })
      .onUpdate(({ translationY }) => {
        const canScroll = currentSnapIndex.value === snapHeights.length - 1;
        const isPulledFromTop =
          translationY > 0 &&
          scrollY.value <= SCROLL_TOP_THRESHOLD &&
          gestureStartScrollY.value <= SCROLL_TOP_THRESHOLD;
        // Once the sheet has taken the finger it keeps it until the gesture ends, even if the
        // finger turns upwards again.
        if (canScroll && !isDraggingSheet.value && !isPulledFromTop) return;
        isDraggingSheet.value = true;
        drag(translationY);
      })
      .onEnd(({ velocityY }, isReleased) => {
        // A finger that only scrolled must not snap or dismiss the sheet.
        if (isDraggingSheet.value) release(velocityY, isReleased);
        isDraggingSheet.value = false;
      })
      .onFinalize(() => {
        isDraggingSheet.value = false;
      });

    return {
      handle, // In this order: in a browser the last one says which fingers the page may scroll by.
      content: Gesture.Simultaneous(Gesture.Native(), content),
    };
  }, [
    snapHeights,
    enableOverDrag,
    dismissOnSwipeDown,
    snapVelocityThreshold,
    closeSheet,
    snapToPoint,
    containerH,
    translateY,
    dragStart,
    currentSnapIndex,
    isClosing,
    scrollY,
    gestureStartScrollY,
    isDraggingSheet,
  ]);

  /** Where it belongs at its index, without a movement: just out of sight when closed. */
  const settle = useCallback(() => {
    // On its way out it goes on, to the new edge.
    if (isClosing.value) return closeSheet();
    // The list may have become shorter: index 2 with two heights left uses index 1. A closed sheet
    // keeps -1, finds no height and lands at the container's height plus the handle's.
    const index = Math.min(currentSnapIndex.value, snapHeights.length - 1);
    const visible = fitHeights(snapHeights, containerH.value)[index] ?? -HANDLE_HEIGHT;
    translateY.value = containerH.value - visible;
  }, [snapHeights, containerH, currentSnapIndex, translateY, isClosing, closeSheet]);

  const onLayout = useCallback(
    ({ nativeEvent }: LayoutChangeEvent) => {
      const { height } = nativeEvent.layout;
      if (height === containerH.value) return;
      // Stored before settle, which works out the position from it.
      containerH.value = height;
      settle();
    },
    [containerH, settle],
  );

  const settledHeights = useRef(snapHeights);
  useLayoutEffect(() => {
    // Compared by content, as in "300,600", because a parent may pass a new array with the same
    // numbers at each render. Settling then would cut short a running spring or drag.
    const hasChanged = settledHeights.current.join() !== snapHeights.join();
    settledHeights.current = snapHeights;
    if (hasChanged) settle();
  }, [snapHeights, settle]);

  const handle = useMemo(
    () => ({
      snapToIndex: (index: number) => snapToPoint(index),
      // Takes a free height that need not be a snap point. It is not fitted to the container, the
      // current index stays as it was, and onSnapPointChange is not called.
      snapToPosition: (height: number) => {
        setAway(false);
        isClosing.value = false;
        translateY.value = withSpring(containerH.value - height, springConfig);
      },
      expand: () => snapToPoint(snapHeights.length - 1),
      collapse: () => snapToPoint(0),
      close: () => closeSheet(),
      getCurrentIndex: () => currentSnapIndex.value,
    }),
    [snapToPoint, closeSheet, snapHeights, springConfig, translateY, containerH, currentSnapIndex, isClosing],
  );

  return {
    handle,
    gestures,
    onLayout,
    containerH,
    translateY,
    scrollY,
    scrollRef,
    isScrollEnabled,
    isAway,
    closeSheet,
  };
}

export type BottomSheetHandle = ReturnType<typeof useSheet>['handle'];
