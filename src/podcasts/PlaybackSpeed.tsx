/*
 * Lets the user choose how fast podcasts play, in two parts that meet in the audio session alone.
 * The button raises the session's showPlaybackSpeedPicker flag and the sheet opens on that flag,
 * so the two can stand in different places of the tree. A tap on a speed changes a value local to
 * the sheet; Done copies it to the session and lowers the flag.
 */
import { memo, useLayoutEffect, useState } from 'react';
import { StyleSheet } from 'react-native';
import { useTranslate } from '@/i18n/LocaleProvider';
import { useAudioSession } from '@/player/audioPlayerContext';
import { PlayerSheet } from '@/player/sheets/PlayerSheet';
import { speedChoices } from '@/player/sheets/speedChoices';
import { IconPlaybackSpeed } from '@/player/transport/icons';
import { colors } from '@/ui/colors';
import { ListInner } from '@/ui/ListInner/ListInner';
import { Touchable } from '@/ui/Touchable';
import { Typography } from '@/ui/Typography';
import { useAppTheme } from '@/ui/theme';

interface ButtonProps {
  readonly withLabel?: boolean;
  /** In the colour of the user's theme; else white, for a place on top of a picture. */
  readonly themed?: boolean;
}

export const AudioPlayerControlPlaybackButton = memo(function SpeedButton({ withLabel, themed }: ButtonProps) {
  const t = useTranslate();
  const openPicker = useAudioSession((session) => session.setShowPlaybackSpeedPicker);
  // Black needs both the light theme and themed. A button on top of a picture leaves themed out
  // and stays white in the light theme too.
  const color = useAppTheme() === 'light' && themed ? colors.black1 : colors.white1;
  return (
    <Touchable
      onPress={() => openPicker(true)}
      accessibilityLabel={t('player.speed')}
      style={[styles.button, withLabel && styles.withLabel]}
      testID="AudioPlayer_SpeedPickerTrigger"
    >
      <IconPlaybackSpeed color={color} />
      {withLabel && (
        <Typography type="caption" numberOfLines={1} color={color}>
          {t('player.speed')}
        </Typography>
      )}
    </Touchable>
  );
});

/**
 * The list deals in strings and the session in numbers, so the sheet compares with String(pending)
 * and turns a press back with Number.
 */
const SPEEDS = speedChoices('AudioPlayer_SpeedOption_');

/** How fast podcasts play. "Done" is the only way out, and applies the choice. */
export const PlaybackSpeedPicker = memo(function SpeedPicker() {
  const { isOpen, playbackSpeed, setOpen, setPlaybackSpeed } = useAudioSession((session) => ({
    isOpen: session.showPlaybackSpeedPicker,
    playbackSpeed: session.playbackSpeed,
    setOpen: session.setShowPlaybackSpeedPicker,
    setPlaybackSpeed: session.setPlaybackSpeed,
  }));
  const [pending, setPending] = useState(playbackSpeed);
  // Each opening starts from the speed in force. As a layout effect it runs before the sheet is
  // painted, so an older pending value doesn't flash up. A speed that changes in the session while
  // the sheet is open replaces the pending one.
  useLayoutEffect(() => {
    if (isOpen) setPending(playbackSpeed);
  }, [isOpen, playbackSpeed]);

  return (
    <PlayerSheet
      isOpen={isOpen}
      title="Playback speed"
      onPressDone={() => {
        setPlaybackSpeed(pending);
        setOpen(false);
      }}
      headerTestID="PlaybackSpeedPicker_Header"
      doneTestID="AudioPlayer_SpeedPickerDone"
    >
      <ListInner
        isCheck
        data={SPEEDS}
        value={String(pending)}
        onPress={({ value }) => setPending(Number(value))}
        listTestID="AudioPlayer_SpeedOptions"
      />
    </PlayerSheet>
  );
});

const styles = StyleSheet.create({
  button: { width: 36, height: 36, alignItems: 'center', justifyContent: 'center' },
  withLabel: { width: 'auto', height: 'auto', minWidth: 36, minHeight: 36, alignSelf: 'flex-start' },
});
