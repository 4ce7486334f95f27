import { memo, type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { getTextDirection } from '@/i18n/bidi';
import { useObservable } from '@/platform/useObservable';
import { colors } from '@/ui/colors';
import { Typography } from '@/ui/Typography';
import { pillCover } from '../dubbing/pill/pillCover';
import { createPositionClock } from './positionClock';
import { useSubtitleCues } from './useSubtitleCues';
import { findActiveCue } from './webvtt';

interface Props {
  /** The position that the player reported last, in milliseconds. */
  readonly currentTimeMsRef: RefObject<number>;
  /** The WebVTT file; nothing for no subtitles. */
  readonly uri: string | null | undefined;
  readonly isPaused?: boolean;
  readonly rate?: number;
  /** Without it nothing shows and no timer runs. */
  readonly isActive?: boolean;
}

const TICK_MS = 100;
const GAP = 16;

/** Subtitles over the lower edge of the picture, in step with the voice at any speed. */
export const SubtitleOverlay = memo(function SubtitleOverlay({
  currentTimeMsRef,
  uri,
  isPaused = false,
  rate = 1,
  isActive = true,
}: Props) {
  const { cues } = useSubtitleCues(uri);
  const [text, setText] = useState('');
  const playing = useRef({ isPaused, rate });
  useLayoutEffect(() => {
    playing.current = { isPaused, rate };
  });

  useEffect(() => {
    if (cues.length === 0 || !isActive) return;
    const positionAt = createPositionClock(currentTimeMsRef.current, performance.now(), TICK_MS);
    const tick = () => {
      const positionMs = positionAt({
        reportedMs: currentTimeMsRef.current,
        nowMs: performance.now(),
        ...playing.current,
      });
      setText(findActiveCue(cues, positionMs)?.text ?? '');
    };
    tick();
    const timer = setInterval(tick, TICK_MS);
    return () => {
      clearInterval(timer);
      setText('');
    };
  }, [cues, currentTimeMsRef, isActive]);

  const lift = useObservable(pillCover);
  if (!text) return null;
  return (
    <View
      style={[styles.layer, { bottom: Math.max(GAP, lift + GAP / 2) }]}
      pointerEvents="none"
      testID="SubtitleOverlay"
    >
      <View style={styles.bubble}>
        <Typography
          type="body1"
          weight="medium"
          color={colors.white1}
          textAlign="center"
          style={[styles.text, { writingDirection: getTextDirection(text) }]}
        >
          {text}
        </Typography>
      </View>
    </View>
  );
});
SubtitleOverlay.displayName = 'SubtitleOverlay';

const styles = StyleSheet.create({
  layer: { position: 'absolute', left: 0, right: 0, alignItems: 'center', marginHorizontal: 24 },
  bubble: {
    maxWidth: '90%',
    borderRadius: 4,
    paddingHorizontal: 12,
    paddingVertical: 6,
    backgroundColor: 'rgba(0, 0, 0, 0.6)',
  },
  text: { fontSize: 16, lineHeight: 22 },
});
