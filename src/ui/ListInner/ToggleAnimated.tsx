/*
 * Draws a switch with a sliding thumb and reports presses to its parent. A press flips the local
 * state and calls the parent; an effect then brings that state back in line with `value`, whether
 * or not the parent took the change over. The local state drives a shared position between 0 and
 * 1, which an animated style turns into the thumb's offset.
 */
import { useEffect, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import Reanimated, { interpolate, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { useTranslate } from '@/i18n/LocaleProvider';
import { layoutDirection } from '@/platform/layoutDirection';
import { press } from '@/platform/press';
import { accessibleState } from '../accessibleState';
import { colors } from '../colors';
import { Typography } from '../Typography';

export interface ToggleAnimatedProps {
  readonly value?: unknown;
  readonly onValueChange?: (value: boolean) => void;
  /** Shown before the switch. */
  readonly text?: string;
  readonly thumbColor?: string;
  readonly disabled?: boolean;
  readonly accessibilityLabel?: string;
  readonly testID?: string;
}

const SLIDE_MS = 250;
const REACH = 8;
const TRACK = { width: 63, height: 28 };
const THUMB = { width: 37, height: 24 };
const GAP = 2;
/**
 * What the thumb and the gaps at both ends leave free: 63 - 37 - 2 * 2 = 22.
 */
const TRAVEL = TRACK.width - THUMB.width - 2 * GAP;

export function getThumbTranslateRange(isRtl: boolean): [number, number] {
  // From right to left the thumb rests at the right edge and has to move towards negative x, so
  // the range is [0, -22] instead of [0, 22].
  return [0, isRtl ? -TRAVEL : TRAVEL];
}

/** The app's switch. Its `value` has the last word: a parent that keeps it sees the switch go back. */
export function ToggleAnimated({
  value,
  onValueChange,
  text,
  thumbColor = colors.white1,
  disabled = false,
  accessibilityLabel,
  testID = 'Switch',
}: ToggleAnimatedProps) {
  const t = useTranslate();
  // Truthiness decides, as the value may be of any type: 0, '' and undefined are off, but the text
  // 'false' is on.
  const isWanted = Boolean(value);
  const [isOn, setIsOn] = useState(isWanted);
  // Starting at the matching end keeps a switch that is already on from sliding when it first
  // appears.
  const position = useSharedValue(isWanted ? 1 : 0);

  // biome-ignore lint/correctness/useExhaustiveDependencies: also after a press that the parent did not take over
  useEffect(() => setIsOn(isWanted), [isWanted, isOn]);
  useEffect(() => {
    // The slide starts from wherever the thumb is, so a press halfway turns it round without a
    // jump.
    position.value = withTiming(isOn ? 1 : 0, { duration: SLIDE_MS });
  }, [isOn, position]);

  const travel = getThumbTranslateRange(layoutDirection.isRtl());
  const thumbPosition = useAnimatedStyle(() => ({
    transform: [{ translateX: interpolate(position.value, [0, 1], travel) }],
  }));

  const toggle = () => {
    // Setting the state does not change isOn within this call, so the next line reports the same
    // new value.
    setIsOn(!isOn);
    onValueChange?.(!isOn);
  };
  return (
    <View style={styles.row}>
      {text ? <Typography type="body1">{text}</Typography> : null}
      <Pressable
        accessibilityRole="switch"
        accessibilityLabel={accessibilityLabel || text || t('a11y.toggle.label')}
        {...accessibleState('switch', { checked: isOn, disabled })}
        {...press.reach(REACH)}
        onPress={disabled ? undefined : toggle}
        style={styles.pressable}
        testID={testID}
      >
        <View
          style={[
            styles.track,
            { backgroundColor: isOn ? colors.blue1 : colors.gray[400] },
            disabled && styles.disabled,
          ]}
        >
          <Reanimated.View style={[styles.thumb, { backgroundColor: thumbColor }, thumbPosition]} />
        </View>
      </Pressable>
    </View>
  );
}

/**
 * The thumb is placed by `start`, which changes sides with the reading direction;
 * getThumbTranslateRange counts on that. Radii of half the height, 14 and 12, make the ends round.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  pressable: { paddingVertical: 2 },
  track: { ...TRACK, borderRadius: TRACK.height / 2, padding: GAP },
  disabled: { opacity: 0.5 },
  thumb: {
    ...THUMB,
    position: 'absolute',
    start: GAP,
    top: GAP,
    borderRadius: THUMB.height / 2,
    borderWidth: 1,
    borderColor: colors.gray[400],
    shadowColor: colors.black1,
    shadowOpacity: 0.15,
    shadowRadius: 2,
    shadowOffset: { width: 0, height: 1 },
    elevation: 1,
  },
});
