import { memo, useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Reanimated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { useTranslate } from '@/i18n/LocaleProvider';
import { layoutDirection } from '@/platform/layoutDirection';
import { fillParent } from '@/ui/fillParent';
import { Touchable } from '@/ui/Touchable';
import { vocariTokens } from '../tokens';

interface Props {
  readonly isOn: boolean;
  readonly onToggle: () => void;
  readonly testID?: string;
}

const { toggle } = vocariTokens;
const TRAVEL = toggle.width - toggle.knobWidth - 2 * toggle.padding;

/** Turns the dubbed voice on and off. */
export const VocariToggle = memo(function VocariToggle({ isOn, onToggle, testID = 'VocariToggle' }: Props) {
  const t = useTranslate();
  const value = useSharedValue(isOn ? 1 : 0);
  useEffect(() => {
    value.value = withTiming(isOn ? 1 : 0, { duration: 150 });
  }, [isOn, value]);
  const way = layoutDirection.isRtl() ? -TRAVEL : TRAVEL;
  const colour = useAnimatedStyle(() => ({ opacity: value.value }));
  const place = useAnimatedStyle(() => ({ transform: [{ translateX: value.value * way }] }), [way]);
  return (
    <Touchable
      onPress={onToggle}
      accessibilityRole="switch"
      accessibilityState={{ checked: isOn }}
      accessibilityLabel={t('vocari.sheet.title')}
      hitSlop={12}
      style={styles.track}
      testID={testID}
    >
      <Reanimated.View style={[styles.on, colour]} pointerEvents="none" />
      <View pointerEvents="none">
        <Reanimated.View style={[styles.knob, place]} />
      </View>
    </Touchable>
  );
});

const styles = StyleSheet.create({
  track: {
    width: toggle.width,
    height: toggle.height,
    borderRadius: toggle.trackRadius,
    paddingHorizontal: toggle.padding,
    justifyContent: 'center',
    overflow: 'hidden',
    backgroundColor: toggle.trackOff,
  },
  on: { ...fillParent, borderRadius: toggle.trackRadius, backgroundColor: toggle.trackOn },
  knob: {
    width: toggle.knobWidth,
    height: toggle.knobHeight,
    borderRadius: toggle.knobRadius,
    borderWidth: 0.71,
    borderColor: toggle.knobBorder,
    backgroundColor: toggle.knobColor,
  },
});
