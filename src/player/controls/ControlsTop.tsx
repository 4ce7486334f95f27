/*
 * Draws the row of buttons at the top of the picture, the button frame they share, and a separate
 * button for choosing a receiver. The row hands presses on to the handlers it was given, and the
 * player mode lets at most one of the two size buttons appear. The receiver button works
 * differently: it follows the finger over the system's picker and compares where it went down with
 * where it came up.
 */
import { memo, type ReactNode, useRef } from 'react';
import { type GestureResponderEvent, StyleSheet, View } from 'react-native';
import { useTranslate } from '@/i18n/LocaleProvider';
import { AirplayButton } from '@/player/transport/airplay';
import { IconPlaybackSpeed } from '@/player/transport/icons';
import { colors } from '@/ui/colors';
import { fillParent } from '@/ui/fillParent';
import { Touchable } from '@/ui/Touchable';
import { PLAYER_MODE } from '../playerMode';
import { IconAirplay, IconMaximize, IconMinimize, IconSubtitlesAvailable } from './icons';
import type { PlayerControls } from './playerControls';

type Props = Pick<
  PlayerControls,
  'playerMode' | 'onPressPlaybackSpeed' | 'onPressSubtitles' | 'onPressMinimize' | 'onPressMaximize'
>;

/**
 * Includes the row's top padding of 6, which leaves 36, just the height of a button. The overlay
 * also passes this value on to controlsCover, so a change here reaches further than the row.
 */
export const TOP_ROW_HEIGHT = 42;

/** What leads from the picture to a sheet or to another size. A button without a handler is left out. */
export const ControlsTop = memo(function ControlsTop({
  playerMode,
  onPressPlaybackSpeed,
  onPressSubtitles,
  onPressMinimize,
  onPressMaximize,
}: Props) {
  // The component is memoised by shallow comparison, so a handler that is created anew at each
  // draw of the caller draws the row anew too.
  const t = useTranslate();
  return (
    <View style={styles.row} pointerEvents="box-none" testID="ControlsTop">
      {onPressPlaybackSpeed && (
        <ControlsTopButton
          onPress={onPressPlaybackSpeed}
          label={t('player.playbackSpeed')}
          testID="ControlsPlaybackSpeed"
        >
          <IconPlaybackSpeed size={28} />
        </ControlsTopButton>
      )}
      {onPressSubtitles && (
        <ControlsTopButton onPress={onPressSubtitles} label={t('player.subtitles')} testID="ControlsSubtitle">
          <IconSubtitlesAvailable />
        </ControlsTopButton>
      )}
      {playerMode === PLAYER_MODE.FULL && onPressMinimize && (
        <ControlsTopButton onPress={onPressMinimize} label={t('a11y.player.exitFullscreen')} testID="ControlsMinimize">
          <IconMinimize size={20} />
        </ControlsTopButton>
      )}
      {playerMode === PLAYER_MODE.NORMAL && onPressMaximize && (
        <ControlsTopButton onPress={onPressMaximize} label={t('a11y.player.enterFullscreen')} testID="ControlsMaximize">
          <IconMaximize size={20} />
        </ControlsTopButton>
      )}
    </View>
  );
});

interface ButtonProps {
  readonly onPress?: () => void;
  readonly enabled?: boolean;
  /** Room for a caption under the icon. */
  readonly withLabel?: boolean;
  /** For the screen reader. */
  readonly label?: string;
  readonly testID?: string;
  readonly children: ReactNode;
}

/**
 * The wrapper calls the handler without arguments, so nothing that Touchable passes can reach it;
 * a missing handler stays undefined. With a caption, 36 is only the least size and the button
 * grows with its content.
 */
export const ControlsTopButton = ({ onPress, enabled, withLabel, label, testID, children }: ButtonProps) => (
  <Touchable
    accessible
    enabled={enabled}
    onPress={onPress && (() => onPress())}
    accessibilityLabel={label}
    style={withLabel ? styles.labelled : styles.button}
    testID={testID}
  >
    {children}
  </Touchable>
);

/** A finger that went further than this in px was not tapping. */
const TAP_SLOP = 10;

/** The choice of receivers is the system's own button and tells nobody of its taps: they are read from the touches. */
export function ControlsTopAirplayButton({ onPress }: { readonly onPress?: () => void }) {
  // Where the finger went down, or null while no touch is followed. A ref is enough, as nothing
  // drawn depends on it.
  const touch = useRef<{ readonly x: number; readonly y: number } | null>(null);
  // Page coordinates, since those relative to the touched view could not be compared if the view
  // moved in between.
  const positionOf = ({ nativeEvent: { pageX, pageY } }: GestureResponderEvent) => ({ x: pageX, y: pageY });
  const finish = (event: GestureResponderEvent) => {
    const start = touch.current;
    // Cleared before anything else, so that one start counts for one tap at most, even when a
    // second finger is lifted later.
    touch.current = null;
    if (!start) return;
    // From (100, 50) to (106, 58) the distance is exactly 10 and still a tap; to (107, 58) it is
    // about 10.6 and no longer one. A missing coordinate gives NaN, for which the comparison is
    // false and the negation lets the tap through.
    const end = positionOf(event);
    // An unknown place has no distance, and no distance is no reason against a tap.
    if (!(Math.hypot(end.x - start.x, end.y - start.y) > TAP_SLOP)) onPress?.();
  };
  // The picker lies over the drawn icon with transparent tints: the icon is seen, the picker is
  // pressed. The touch handlers on the frame merely listen and do not claim the touch, which the
  // picker needs for itself.
  return (
    <View
      style={styles.button}
      onTouchStart={(event) => {
        touch.current = positionOf(event);
      }}
      onTouchCancel={() => {
        // The system has taken the touch over, so it must not be counted as a tap.
        touch.current = null;
      }}
      onTouchEnd={finish}
      testID="ControlsAirplay"
    >
      <IconAirplay size={22} />
      <AirplayButton
        style={fillParent}
        tintColor={colors.transparent}
        activeTintColor={colors.transparent}
        prioritizesVideoDevices
        testID="ControlsAirplay_RoutePicker"
      />
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    justifyContent: 'flex-end',
    gap: 4,
    paddingHorizontal: 8,
    paddingTop: 6,
    height: TOP_ROW_HEIGHT,
  },
  button: { width: 36, height: 36, alignItems: 'center', justifyContent: 'center' },
  labelled: {
    minWidth: 36,
    minHeight: 36,
    padding: 6,
    alignItems: 'center',
    justifyContent: 'center',
    alignSelf: 'flex-start',
  },
});
