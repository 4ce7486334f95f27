import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { secondsPrettier } from '@/i18n/format/secondsPrettier';
import { useTranslate } from '@/i18n/LocaleProvider';
import { GUTTER_HORIZONTAL } from '@/ui/metrics';
import { Typography } from '@/ui/Typography';
import type { AppTheme } from '@/ui/theme';
import { SeekBar } from './SeekBar';

export interface ControlsBottomProps {
  /** In seconds; 0 while nobody knows. */
  readonly duration: number;
  /** From 0 to 1. */
  readonly progress: number;
  /** False while it has just come under a finger: the second tap of a double tap would cost somebody their place. */
  readonly canSeek?: boolean;
  onTimePickStart(): void;
  /** The chosen place, from 0 to 1. */
  onTimePickFinish(fraction: number): void;
  readonly appTheme?: AppTheme;
}

export const TIME_ROW_HEIGHT = 40;
/** Any larger, the times of a long talk would leave the seek bar no room. */
const TIME = { type: 'player1', maxFontSizeMultiplier: 1.3 } as const;
const PRECISION = 100_000;
/** What a key press or a gesture of the screen reader moves the thumb by. */
const STEP_SEC = 10;

/** Elapsed time, seek bar, length. While a finger holds the thumb, time and thumb are the finger's. */
export function ControlsBottom({
  duration,
  progress,
  canSeek = true,
  onTimePickStart,
  onTimePickFinish,
  appTheme,
}: ControlsBottomProps) {
  const t = useTranslate();
  const [picked, setPicked] = useState<number>();
  const shown = picked ?? Math.trunc(progress * PRECISION) / PRECISION;
  const elapsed = secondsPrettier(duration * shown);
  const length = secondsPrettier(duration);
  return (
    <View style={styles.row} pointerEvents="box-none">
      <View pointerEvents="none">
        <Typography {...TIME} appTheme={appTheme} style={styles.elapsed} testID="ControlsCurrentTime">
          {elapsed}
        </Typography>
      </View>
      <View style={styles.slider} testID="ControlsSliderWrapper">
        <SeekBar
          value={shown}
          canSeek={canSeek}
          step={duration > 0 ? STEP_SEC / duration : undefined}
          label={t('discover.duration.title')}
          spokenValue={`${elapsed} / ${length}`}
          onSlidingStart={() => {
            onTimePickStart();
            setPicked(shown);
          }}
          onValueChange={setPicked}
          onSlidingComplete={(fraction) => {
            setPicked(undefined);
            onTimePickFinish(fraction);
          }}
          testID="ControlsSlider"
        />
      </View>
      <View pointerEvents="none">
        <Typography {...TIME} appTheme={appTheme} style={styles.length} testID="ControlsDuration">
          {length}
        </Typography>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  // Time runs from left to right in every language.
  row: {
    direction: 'ltr',
    flexDirection: 'row',
    alignItems: 'center',
    height: TIME_ROW_HEIGHT,
    paddingHorizontal: GUTTER_HORIZONTAL,
  },
  elapsed: { minWidth: 60, paddingRight: 8, textAlign: 'left', writingDirection: 'ltr', fontVariant: ['tabular-nums'] },
  slider: { flex: 1 },
  length: { minWidth: 60, paddingLeft: 8, textAlign: 'right', writingDirection: 'ltr', fontVariant: ['tabular-nums'] },
});
