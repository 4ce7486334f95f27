import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTranslate } from '@/i18n/LocaleProvider';
import { Touchable } from '@/ui/Touchable';
import type { AppTheme } from '@/ui/theme';
import { ControlsMiddleAirplayStatus } from './airplay';
import {
  IconPauseCircle,
  IconPauseCircleThemed,
  IconPlayCircle,
  IconPlayCircleThemed,
  IconSkipBackward,
  IconSkipBackwardThemed,
  IconSkipForward,
  IconSkipForwardThemed,
} from './icons';

export interface ControlsMiddleProps {
  onPressPlayPause(): void;
  onPressSkipBackward(): void;
  onPressSkipForward(): void;
  /** From 0 to 1. Before anything has played there is nothing to skip. */
  readonly progress: number;
  readonly duration?: number;
  readonly isPaused?: boolean;
  /** Smaller buttons, for a picture in a page. */
  readonly isPortrait?: boolean;
  /** In the colour of the theme; else white, for a place on top of a picture. */
  readonly themed?: boolean;
  readonly appTheme?: AppTheme;
}

const PLAIN = { back: IconSkipBackward, play: IconPlayCircle, pause: IconPauseCircle, forward: IconSkipForward };
const THEMED = {
  back: IconSkipBackwardThemed,
  play: IconPlayCircleThemed,
  pause: IconPauseCircleThemed,
  forward: IconSkipForwardThemed,
};

export const playButtonSize = (isPortrait = false): number => (isPortrait ? 60 : 80);

/** Back, play or pause, forward. */
export const ControlsMiddle = memo(function ControlsMiddle({
  onPressPlayPause,
  onPressSkipBackward,
  onPressSkipForward,
  progress,
  isPaused = false,
  isPortrait,
  themed,
  appTheme,
}: ControlsMiddleProps) {
  const t = useTranslate();
  const icons = themed ? THEMED : PLAIN;
  const PlayPause = isPaused ? icons.play : icons.pause;
  const canSkip = progress > 0;
  const skipSize = isPortrait ? 40 : 50;
  return (
    <View style={styles.column} pointerEvents="box-none">
      <ControlsMiddleAirplayStatus />
      <View style={styles.row} pointerEvents="box-none">
        <Touchable
          style={styles.button}
          enabled={canSkip}
          onPress={() => onPressSkipBackward()}
          accessibilityLabel={t('a11y.player.rewind')}
          testID="ControlsSkipBackward"
        >
          <icons.back size={skipSize} appTheme={appTheme} />
        </Touchable>
        <Touchable
          style={styles.button}
          onPress={() => onPressPlayPause()}
          accessibilityLabel={t('a11y.player.playPause')}
          accessibilityState={{ selected: !isPaused }}
          testID="ControlsPlayPause"
        >
          <PlayPause size={playButtonSize(isPortrait)} appTheme={appTheme} />
        </Touchable>
        <Touchable
          style={styles.button}
          enabled={canSkip}
          onPress={() => onPressSkipForward()}
          accessibilityLabel={t('a11y.player.forward')}
          testID="ControlsSkipForward"
        >
          <icons.forward size={skipSize} appTheme={appTheme} />
        </Touchable>
      </View>
    </View>
  );
});

const styles = StyleSheet.create({
  column: { alignItems: 'center', justifyContent: 'center' },
  // Time runs from left to right in every language.
  row: { direction: 'ltr', flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
  button: { padding: 10, borderRadius: 50, overflow: 'hidden' },
});
