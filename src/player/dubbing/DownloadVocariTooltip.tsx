/*
 * Holds the state of a small modal card that is tied to a pressed button, and draws the card. The
 * hook keeps a visible flag and the button's frame; its owner hands both to the component, along
 * with a callback for dismissal. The component works out one place below the button and a mirrored
 * one above it, then lets `placeWhole` settle on one by the card's measured height and the room
 * between the insets. That height is known after the first layout, so a newly mounted card is
 * placed once with 0 and again with its real height.
 */
import { useCallback, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTranslate } from '@/i18n/LocaleProvider';
import { layoutDirection } from '@/platform/layoutDirection';
import { screen } from '@/platform/screen';
import { useObservable } from '@/platform/useObservable';
import { colors } from '@/ui/colors';
import { fillParent } from '@/ui/fillParent';
import { ModalLayer } from '@/ui/ModalLayer';
import { placeWhole } from '@/ui/placeWhole';
import { Touchable } from '@/ui/Touchable';
import { Typography } from '@/ui/Typography';
import type { Frame } from '../session/types';
import { placeDownloadTooltip } from './downloadTooltipPlace';
import { TooltipArrow } from './TooltipArrow';
import { vocariTooltipShadow, vocariTooltipTokens } from './tokens';

interface DownloadVocariTooltipState {
  readonly visible: boolean;
  readonly anchor: Frame | null;
  show(anchor: Frame): void;
  dismiss(): void;
}

export function useDownloadVocariTooltip(): DownloadVocariTooltipState {
  const [state, setState] = useState<{ readonly visible: boolean; readonly anchor: Frame | null }>({
    visible: false,
    anchor: null,
  });
  const show = useCallback((anchor: Frame) => setState({ visible: true, anchor }), []);
  // Leaves the anchor as it was and turns off the flag alone. The updater form reads the latest
  // state, so the callback needs no dependencies and keeps its identity.
  const dismiss = useCallback(() => setState(({ anchor }) => ({ visible: false, anchor })), []);
  return useMemo(() => ({ ...state, show, dismiss }), [state, show, dismiss]);
}

interface Props extends Pick<DownloadVocariTooltipState, 'visible' | 'anchor'> {
  readonly onDismiss: () => void;
}

const { bg, cardRadius, arrowSize } = vocariTooltipTokens;
const LARGEST_TEXT = 1.6; // the card is narrow for the long words of some languages

/** Says, beside the button that was pressed, that dubbed talks can't be downloaded so far. */
export function DownloadVocariTooltip({ visible, anchor, onDismiss }: Props) {
  const t = useTranslate();
  const { width: windowWidth, height: windowHeight, insets } = useObservable(screen);
  const [height, setHeight] = useState(0);
  // Stands after the hooks, because React needs them called in the same order on each render,
  // shown or not.
  if (!visible || !anchor) return null;
  const {
    arrowStart,
    top: below,
    ...place
  } = placeDownloadTooltip(anchor, {
    windowWidth,
    isRtl: layoutDirection.isRtl(),
  });
  // Mirrors the gap below the button to the side above it. For a button at y 100 with height 20,
  // `below` is 128, so the gap is 8 and `above` is 92, the line where a card above has to end.
  const above = anchor.y - (below - anchor.y - anchor.height);
  const room = { top: insets.top, bottom: windowHeight - insets.bottom };
  const { top, side } = placeWhole({ below, above }, height, room);
  return (
    <ModalLayer visible animationType="fade" label={t('vocari.downloadComingSoon')} onBack={onDismiss}>
      <Touchable
        withoutFeedback
        accessibilityLabel={t('a11y.tooltip.dismiss')}
        onPress={onDismiss}
        style={fillParent}
        testID="DownloadVocariTooltipBackdrop"
      />
      <View
        style={[styles.card, place, { top }]}
        onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
        testID="DownloadVocariTooltipCard"
      >
        <TooltipArrow
          side={side}
          style={[styles.arrow, side === 'above' ? styles.atBottom : styles.atTop, { start: arrowStart }]}
          testID="DownloadVocariTooltipArrow"
        />
        <View style={styles.surface} testID="DownloadVocariTooltipSurface">
          <Typography
            type="body2"
            color={colors.white1}
            maxFontSizeMultiplier={LARGEST_TEXT}
            testID="DownloadVocariTooltipText"
          >
            {t('vocari.downloadComingSoon')}
          </Typography>
        </View>
      </View>
    </ModalLayer>
  );
}

const styles = StyleSheet.create({
  card: { position: 'absolute' },
  arrow: { position: 'absolute' },
  atTop: { top: -arrowSize },
  atBottom: { bottom: -arrowSize },
  surface: {
    paddingVertical: 12,
    paddingHorizontal: 16,
    borderRadius: cardRadius,
    backgroundColor: bg,
    ...vocariTooltipShadow,
  },
});
