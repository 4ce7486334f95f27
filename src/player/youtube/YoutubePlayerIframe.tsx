/*
 * Shows a YouTube frame under a black cover until it is ready, and lets the session's player mode
 * decide between the small picture and full screen. When the frame reports ready, prepare starts
 * following its playback, waits until that is prepared and only then lifts the cover and lets the
 * frame play. State changes are translated and passed to the listeners, and seeks arrive through a
 * ref shared with the session. Two hooks look after the time before readiness: one loads the frame
 * again after a lost network, the other pauses a talk left waiting too long.
 */
import { type RefObject, useCallback, useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { DEVICE_ORIENTATIONS, IMediaPlayerPlaybackState } from '@/core/enums';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { isFresh } from '@/core/isFresh';
import { useRuntimeStore } from '@/core/stores/runtimeStore';
import { useTranslate } from '@/i18n/LocaleProvider';
import { backButton } from '@/platform/backButton';
import { YoutubeFrame } from '@/platform/youtubePlayer';
import type { YoutubeFrameHandle, YoutubeState } from '@/platform/youtubePlayer/types';
import { colors } from '@/ui/colors';
import { fillParent } from '@/ui/fillParent';
import { IconChevron } from '@/ui/icons';
import { GUTTER_HORIZONTAL } from '@/ui/metrics';
import { useScreenDimensions } from '@/ui/navigation/navDimensions';
import { Touchable } from '@/ui/Touchable';
import { useOrientation } from '@/ui/useOrientation';
import { useFullscreenTransition } from '../fullscreenTransition';
import { pictureSizeIn } from '../pictureSize';
import { PLAYER_MODE } from '../playerMode';
import { GOES_ON_MS } from '../rules';
import { SpinnerArc } from '../SpinnerArc';
import { pick, useVideoSession } from '../videoPlayerContext';
import { type FollowedPlayback, followPlayback, type PlaybackListeners } from './followPlayback';
import { YoutubePlayerFullscreenButton } from './YoutubePlayerFullscreenButton';

export interface YoutubePlayerIframeProps {
  readonly currentMedia: {
    readonly youtubeIdentifier?: string;
    readonly title?: string;
    /** From 0 to 1. */
    readonly initialProgress?: number;
    /** Where the length is known already: a player that is to rest would play once it is sought. */
    readonly startSec?: number;
  };
  /**
   * Has a say only once the frame is prepared; until then the frame is told not to play, whatever
   * this holds.
   */
  readonly isPaused: boolean;
  /** Holds the way to seek while this player is there. */
  readonly seekFunctionRef: RefObject<((seconds: number) => void) | null>;
  readonly listeners: PlaybackListeners & {
    onChangePlaybackState(state: IMediaPlayerPlaybackState): void;
    onPlaybackRateChange(rate: number): void;
  };
}

const PARAMETERS = {
  showClosedCaptions: true,
  controls: true,
  iv_load_policy: 3,
  rel: false,
  color: 'red',
  preventFullScreen: true, // ours turns the device as well
} as const;

const { PLAYING, PAUSED, ENDED, BUFFERING } = IMediaPlayerPlaybackState;
/**
 * A frame that hasn't started counts as buffering, so the listeners hear of waiting and not of a
 * pause.
 */
const STATES: Readonly<Record<YoutubeState, IMediaPlayerPlaybackState>> = {
  playing: PLAYING,
  paused: PAUSED,
  ended: ENDED,
  buffering: BUFFERING,
  unstarted: BUFFERING,
};

/** The identifier becomes part of a page. */
const isIdentifier = (identifier: string) => /^[\w-]+$/.test(identifier);

const reportError = (error: unknown) => ErrorTracker.logError('YoutubePlayerIFrame', error);

/** In full screen, the largest picture that fits the window. */
function usePictureSize(isFull: boolean) {
  const window = useScreenDimensions();
  if (!isFull) return pictureSizeIn(window);
  // Each side is capped by what 16:9 allows for the other. A window of 800 by 360 gives 640 by
  // 360, since 360 * 16 / 9 is 640; one of 360 by 800 gives 360 by 202.5.
  const { width, height } = window;
  return { width: Math.min(width, (height * 16) / 9), height: Math.min(height, (width * 9) / 16) };
}

/**
 * Raised for a player that lost the network before it was ready: its page doesn't try again by itself. It does so in sight,
 * since it then begins to play.
 */
function useLoadCount(isReady: boolean): number {
  // A network state that isn't known yet counts as connected, so it marks nothing as broken.
  const isConnected = useRuntimeStore((state) => state.isConnected !== false);
  const isInSight = useRuntimeStore((state) => state.appState !== 'background');
  const isBroken = useRef(false);
  const [count, setCount] = useState(0);
  useEffect(() => {
    // Readiness wipes the mark, and a network lost after that leads to no new load.
    if (isReady) isBroken.current = false;
    else if (!isConnected) isBroken.current = true;
    else if (isBroken.current && isInSight) {
      // Wiped before the count goes up, so that one outage brings one new load and not another
      // with each later run of this effect.
      isBroken.current = false;
      // The count is the frame's key, so raising it makes React drop the old frame and mount a new
      // one.
      setCount((loads) => loads + 1);
    }
  }, [isReady, isConnected, isInSight]);
  return count;
}

/** A talk that had yet to begin when the app was left rests after a while, like one that broke off. */
function useRestWhenPutAway(isReady: boolean): void {
  const setIsPlayingLocal = useVideoSession((session) => session.setIsPlayingLocal);
  const isInSight = useRuntimeStore((state) => state.appState !== 'background');
  // The moment the app was left with the player not ready; undefined while there is nothing to
  // measure.
  const leftAt = useRef<number>(undefined);
  useEffect(() => {
    if (!isInSight) {
      // Keeps the first moment if the effect runs again while the app is away, so the wait isn't
      // measured too short.
      if (!isReady) leftAt.current ??= Date.now();
      return;
    }
    // Only a talk still not ready on return is put to rest, and only when the absence has
    // outlasted GOES_ON_MS.
    if (!isReady && leftAt.current !== undefined && !isFresh(leftAt.current, GOES_ON_MS)) setIsPlayingLocal(false);
    // Forgotten on every return, so the next absence is measured from its own start.
    leftAt.current = undefined;
  }, [isReady, isInSight, setIsPlayingLocal]);
}

/** YouTube's own player, with a full screen that follows the session's mode. */
export function YoutubePlayerIframe({ currentMedia, isPaused, seekFunctionRef, listeners }: YoutubePlayerIframeProps) {
  const { youtubeIdentifier = '', title = '', initialProgress, startSec = 0 } = currentMedia;
  // A press on the buttons below is only a request: the session checks it against the current
  // route and may settle on another mode. The layout therefore follows playerMode and not the
  // press.
  const { playerMode, setPlayerMode } = useVideoSession(pick('playerMode', 'setPlayerMode'));
  const isFull = playerMode === PLAYER_MODE.FULL;
  const { showFullscreenOverlay, fullscreenOverlayStyle } = useFullscreenTransition(playerMode);
  const size = usePictureSize(isFull);
  const frame = useRef<YoutubeFrameHandle>(null);
  const followed = useRef<FollowedPlayback>(undefined);
  const [isPrepared, setPrepared] = useState(false);
  // Fixed on mount, so later renders hand the frame the same parameters. The start is in whole
  // seconds and left out below one: 42.7 becomes 42, and 0.5 adds no start at all.
  const [parameters] = useState(() => ({ ...PARAMETERS, ...(startSec >= 1 && { start: Math.floor(startSec) }) }));
  const loadCount = useLoadCount(isPrepared);
  useRestWhenPutAway(isPrepared);
  const isPlayable = isIdentifier(youtubeIdentifier);

  // An identifier with other characters than letters, digits, underscore and hyphen is reported
  // and gets no frame, so the cover stays. An empty one is no error and draws nothing.
  useEffect(() => {
    if (youtubeIdentifier && !isPlayable) reportError(new Error('invalid_parameter'));
  }, [youtubeIdentifier, isPlayable]);

  useEffect(() => {
    const seek = (seconds: number) => frame.current?.seek(seconds);
    seekFunctionRef.current = seek;
    return () => {
      // Takes away only its own function: another player may have put its seek here before this
      // cleanup runs, and that one must stay.
      if (seekFunctionRef.current === seek) seekFunctionRef.current = null;
    };
  }, [seekFunctionRef]);

  useEffect(() => {
    // Looks up the ref when called, since the following is set up later, in prepare, and replaced
    // after each new load.
    const stopFollowing = () => followed.current?.stop();
    // The press goes on to the page, which takes the player away. In full screen it does not come this far.
    const stopListening = backButton.subscribe(() => {
      stopFollowing();
      return false;
    });
    return () => {
      stopListening();
      stopFollowing();
    };
  }, []);

  const prepare = useCallback(async () => {
    // The frame may be gone by the time its ready call arrives.
    if (!frame.current) return;
    // A reloaded frame gets here again; without this the former following would go on beside the
    // new one, with the same listeners.
    followed.current?.stop();
    followed.current = followPlayback(frame.current, initialProgress, listeners);
    // Playing and the lifting of the cover both hang on isPrepared, so neither happens before this
    // resolves.
    await followed.current.prepared;
    setPrepared(true);
  }, [initialProgress, listeners]);

  // Stands below all hooks, which React needs to run in the same order on every render.
  if (!youtubeIdentifier) return null;
  return (
    <View style={styles.container}>
      <View style={[styles.picture, size]} pointerEvents="box-none">
        {isPlayable && (
          <YoutubeFrame
            key={loadCount}
            ref={frame}
            videoId={youtubeIdentifier}
            title={title}
            {...size}
            play={isPrepared && !isPaused}
            initialPlayerParams={parameters}
            onReady={prepare}
            onChangeState={(state) => listeners.onChangePlaybackState(STATES[state])}
            onPlaybackRateChange={listeners.onPlaybackRateChange}
            onError={reportError}
          />
        )}
        {!isPrepared && (
          <View style={styles.cover}>
            <SpinnerArc />
          </View>
        )}
      </View>
      {isPrepared && !isFull && <YoutubePlayerFullscreenButton onPress={() => setPlayerMode(PLAYER_MODE.FULL)} />}
      {isFull && <FullscreenBackButton onPress={() => setPlayerMode(PLAYER_MODE.NORMAL)} />}
      {showFullscreenOverlay && <Animated.View style={[styles.flash, fullscreenOverlayStyle]} pointerEvents="none" />}
    </View>
  );
}

function FullscreenBackButton({ onPress }: { readonly onPress: () => void }) {
  const t = useTranslate();
  // Turning the device moves the button: 56 from the top in portrait, 16 otherwise.
  const isPortrait = useOrientation() === DEVICE_ORIENTATIONS.PORTRAIT;
  return (
    <Touchable
      onPress={onPress}
      accessibilityLabel={t('a11y.player.exitFullscreen')}
      style={[styles.back, { top: isPortrait ? 56 : 16 }]}
      testID="YoutubePlayer_FullscreenBackButton"
    >
      <IconChevron.Left color={colors.white1} />
    </Touchable>
  );
}

/**
 * The cover lies inside the picture and hides just the frame, whereas the flash belongs to the
 * container and is drawn last, over the buttons too.
 */
const styles = StyleSheet.create({
  container: { flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: colors.black0 },
  picture: { overflow: 'hidden' },
  cover: { ...fillParent, zIndex: 10, alignItems: 'center', justifyContent: 'center', backgroundColor: colors.black0 },
  back: {
    position: 'absolute',
    left: GUTTER_HORIZONTAL,
    zIndex: 10,
    width: 32,
    height: 32,
    alignItems: 'center',
    justifyContent: 'center',
  },
  flash: { ...fillParent, backgroundColor: colors.black0 },
});
