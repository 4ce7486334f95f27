/*
 * Shows the cue that belongs to the present moment. `SubtitleOverlay` loads the cues and runs a
 * timer that asks the position clock where the talk is, then keeps the matching text in state.
 * `Subtitle` measures the picture and the bubble, shrinks the letters until the text fits, and
 * places it with regard to the pill and the controls.
 */
import { memo, type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { type LayoutChangeEvent, StyleSheet, View } from 'react-native';
import { getTextDirection } from '@/i18n/bidi';
import { useObservable } from '@/platform/useObservable';
import { colors } from '@/ui/colors';
import { fillParent } from '@/ui/fillParent';
import { Typography } from '@/ui/Typography';
import { controlsCover } from '../controls/controlsCover';
import { SixteenByNine } from '../controls/SixteenByNine';
import { pillCover } from '../dubbing/pill/pillCover';
import { useVideoSession } from '../videoPlayerContext';
import { createPositionClock } from './positionClock';
import { placeSubtitle, roomForSubtitle } from './subtitlePlace';
import { useSubtitleCues } from './useSubtitleCues';
import { findActiveCue } from './webvtt';

interface Props {
  /** The position that the player reported last, in milliseconds. */
  readonly currentTimeMsRef: RefObject<number>;
  /** The WebVTT file; nothing for no subtitles. */
  readonly uri: string | null | undefined;
  readonly isPaused?: boolean;
  /**
   * A factor on elapsed time: at 2, the clock stands 600 ms further on when 300 ms have passed
   * since a report.
   */
  readonly rate?: number;
  /** Without it nothing shows and no timer runs. */
  readonly isActive?: boolean;
}

/**
 * Also the clock's tolerance, since a report can be noticed one tick late; the timer and the clock
 * must share this value.
 */
const TICK_MS = 100;

/** Subtitles over the lower edge of the picture, in step with the voice at any speed. */
export const SubtitleOverlay = memo(function SubtitleOverlay({
  currentTimeMsRef,
  uri,
  isPaused = false,
  rate = 1,
  isActive = true,
}: Props) {
  const cues = useSubtitleCues(uri);
  const [text, setText] = useState('');
  // Read by the timer through a ref, so that a pause or a new speed takes effect at the next tick
  // without restarting the timer and its clock.
  const playing = useRef({ isPaused, rate });
  useLayoutEffect(() => {
    playing.current = { isPaused, rate };
  });

  useEffect(() => {
    if (cues.length === 0 || !isActive) return;
    // New cues or a new activation begin with a fresh clock, anchored at the last report.
    const positionAt = createPositionClock(currentTimeMsRef.current, performance.now(), TICK_MS);
    const tick = () => {
      const positionMs = positionAt({
        reportedMs: currentTimeMsRef.current,
        nowMs: performance.now(),
        ...playing.current,
      });
      // Between two cues the text is empty, which removes the bubble. Setting the same text again
      // costs no redraw.
      setText(findActiveCue(cues, positionMs)?.text ?? '');
    };
    // Otherwise the first cue would come one tick late.
    tick();
    const timer = setInterval(tick, TICK_MS);
    // Clearing the text keeps a cue of the old file from standing there after a switch.
    return () => {
      clearInterval(timer);
      setText('');
    };
  }, [cues, currentTimeMsRef, isActive]);

  return uri ? <Subtitle text={text} /> : null;
});
SubtitleOverlay.displayName = 'SubtitleOverlay';

const LARGEST_TEXT = 1.4; // with larger letters hardly a sentence has room in a small picture
/**
 * Kept free on both sides, so it is taken off the width twice: a picture 180 high is 320 wide, and
 * (320 - 48) * 0.9 leaves 244.8 for the bubble.
 */
const MARGIN = 24;
const heightOf = ({ nativeEvent }: LayoutChangeEvent) => nativeEvent.layout.height;

/** Within the picture, whatever the length of the text and the size of the letters. */
function Subtitle({ text }: { readonly text: string }) {
  // Zero until the first layout; no text is drawn before that, so `shrink` has a real height to
  // work with.
  const [pictureHeight, setPictureHeight] = useState(0);
  const [drawn, setDrawn] = useState({ text, scale: 1, height: 0 });
  // A scale holds only for the text it was measured with; each new text starts again at full size.
  const scale = drawn.text === text ? drawn.scale : 1;
  // Runs after each layout of the bubble and multiplies the scale until the text fits. With a
  // height of 100 and room for 64, the root of 0.64 gives 0.8, so letters go from 16 to 12.8. Once
  // it fits, the factor is 1 and the scale rests.
  const shrink = (height: number) => {
    // Smaller letters make fewer lines, too.
    const shrinkage = Math.min(1, Math.sqrt(roomForSubtitle(pictureHeight) / height));
    setDrawn({ text, scale: scale * shrinkage, height });
  };
  // In full screen the picture is less wide than its frame.
  const maxWidth = ((pictureHeight * 16) / 9 - 2 * MARGIN) * 0.9;
  const pill = useObservable(pillCover);
  const controls = useObservable(controlsCover);
  const isScrubbing = useVideoSession((session) => session.isScrubbing);
  // `drawn.height` is the last measured one, so a new text is placed by the old height until its
  // own layout arrives.
  const { bottom, isInFront, isPale } = placeSubtitle(drawn.height, { pictureHeight, pill, controls, isScrubbing });

  return (
    <View style={[styles.frame, isInFront && styles.inFront]} pointerEvents="none">
      <SixteenByNine onLayout={(event) => setPictureHeight(heightOf(event))}>
        {text !== '' && pictureHeight > 0 && (
          <View style={[styles.layer, { bottom }, isPale && styles.pale]} testID="SubtitleOverlay">
            <View style={[styles.bubble, { maxWidth }]} onLayout={(event) => shrink(heightOf(event))}>
              <Typography
                type="body1"
                weight="medium"
                color={colors.white1}
                textAlign="center"
                maxFontSizeMultiplier={LARGEST_TEXT}
                style={{ fontSize: 16 * scale, lineHeight: 22 * scale, writingDirection: getTextDirection(text) }}
              >
                {text}
              </Typography>
            </View>
          </View>
        )}
      </SixteenByNine>
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { ...fillParent, alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
  inFront: { zIndex: 1 },
  layer: { position: 'absolute', left: 0, right: 0, alignItems: 'center', marginHorizontal: MARGIN },
  pale: { opacity: 0.35 },
  bubble: {
    borderRadius: 4,
    paddingHorizontal: 12,
    paddingVertical: 6,
    backgroundColor: 'rgba(0, 0, 0, 0.6)',
  },
});
