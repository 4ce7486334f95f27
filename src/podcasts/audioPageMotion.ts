// Where the podcast player stands, how it follows a finger and what a release means.
import { useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { Animated, Easing, PanResponder, type PanResponderGestureState } from 'react-native';
import { useAudioSession, useAudioSessionStore } from '@/player/audioPlayerContext';
import { dispatchRelease, resolveSwipeRelease } from '@/player/controls/swipeGeometry';
import { PLAYER_MODE, type PlayerMode } from '@/player/playerMode';
import { useNavHeights, useScreenDimensions } from '@/ui/navigation/navDimensions';
import { useOfflineLift } from '@/ui/OfflineToaster';
import { useTabletMetrics } from '@/ui/tablet';
import {
  AUDIO_LIVE_TRIGGER_FRACTION,
  audioPageDragOffset,
  buildAudioMiniReleaseHandlers,
  shouldClaimAudioSwipe,
  shouldLiveCollapseAudioPage,
} from './audioSwipeRules';

const AUDIO_DOCK_ANIM_MS = 500;

/**
 * Distance and opacity at the end of a sideways fade: 200 px to either side gives 0.8, and beyond
 * 400 px it stays at 0.6.
 */
const FADE_WIDTH = 400;
const FADED = 0.6;

/** Lists go on drawing their rows meanwhile. */
const DRIVEN_HERE = { useNativeDriver: false, isInteraction: false };

/**
 * An animation started on a value stops the one running on it and begins where that one was. A
 * mode that changes back halfway therefore turns round without a jump.
 */
const dockTo = (value: Animated.Value, toValue: number) =>
  Animated.timing(value, {
    toValue,
    duration: AUDIO_DOCK_ANIM_MS,
    easing: Easing.out(Easing.cubic),
    ...DRIVEN_HERE,
  }).start();
const springBack = (value: Animated.Value) => Animated.spring(value, { toValue: 0, ...DRIVEN_HERE }).start();

/** The top edge of the page or bar, in px from the top of the screen. The bar rides on the notice of a lost connection. */
export function useAudioPlayerAnimation(mode: PlayerMode) {
  const { height } = useScreenDimensions();
  const { tabs } = useNavHeights();
  const { audioMiniPlayerHeight } = useTabletMetrics();
  const lift = useOfflineLift();
  // The two ends of the way: 0 is the full page at the top, 1 the bar at the bottom.
  const place = mode === PLAYER_MODE.MINI ? 1 : 0;
  const [way] = useState(() => new Animated.Value(place));
  // The place last animated to. It equals place on the first run, so a player that mounts as a bar
  // stands there at once instead of sliding down.
  const settled = useRef(place);
  useLayoutEffect(() => {
    if (settled.current === place) return;
    settled.current = place;
    dockTo(way, place);
  }, [way, place]);

  // On a screen 800 high with tabs of 50 and a bar of 60, the bar's top is at 690. It can't go
  // above the screen's edge, however low the screen.
  const dock = Math.max(0, height - tabs - audioMiniPlayerHeight);
  // Halfway down, with a lift of 40, the top is at 0.5 × (690 - 40) = 325. For the full page the
  // product is 0, so the lift moves only what is on its way or docked. New measurements rebuild
  // the product, while way keeps its progress.
  const topAnim = useMemo(() => Animated.multiply(way, Animated.subtract(dock, lift)), [way, dock, lift]);
  return {
    topAnim,
    /** How far it still is from the bar's place, from 1 to 0. */
    distanceAnim: useMemo(() => way.interpolate({ inputRange: [0, 1], outputRange: [1, 0] }), [way]),
  };
}

/**
 * Turns one finger into movement and mode changes, for page and bar alike. Moves go to dragX and
 * dragY, which the styles read without a render. The mode changes either during the drag, once it
 * has gone far enough, or on release.
 */
export function useAudioMiniSwipe() {
  const session = useAudioSessionStore();
  const isMini = useAudioSession(({ playerMode }) => playerMode === PLAYER_MODE.MINI);
  const size = useScreenDimensions();
  // The responder outlives changes of size, so it reads the dimensions through this ref while a
  // gesture runs.
  const latestSize = useRef(size);
  latestSize.current = size;
  const [dragX] = useState(() => new Animated.Value(0));
  const [dragY] = useState(() => new Animated.Value(0));

  // The page is drawn with dragY as well. An offset left from pulling the bar up would leave it
  // that far above its place.
  useEffect(() => {
    if (isMini) return;
    dragX.setValue(0);
    dragY.setValue(0);
  }, [isMini, dragX, dragY]);

  // The dependencies stay the same between renders, and so does the responder. Rebuilding it
  // during a drag would lose isDone and before.
  const { panHandlers, setSeeking, setPageScrollAtTop } = useMemo(() => {
    // Changed in place by the two setters, without a render, and read whenever a move asks to be
    // claimed.
    const circumstances = { isSeeking: false, pageScrollAtTop: true };
    /** The mode has changed under the finger: the rest of its way means nothing. */
    let isDone = false;
    /** How far the finger went before the player began to follow it. It counts, but makes nothing jump. */
    let before = { dx: 0, dy: 0 };

    // Docking moves dragY with the duration and easing of the way to the bar, so that both run as
    // one movement.
    const comeToRest = (isDocking: boolean) => {
      springBack(dragX);
      if (isDocking) dockTo(dragY, 0);
      else springBack(dragY);
    };
    // The page moves by what came after the grant, while the threshold is tested with the whole
    // way: 12 px before and 100 since count as 112.
    const followPage = (dy: number) => {
      dragY.setValue(audioPageDragOffset(dy));
      if (!shouldLiveCollapseAudioPage(before.dy + dy, latestSize.current.height)) return;
      isDone = true;
      session.getState().setPlayerMode(PLAYER_MODE.MINI);
      comeToRest(true);
    };
    // The longer axis of the whole way wins, and sideways wins a tie. A mostly downward drag moves
    // nothing, and Math.min keeps the bar from sinking below its place.
    const followBar = (dx: number, dy: number) => {
      if (Math.abs(before.dx + dx) >= Math.abs(before.dy + dy)) {
        dragX.setValue(dx);
      } else if (before.dy + dy < 0) {
        dragY.setValue(Math.min(0, dy));
        // The signs are turned because the rule measures downward: 10 px up before the grant and
        // 90 since give 100.
        if (!shouldLiveCollapseAudioPage(-before.dy - dy, latestSize.current.height)) return;
        isDone = true;
        session.getState().setPlayerMode(PLAYER_MODE.NORMAL);
      }
    };
    const release = (gesture: PanResponderGestureState) => {
      // The mode was switched during the drag; deciding again could switch it back.
      if (isDone) return;
      const [dx, dy] = [before.dx + gesture.dx, before.dy + gesture.dy];
      const { width, height } = latestSize.current;
      const decision = resolveSwipeRelease({
        mode: session.getState().playerMode === PLAYER_MODE.MINI ? 'mini' : 'normal',
        axis: Math.abs(dx) >= Math.abs(dy) ? 'x' : 'y',
        dx,
        dy,
        width,
        path: height,
        hasNext: false,
      });
      dispatchRelease(decision, buildAudioMiniReleaseHandlers(session.getState()));
      // Runs after the handlers for every decision, so that no offset of the finger is left over.
      comeToRest(decision === 'toMini');
    };

    const responder = PanResponder.create({
      onMoveShouldSetPanResponder: (_event, { dx, dy }) => {
        // Overwritten at each question, so the distance at the moment of the claim is what
        // remains. PanResponder counts dx and dy from zero again at the grant.
        before = { dx, dy };
        return shouldClaimAudioSwipe({ mode: session.getState().playerMode, dx, dy, ...circumstances });
      },
      onPanResponderGrant: () => {
        isDone = false;
      },
      onPanResponderMove: (_event, { dx, dy }) => {
        if (isDone) return;
        if (session.getState().playerMode === PLAYER_MODE.MINI) followBar(dx, dy);
        else followPage(dy);
      },
      onPanResponderRelease: (_event, gesture) => release(gesture),
      // The gesture went to another responder: nothing is decided, and the player springs back.
      onPanResponderTerminate: () => comeToRest(false),
    });
    return {
      panHandlers: responder.panHandlers,
      setSeeking: (isSeeking: boolean) => {
        circumstances.isSeeking = isSeeking;
      },
      setPageScrollAtTop: (isAtTop: boolean) => {
        circumstances.pageScrollAtTop = isAtTop;
      },
    };
  }, [session, dragX, dragY]);

  // The two fades are multiplied, and clamping holds each at its last value outside its range. A
  // downward drag, where dragY is positive, doesn't fade. The page gets the vertical shift alone,
  // with neither fade nor sideways movement.
  const { dragStyle, pageDragStyle } = useMemo(() => {
    const fadeX = { inputRange: [-FADE_WIDTH, 0, FADE_WIDTH], outputRange: [FADED, 1, FADED] };
    const fadeY = { inputRange: [-AUDIO_LIVE_TRIGGER_FRACTION * size.height, 0], outputRange: [0, 1] };
    const opacity = Animated.multiply(
      dragX.interpolate({ ...fadeX, extrapolate: 'clamp' }),
      dragY.interpolate({ ...fadeY, extrapolate: 'clamp' }),
    );
    return {
      dragStyle: { opacity, transform: [{ translateX: dragX }, { translateY: dragY }] },
      pageDragStyle: { transform: [{ translateY: dragY }] },
    };
  }, [dragX, dragY, size.height]);

  return { panHandlers, dragStyle, pageDragStyle, setSeeking, setPageScrollAtTop };
}
