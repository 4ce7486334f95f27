import { useCallback, useEffect, useMemo, useRef } from 'react';
import { StyleSheet, View, type ViewProps } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Reanimated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { colors } from '@/ui/colors';

interface Props {
  /** From 0 to 1; has no say while a finger holds the thumb. */
  readonly value: number;
  /** Else touches end here, too, and leave the thumb where it is. */
  readonly canSeek: boolean;
  /** What a key press moves the thumb by. */
  readonly step?: number;
  readonly label: string;
  readonly spokenValue: string;
  readonly onSlidingStart: () => void;
  readonly onValueChange: (value: number) => void;
  readonly onSlidingComplete: (value: number) => void;
  readonly testID?: string;
}

interface Keyboard {
  onKeyDown(event: { readonly nativeEvent: { readonly key: string } }): void;
}

const HEIGHT = 40;
const THUMB = 14;
const TRACK = 3;
/** Fine enough for a second of the longest talk. */
const GRAIN = 10_000;
const HELD_SCALE = 1.4;
const DEFAULT_STEP = 0.05;

/**
 * The thumb follows the finger on the UI thread. The touch belongs to the bar from its first moment, so no swipe of the
 * player and no scrolling page takes it over, and the release is told whatever becomes of the bar meanwhile.
 */
export function SeekBar({ value, canSeek, step = DEFAULT_STEP, label, spokenValue, testID, ...handlers }: Props) {
  const width = useSharedValue(0);
  const position = useSharedValue(value);
  const isHeld = useSharedValue(false);
  const isAwake = useSharedValue(canSeek);

  useEffect(() => {
    isAwake.value = canSeek;
  }, [canSeek, isAwake]);
  useEffect(() => {
    if (!isHeld.value) position.value = value;
  }, [value, position, isHeld]);

  // The gesture lives through many drawings; it tells the latest handlers, and nobody once the bar is gone.
  const latest = useRef<typeof handlers | null>(handlers);
  useEffect(() => {
    latest.current = handlers;
  });
  useEffect(
    () => () => {
      latest.current = null;
    },
    [],
  );
  const start = useCallback(() => latest.current?.onSlidingStart(), []);
  const change = useCallback((next: number) => latest.current?.onValueChange(next), []);
  const complete = useCallback((next: number) => latest.current?.onSlidingComplete(next), []);

  const gesture = useMemo(() => {
    const follow = (x: number) => {
      'worklet';
      const room = width.value - THUMB;
      const part = room > 0 ? Math.min(Math.max((x - THUMB / 2) / room, 0), 1) : 0;
      position.value = Math.round(part * GRAIN) / GRAIN;
      scheduleOnRN(change, position.value);
    };
    return (
      Gesture.Pan()
        .manualActivation(true)
        .onTouchesDown((event, state) => {
          const [touch] = event.allTouches;
          if (!touch || isHeld.value) return;
          state.activate();
          if (!isAwake.value) return;
          isHeld.value = true;
          scheduleOnRN(start);
          follow(touch.x);
        })
        // Also while the finger has strayed above or below the bar.
        .onUpdate(({ x }) => {
          if (isHeld.value) follow(x);
        })
        .onFinalize(() => {
          if (!isHeld.value) return;
          isHeld.value = false;
          scheduleOnRN(complete, position.value);
        })
    );
  }, [width, position, isHeld, isAwake, start, change, complete]);

  // In parts of their own width, so that they are in place before the bar knows how wide it is.
  const played = useAnimatedStyle(() => ({ transform: [{ translateX: `${(position.value - 1) * 100}%` }] }));
  const way = useAnimatedStyle(() => ({ transform: [{ translateX: `${position.value * 100}%` }] }));
  const thumb = useAnimatedStyle(() => ({
    transform: [{ scale: withTiming(isHeld.value ? HELD_SCALE : 1, { duration: 120 }) }],
  }));

  const moveBy = (difference: number) => {
    const next = Math.min(Math.max(value + difference, 0), 1);
    handlers.onSlidingStart();
    handlers.onSlidingComplete(next);
  };
  // Views hear keys, only their type doesn't say so.
  const keyboard: ViewProps & Keyboard = {
    onKeyDown: ({ nativeEvent: { key } }) => {
      if (key === 'ArrowRight') moveBy(step);
      if (key === 'ArrowLeft') moveBy(-step);
    },
  };

  return (
    <GestureDetector gesture={gesture}>
      <View
        accessible
        accessibilityRole="adjustable"
        accessibilityLabel={label}
        aria-valuemin={0}
        aria-valuemax={100}
        aria-valuenow={Math.round(value * 100)}
        aria-valuetext={spokenValue}
        accessibilityActions={ACTIONS}
        onAccessibilityAction={({ nativeEvent }) => moveBy(nativeEvent.actionName === 'increment' ? step : -step)}
        tabIndex={0}
        {...keyboard}
        onLayout={({ nativeEvent }) => {
          width.value = nativeEvent.layout.width;
        }}
        style={styles.bar}
        testID={testID}
      >
        <View style={styles.track} pointerEvents="none">
          <Reanimated.View style={[styles.played, played]} />
        </View>
        <Reanimated.View style={[styles.way, way]} pointerEvents="none">
          <Reanimated.View style={[styles.thumb, thumb]} />
        </Reanimated.View>
      </View>
    </GestureDetector>
  );
}

const ACTIONS = [{ name: 'increment' }, { name: 'decrement' }];

const styles = StyleSheet.create({
  bar: { height: HEIGHT, justifyContent: 'center' },
  track: { height: TRACK, borderRadius: TRACK / 2, backgroundColor: colors.gray1, overflow: 'hidden' },
  played: { height: TRACK, width: '100%', backgroundColor: colors.red1 },
  way: { position: 'absolute', left: 0, right: THUMB, top: (HEIGHT - THUMB) / 2 },
  thumb: {
    width: THUMB,
    height: THUMB,
    borderRadius: THUMB / 2,
    backgroundColor: colors.red1,
  },
});
