import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import type { LayoutChangeEvent } from 'react-native';
import { Gesture } from 'react-native-gesture-handler';
import { cancelAnimation, useSharedValue, withSpring, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { NavigationService } from '@/core/navigation/NavigationService';
import { useRuntimeStore } from '@/core/stores/runtimeStore';
import { facts } from '@/platform/facts';
import { layoutDirection } from '@/platform/layoutDirection';
import { press } from '@/platform/press';
import { useNavHeights, useScreenDimensions } from '@/ui/navigation/navDimensions';
import {
  clampInlineDragX,
  closeFullscreenToBack,
  computeMorphFrames,
  dispatchFullscreenRelease,
  dispatchRelease,
  type FullscreenRelease,
  glide,
  morphProgressForDrag,
  resolveFullscreenRelease,
  resolveSwipeGestureEnabled,
  resolveSwipeRelease,
  type SwipeRelease,
  verticalPath,
} from './controls/swipeGeometry';
import { openPlayingTalk } from './openPlayingTalk';
import { pictureSizeIn } from './pictureSize';
import { PLAYER_MODE } from './playerMode';
import { type AxisLock, resolveAllowHorizontalSwipe, resolveAllowVerticalSwipe, resolveAxisLock } from './swipeLocks';
import { pick, useVideoSession } from './videoPlayerContext';
import { isWithinReach } from './withinReach';

/** A finger that moves less is tapping. */
const ACTIVATION_PX = [-15, 15] as [number, number];
const AXIS_LOCK_PX = 4;
const COMMIT = { duration: 220, easing: glide };
const REVERT = { duration: 200, easing: glide };
const SPRING = { damping: 18, stiffness: 220, mass: 0.5 };
const FULL_EXIT_PX = 90;
/** The device turns back meanwhile. */
const CLOSE_DELAY_MS = 1_000;
/** By then the page that a swipe asked for is there, or will never be. */
const PAGE_DELAY_MS = 2_000;

/** What lies under the finger is not pressed by it as well. */
const cancelPress = () => press.cancel();

const routeKey = () => {
  const route = NavigationService.getCurrentRoute();
  return `${route?.key} ${route?.params?.id}`;
};

/**
 * Swipes and taps on the player. Following the finger and the way home after a release happen on the UI thread; the
 * session and the navigation are told afterwards. The parts of the player, which stand apart, all move by this.
 */
export function usePlayerSwipeGesture() {
  const session = useVideoSession(
    pick(
      'playerMode',
      'source',
      'nextVideoData',
      'nextResolvedUri',
      'videoData',
      'isScrubbing',
      'setSource',
      'setPlayerMode',
      'setMinimizedByUser',
      'watchNext',
    ),
  );
  const { playerMode, source, nextVideoData, nextResolvedUri, videoData, isScrubbing } = session;
  const { header, tabs } = useNavHeights();

  // Without a talk it rests in the page, where the next one begins.
  const isMini = Boolean(source) && playerMode === PLAYER_MODE.MINI;
  const mode = isMini ? 'mini' : 'normal';
  const baseMorph = isMini ? 1 : 0;
  const isConnected = useRuntimeStore((state) => state.isConnected);
  const hasNext = nextVideoData !== undefined && isWithinReach(nextResolvedUri, isConnected);
  const isYoutubeTalk = Boolean(videoData?.youtubeIdentifier);
  const isFull = playerMode === PLAYER_MODE.FULL;
  const enabled = resolveSwipeGestureEnabled(isFull, isScrubbing);
  const isEnabled = enabled.inline || enabled.fullscreen;
  const allowHorizontal = resolveAllowHorizontalSwipe({ isYoutubeTalk, platformOS: facts.facts.os });
  const allowVertical = resolveAllowVerticalSwipe({ isYoutubeTalk });

  const window = useScreenDimensions();
  const { width } = window;
  // Less than the window while the notice of a lost connection lifts the app.
  const [layerHeight, setLayerHeight] = useState<number>();
  const height = layerHeight ?? window.height;
  const isRTL = layoutDirection.isRtl();
  const frames = useMemo(
    () =>
      computeMorphFrames({
        windowWidth: width,
        windowHeight: height,
        headerHeight: header,
        tabsHeight: tabs,
        isRTL,
        picture: pictureSizeIn(window),
      }),
    [window, width, height, header, tabs, isRTL],
  );
  const path = verticalPath(frames);

  /** 0 in the page, 1 in the bar. */
  const morph = useSharedValue(baseMorph);
  const restMorph = useSharedValue(baseMorph);
  const dragX = useSharedValue(0);
  const touchX = useSharedValue(0);
  const touchY = useSharedValue(0);
  const lockedAxis = useSharedValue<AxisLock>(0);
  const isReleaseHandled = useSharedValue(false);

  useEffect(() => {
    restMorph.value = baseMorph;
    morph.value = withTiming(baseMorph, COMMIT);
  }, [baseMorph, morph, restMorph]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another talk begins in its place, wherever the last one was dragged
  useEffect(() => {
    cancelAnimation(dragX);
    dragX.value = 0;
  }, [source, dragX]);

  // What a release does is decided by the session as it is then.
  const latest = useRef({ ...session, hasNext });
  useEffect(() => {
    latest.current = { ...session, hasNext };
  });
  const waiting = useRef<ReturnType<typeof setTimeout> | undefined>(undefined);
  useEffect(() => () => clearTimeout(waiting.current), []);

  const goToInline = useCallback(() => {
    openPlayingTalk(latest.current, { sourceContext: 'MiniPlayer: swipe-up', keepPlaying: true });
    // Should its page never come, the picture must not stay over another one.
    clearTimeout(waiting.current);
    waiting.current = setTimeout(() => {
      morph.value = withTiming(restMorph.value, COMMIT);
    }, PAGE_DELAY_MS);
  }, [morph, restMorph]);

  const commit = useCallback(
    (release: SwipeRelease) => {
      const { setSource, setPlayerMode, setMinimizedByUser, watchNext } = latest.current;
      if (release === 'toMini') setMinimizedByUser(true);
      dispatchRelease(release, {
        setSource,
        setPlayerMode,
        goToInline,
        goToNext: () => void watchNext(),
        closeAndBack: () => {
          setSource(undefined);
          NavigationService.goBack();
        },
      });
    },
    [goToInline],
  );

  const commitFullscreen = useCallback((release: FullscreenRelease) => {
    const { source: swiped, setSource, setPlayerMode, setMinimizedByUser, watchNext } = latest.current;
    dispatchFullscreenRelease(release, {
      exitFullscreen: () => setPlayerMode(PLAYER_MODE.NORMAL),
      toMini: () => {
        setMinimizedByUser(true);
        setPlayerMode(PLAYER_MODE.MINI);
      },
      advance: () => void (latest.current.hasNext && watchNext()),
      closeAfterExit: () => {
        const route = routeKey();
        const handlers = {
          exitFullscreen: setPlayerMode,
          unmountPlayer: () => setSource(undefined),
          goBack: () => NavigationService.goBack(),
        };
        closeFullscreenToBack(handlers, CLOSE_DELAY_MS, (close, delayMs) => {
          clearTimeout(waiting.current);
          waiting.current = setTimeout(() => {
            // Whoever has gone elsewhere or on to another talk meanwhile wants to stay there.
            if (latest.current.source === swiped && routeKey() === route) close();
          }, delayMs);
        });
      },
    });
  }, []);

  const { pictureGesture, barGesture } = useMemo(() => {
    const goHome = () => {
      'worklet';
      morph.value = withTiming(baseMorph, REVERT);
      dragX.value = withSpring(0, SPRING);
    };
    /** From where the finger came down; an event's own translation leaves out the way before the drag was one. */
    const wayOf = (event: { readonly absoluteX: number; readonly absoluteY: number }) => {
      'worklet';
      return { dx: event.absoluteX - touchX.value, dy: event.absoluteY - touchY.value };
    };
    const lock = ({ dx, dy }: { readonly dx: number; readonly dy: number }) => {
      'worklet';
      if (isFull || lockedAxis.value !== 0) return;
      const adx = Math.abs(dx);
      const ady = Math.abs(dy);
      lockedAxis.value = resolveAxisLock({ adx, ady, threshold: AXIS_LOCK_PX, allowHorizontal, allowVertical });
    };
    const pan = () =>
      Gesture.Pan()
        .enabled(isEnabled)
        .activeOffsetX(ACTIVATION_PX)
        .activeOffsetY(ACTIVATION_PX)
        .onBegin(({ absoluteX, absoluteY }) => {
          touchX.value = absoluteX;
          touchY.value = absoluteY;
          lockedAxis.value = 0;
          isReleaseHandled.value = false;
          dragX.value = 0;
        })
        .onStart((event) => {
          scheduleOnRN(cancelPress);
          cancelAnimation(morph);
          // A flick may be over before it moves again.
          lock(wayOf(event));
        })
        .onUpdate((event) => {
          // Without a lock, as in full screen, the picture doesn't follow the finger.
          lock(wayOf(event));
          const { translationX: dx, translationY: dy } = event;
          if (lockedAxis.value === 1) dragX.value = mode === 'mini' ? dx : clampInlineDragX(dx, hasNext);
          if (lockedAxis.value === 2) morph.value = morphProgressForDrag(mode, dy, path);
        })
        .onEnd((event, isReleased) => {
          // Not where the system took the finger away.
          if (!isReleased) return;
          const { dx, dy } = wayOf(event);
          if (isFull) {
            scheduleOnRN(commitFullscreen, resolveFullscreenRelease(dx, dy, FULL_EXIT_PX));
            return;
          }
          const axis = lockedAxis.value;
          lockedAxis.value = 0;
          if (axis === 0) return;
          isReleaseHandled.value = true;
          const release = resolveSwipeRelease({ mode, axis: axis === 1 ? 'x' : 'y', dx, dy, width, path, hasNext });
          scheduleOnRN(commit, release);
          if (release === 'toMini') morph.value = withTiming(1, COMMIT);
          else if (release === 'toInline') morph.value = withTiming(0, COMMIT);
          else goHome();
        })
        .onFinalize(() => {
          if (lockedAxis.value !== 0) {
            lockedAxis.value = 0;
            goHome();
          } else if (!isReleaseHandled.value) {
            // A touch may have stopped a change of mode on its way.
            morph.value = withTiming(restMorph.value, COMMIT);
          }
        });
    const tap = Gesture.Tap()
      .enabled(mode === 'mini')
      .onEnd(() => scheduleOnRN(goToInline));
    return { pictureGesture: Gesture.Race(pan(), tap), barGesture: pan() };
  }, [
    isEnabled,
    isFull,
    allowHorizontal,
    allowVertical,
    mode,
    hasNext,
    baseMorph,
    path,
    width,
    commit,
    commitFullscreen,
    goToInline,
    morph,
    restMorph,
    dragX,
    touchX,
    touchY,
    lockedAxis,
    isReleaseHandled,
  ]);

  return useMemo(() => {
    const onLayout = ({ nativeEvent }: LayoutChangeEvent) => setLayerHeight(nativeEvent.layout.height);
    return { pictureGesture, barGesture, morph, dragX, frames, onLayout };
  }, [pictureGesture, barGesture, morph, dragX, frames]);
}

export type PlayerMotion = ReturnType<typeof usePlayerSwipeGesture>;
