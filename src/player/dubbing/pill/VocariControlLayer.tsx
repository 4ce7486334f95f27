import { useCallback, useEffect, useRef } from 'react';
import { StyleSheet, type View } from 'react-native';
import Reanimated from 'react-native-reanimated';
import { getLanguageMeta } from '@/data/dubbing/languages';
import { GUTTER_VERTICAL_SMALL } from '@/ui/metrics';
import { PLAYER_MODE } from '../../playerMode';
import type { Frame } from '../../session/types';
import { useVideoPickerStore } from '../../videoPickerStore';
import { pick, useVideoSession } from '../../videoPlayerContext';
import { pillCover } from './pillCover';
import type { PillCircumstances } from './pillLook';
import { useVocariPillLifecycle } from './useVocariPillLifecycle';
import { VocariPill } from './VocariPill';

const PILL_HEIGHT = 34;

const isSame = (a: Frame | undefined, b: Frame) =>
  a?.x === b.x && a.y === b.y && a.width === b.width && a.height === b.height;

/** The dubbed voice's pill in a corner of the picture. It fades by itself, not with the controls. */
export function VocariControlLayer(controls: Omit<PillCircumstances, 'enabled'>) {
  const session = useVideoSession(
    pick(
      'vocariEnabled',
      'selectedLanguage',
      'originalLanguage',
      'toggleVocari',
      'isVocariFeatureTooltipOpen',
      'setVocariPillFrame',
      'setIsVocariPillShown',
    ),
  );
  const enabled = useVideoSession(
    ({ hasDubbedStreams, playerMode }) => hasDubbedStreams && playerMode !== PLAYER_MODE.MINI,
  );
  const { visible, expanded, isGone, expand, animatedStyle } = useVocariPillLifecycle({ ...controls, enabled });
  const { vocariEnabled, toggleVocari, setIsVocariPillShown, setVocariPillFrame } = session;

  const isShown = enabled && visible && expanded && controls.controlsVisible;
  useEffect(() => setIsVocariPillShown(isShown), [isShown, setIsVocariPillShown]);
  useEffect(() => () => setIsVocariPillShown(false), [setIsVocariPillShown]);

  const place = useRef<View>(null);
  const reported = useRef<Frame>(undefined);
  const measure = useCallback(
    () =>
      place.current?.measureInWindow((x, y, width, height) => {
        const frame = { x, y, width, height };
        if (!(width > 0 && height > 0) || isSame(reported.current, frame)) return;
        reported.current = frame;
        setVocariPillFrame(frame);
      }),
    [setVocariPillFrame],
  );

  const isSeen = enabled && visible;
  useEffect(() => {
    if (!isSeen) return;
    pillCover.set(PILL_HEIGHT + GUTTER_VERTICAL_SMALL);
    return () => pillCover.set(0);
  }, [isSeen]);

  if (!enabled || isGone) return null;
  const openPicker = () => {
    // The tooltip stands where the sheet would come.
    if (session.isVocariFeatureTooltipOpen && isShown) return;
    useVideoPickerStore.getState().setShowVocariLanguagePicker(true);
  };
  return (
    <Reanimated.View
      ref={place}
      onLayout={measure}
      pointerEvents={visible ? 'box-none' : 'none'}
      style={[styles.layer, animatedStyle]}
      testID="VocariPillLayer"
    >
      <VocariPill
        expanded={expanded}
        isOn={vocariEnabled}
        languageEndonym={getLanguageMeta(session.selectedLanguage ?? session.originalLanguage).endonym}
        onToggle={() => toggleVocari(!vocariEnabled)}
        onOpenPicker={openPicker}
        onExpand={expand}
      />
    </Reanimated.View>
  );
}

const styles = StyleSheet.create({ layer: { alignSelf: 'flex-start' } });
