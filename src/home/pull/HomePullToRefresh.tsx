/*
 * A downward drag at the top of home moves the page and, if long enough, starts a refresh. The pan
 * handlers write pullY on the UI thread and schedule begin, then either cancel or triggerRefresh,
 * on the logic thread. triggerRefresh springs the page to its rest below the atom and hands over
 * to the controller; when `refreshing` falls, a layout effect puts the page back. The scroll
 * handler keeps offset up to date, by which the pan decides whether a drag may become a pull.
 */
import {
  type Ref,
  type RefObject,
  useCallback,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { type ScrollView, type ScrollViewProps, StyleSheet, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Reanimated, {
  useAnimatedScrollHandler,
  useAnimatedStyle,
  useSharedValue,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import loader from '@/assets/animations/loader.json';
import {
  getHomePreparationState,
  noteHomeTouched,
  setHomePullAtomVisible,
  subscribeHomePreparation,
} from '@/homeContent/homePreparation';
import { Animation } from '@/platform/animation';
import { press } from '@/platform/press';
import { scrolling } from '@/platform/scrolling';
import { useSteadyTopInset } from '@/ui/useSteadyTopInset';
import {
  ATOM_SIZE,
  ATOM_TOP_OFFSET,
  canStartPullFromOffset,
  getRefreshRestOffset,
  PULL_DAMPING,
  PULL_START_THRESHOLD,
  PULL_TRIGGER_DISTANCE,
  SIDEWAYS_BAND,
} from './geometry';
import { type RefreshCallbacks, usePullRefreshController } from './usePullRefreshController';

const PULL_SPRING = { damping: 25, stiffness: 360 };
const SLIDE_BACK = { duration: 180 };
/**
 * Larger than its 36-point box: centred there, the drawing reaches 2.25 points past each edge.
 */
const ATOM_DRAWING_SIZE = 40.5;
const FRAME_MS = 16;

export interface HomePullHandle {
  /** As if the page had been pulled far enough. */
  triggerRefresh(): void;
}

/**
 * onScroll is declared anew because the page's own animated handler takes its place on the scroll
 * view; the caller is told the vertical offset alone.
 */
interface Props extends Omit<ScrollViewProps, 'onScroll' | 'scrollEventThrottle'>, RefreshCallbacks {
  /** A pull or a refresh is going on, or is over. */
  readonly onPullActivityChange?: (isActive: boolean) => void;
  readonly scrollRef?: RefObject<ScrollView | null>;
  readonly onScroll?: (event: { nativeEvent: { contentOffset: { y: number } } }) => void;
  readonly ref?: Ref<HomePullHandle>;
}

/** Home's page, which a finger pulls down for newer talks. */
export function HomePullToRefresh({
  onRefresh,
  onPullStart,
  onRefreshComplete,
  onRefreshError,
  onPullActivityChange,
  scrollRef,
  onScroll,
  ref,
  ...scrollProps
}: Props) {
  const controller = usePullRefreshController({ onRefresh, onPullStart, onRefreshComplete, onRefreshError });
  const { refreshing, beginPull, beginRefresh } = controller;
  const [isPulling, setPulling] = useState(false);
  useReportedActivity(isPulling || refreshing, onPullActivityChange);
  usePullAtomMark(refreshing);

  const restOffset = getRefreshRestOffset(useSteadyTopInset());
  const pullY = useSharedValue(0);
  const offset = useSharedValue(0);
  // Writing the plain value also stops a spring or a slide that is still running, so the page goes
  // back at once.
  useLayoutEffect(() => {
    if (!refreshing) pullY.value = 0;
  }, [refreshing, pullY]);

  const begin = useCallback(() => {
    press.cancel();
    setPulling(true);
    beginPull();
  }, [beginPull]);
  const cancel = useCallback(() => setPulling(false), []);
  // Serves both a released pull and the ref handle, so the spring starts from wherever the page
  // is: pulled down, or still at 0.
  const triggerRefresh = useCallback(() => {
    setPulling(false);
    pullY.value = withSpring(restOffset, PULL_SPRING);
    void beginRefresh();
  }, [beginRefresh, pullY, restOffset]);
  useImperativeHandle(ref, () => ({ triggerRefresh }), [triggerRefresh]);

  const { pan, native } = usePullGesture({ pullY, offset, begin, cancel, triggerRefresh });

  const mover = useRef<View>(null);
  // The page begins at its top, in step with wasAtTop; after this tellScroll passes on changes
  // alone.
  useEffect(() => scrolling.wantDownwardDrags(mover.current, true), []);
  const latestOnScroll = useRef(onScroll);
  latestOnScroll.current = onScroll;
  const wasAtTop = useRef(true);
  // Hears of every scroll event but calls wantDownwardDrags only on crossing the tolerance of 2
  // points: offsets 0, 1, 3, 50, 2 give false at 3 and true at 2. The caller's handler is read
  // from a ref, so this function stays the same across renders.
  const tellScroll = useCallback((y: number) => {
    const isAtTop = canStartPullFromOffset(y);
    if (isAtTop !== wasAtTop.current) scrolling.wantDownwardDrags(mover.current, isAtTop);
    wasAtTop.current = isAtTop;
    latestOnScroll.current?.({ nativeEvent: { contentOffset: { y } } });
  }, []);
  const scrollHandler = useAnimatedScrollHandler(({ contentOffset }) => {
    // Written here, on the UI thread, so that the pan need not wait for the logic thread to know
    // the offset.
    offset.value = contentOffset.y;
    scheduleOnRN(tellScroll, contentOffset.y);
  });

  const moved = useAnimatedStyle(() => ({ transform: [{ translateY: pullY.value }] }));
  // The atom stands outside the moving view and keeps its place while the page slides. scrollProps
  // are spread first, so they cannot replace the ref, the scroll handler or the throttle.
  return (
    <View style={styles.fill} onStartShouldSetResponderCapture={noteTouch} testID="HomePullToRefreshRoot">
      {refreshing && (
        <View style={styles.atom} testID="PullToRefreshAtom">
          <Animation source={loader} style={styles.drawing} isLooping />
        </View>
      )}
      <GestureDetector gesture={pan} touchAction="auto" userSelect="auto">
        <Reanimated.View ref={mover} style={[styles.fill, moved]}>
          <GestureDetector gesture={native} userSelect="auto">
            <Reanimated.ScrollView
              {...scrollProps}
              ref={scrollRef as never}
              onScroll={scrollHandler}
              scrollEventThrottle={FRAME_MS}
            />
          </GestureDetector>
        </Reanimated.View>
      </GestureDetector>
    </View>
  );
}

const noteTouch = () => {
  noteHomeTouched();
  return false; // the touch itself is for the page
};

type Shared = ReturnType<typeof useSharedValue<number>>;

interface PullParts {
  /** How far the page is pulled down. */
  readonly pullY: Shared;
  /** How far it is scrolled. */
  readonly offset: Shared;
  readonly begin: () => void;
  readonly cancel: () => void;
  readonly triggerRefresh: () => void;
}

/** Follows the finger on the UI thread; the logic thread hears of the begin and the end of a pull alone. */
function usePullGesture({ pullY, offset, begin, cancel, triggerRefresh }: PullParts) {
  // Shared values, not refs: the gesture's handlers run on the UI thread and must remember these
  // from one event to the next.
  const fingerStart = useSharedValue(0);
  const isFromTop = useSharedValue(false);
  const hasStarted = useSharedValue(false);
  // The pan names the scroll view's native gesture, so both may be active at once instead of one
  // shutting out the other. It activates after 12 points downwards and fails after 16 sideways.
  return useMemo(() => {
    const native = Gesture.Native();
    const pan = Gesture.Pan()
      .activeOffsetY(PULL_START_THRESHOLD)
      .failOffsetX([-SIDEWAYS_BAND, SIDEWAYS_BAND])
      .maxPointers(1)
      .simultaneousWithExternalGesture(native)
      .onBegin(({ absoluteY }) => {
        // Measured on the window, since the view that carries the gesture moves with the pull and
        // would shift its own coordinates.
        fingerStart.value = absoluteY;
        // Decided as the finger lands: a drag that begins further down and scrolls up to the top
        // does not turn into a pull.
        isFromTop.value = canStartPullFromOffset(offset.value);
        hasStarted.value = false;
      })
      .onUpdate(({ absoluteY }) => {
        // The gesture's own translation leaves out the way to its activation.
        const travel = absoluteY - fingerStart.value;
        // These conditions hold back only a pull that has not started; a started one follows the
        // finger until it ends.
        if (!hasStarted.value && (!isFromTop.value || !canStartPullFromOffset(offset.value) || travel <= 0)) return;
        // A finger that goes back up takes the page with it.
        pullY.value = Math.max(0, travel) * PULL_DAMPING;
        if (hasStarted.value || travel <= PULL_START_THRESHOLD) return;
        hasStarted.value = true;
        scheduleOnRN(begin);
      })
      .onEnd((_event, isReleased) => {
        if (!hasStarted.value) return;
        hasStarted.value = false;
        // Both sides are damped: the page must stand at 88 × 0.5 = 44 points. A finger 100 points
        // down gives 50 and refreshes; 80 gives 40 and slides back.
        if (isReleased && pullY.value >= PULL_TRIGGER_DISTANCE * PULL_DAMPING) {
          scheduleOnRN(triggerRefresh);
        } else {
          // Short of it, or taken away by the system.
          pullY.value = withTiming(0, SLIDE_BACK);
          scheduleOnRN(cancel);
        }
      });
    return { pan, native };
  }, [pullY, offset, fingerStart, isFromTop, hasStarted, begin, cancel, triggerRefresh]);
}

/** Also tells that it is over when the page goes in the middle of it. */
function useReportedActivity(isActive: boolean, onChange: Props['onPullActivityChange']): void {
  const latest = useRef(onChange);
  latest.current = onChange;
  // Depends on isActive alone, so a new callback from the caller does not report an end and a new
  // beginning.
  useEffect(() => {
    if (!isActive) return;
    latest.current?.(true);
    return () => latest.current?.(false);
  }, [isActive]);
}

/** While the atom turns, the tab bar hides its own sign of a sync. Leaving home clears the mark, coming back sets it. */
function usePullAtomMark(refreshing: boolean): void {
  useEffect(() => {
    // Kept for the whole refresh: the mark is cleared for the identity it was set for, even if
    // another has come since.
    const { identity } = getHomePreparationState();
    if (!refreshing || identity === null) return;
    setHomePullAtomVisible(identity, true);
    let wasVisible = getHomePreparationState().visible;
    const unsubscribe = subscribeHomePreparation(() => {
      const { visible } = getHomePreparationState();
      const isBack = visible && !wasVisible;
      // Noted before the mark is set: should that call this listener again, isBack is false and it
      // goes no further.
      wasVisible = visible;
      if (isBack) setHomePullAtomVisible(identity, true);
    });
    return () => {
      unsubscribe();
      setHomePullAtomVisible(identity, false);
    };
  }, [refreshing]);
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  atom: {
    position: 'absolute',
    top: ATOM_TOP_OFFSET,
    alignSelf: 'center',
    width: ATOM_SIZE,
    height: ATOM_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    zIndex: 1,
    pointerEvents: 'none',
  },
  drawing: { width: ATOM_DRAWING_SIZE, height: ATOM_DRAWING_SIZE },
});
