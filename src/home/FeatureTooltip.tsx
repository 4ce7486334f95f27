/*
 * Shows a card with a caret that points at a control, in a layer above the page. `placeTooltip`
 * works out the horizontal places from the control's position and the window's width, while
 * `placeWhole` chooses the vertical one from the card's measured height. That height is known only
 * after the first layout, so the card is placed twice: once as if it had no height, then with the
 * real one.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { screen } from '@/platform/screen';
import { useObservable } from '@/platform/useObservable';
import { colors } from '@/ui/colors';
import { ModalLayer } from '@/ui/ModalLayer';
import { GUTTER_HORIZONTAL } from '@/ui/metrics';
import { placeWhole } from '@/ui/placeWhole';
import { Touchable } from '@/ui/Touchable';
import { Typography } from '@/ui/Typography';
import type { Anchor } from './useAnchorMeasure';

const CARD_WIDTH = 256;
const CARET = { width: 20, height: 10 };
const CARET_MARGIN = 4;
const OVERLAP = 1; // else a light line shows between caret and card

/** Both from the side where reading begins: the caret under the control, as far as the card reaches. */
export function placeTooltip(anchorX: number, windowWidth: number): { readonly card: number; readonly caret: number } {
  // Were the gutter 16 and the window 400 wide, an anchor at 390 would put the card at 400 - 16 -
  // 256 = 128. The caret would want 380 but stops at 128 + 256 - 4 - 20 = 360. An anchor at 100
  // gives card 16 and caret 90, centred under the control.
  const isInSecondHalf = anchorX > windowWidth / 2;
  const card = isInSecondHalf ? windowWidth - GUTTER_HORIZONTAL - CARD_WIDTH : GUTTER_HORIZONTAL;
  const furthest = card + CARD_WIDTH - CARET_MARGIN - CARET.width;
  return { card, caret: Math.min(Math.max(anchorX - CARET.width / 2, card + CARET_MARGIN), furthest) };
}

interface Props {
  readonly visible: boolean;
  readonly anchorPosition: Anchor;
  readonly copy: string;
  /** Stands before the copy, in bold. */
  readonly tag?: string;
  readonly ctaLabel: string;
  readonly onDismiss: () => void;
}

/**
 * Given to the layer as its answer to going back, so that this leaves the tooltip open.
 */
const stay = () => {};

/** Introduces a new control, once. Only its button closes it. */
export function FeatureTooltip({ visible, anchorPosition: { x, y }, copy, tag, ctaLabel, onDismiss }: Props) {
  const { width, height, insets } = useObservable(screen);
  const [cardHeight, setCardHeight] = useState(0);
  // Must stay below the hooks, which have to run in the same order whether the tooltip is visible
  // or not.
  if (!visible) return null;
  const place = placeTooltip(x, width);
  // The control stands in the upper half of the screen: a card without room below it has none above either.
  const room = { top: insets.top, bottom: height - insets.bottom };
  // With `y` 100 the caret fills 100 to 110 and the card begins at 109. If the card ends up on
  // another side, the caret is left out, as it would point from nowhere.
  const { top, side } = placeWhole({ below: y + CARET.height - OVERLAP, above: insets.top }, cardHeight, room);
  return (
    <ModalLayer visible label={copy} onBack={stay} opensByItself>
      <View style={styles.overlay} testID="FeatureTooltip_Overlay">
        {side === 'below' && (
          <View style={[styles.caret, { top: y, start: place.caret }]} testID="FeatureTooltip_Caret" />
        )}
        <View
          style={[styles.card, { top, start: place.card }]}
          onLayout={({ nativeEvent }) => setCardHeight(nativeEvent.layout.height)}
          testID="FeatureTooltip"
        >
          <Typography type="body2" color={colors.white1}>
            {tag ? (
              <Typography.Bold color={colors.white1} testID="FeatureTooltip_Tag">{`${tag}: `}</Typography.Bold>
            ) : null}
            {copy}
          </Typography>
          <Touchable
            onPress={onDismiss}
            accessibilityLabel={ctaLabel}
            hitSlop={8}
            style={styles.button}
            testID="FeatureTooltip_GotItButton"
          >
            <Typography type="body2" weight="bold" color={colors.light.primary}>
              {ctaLabel}
            </Typography>
          </Touchable>
        </View>
      </View>
    </ModalLayer>
  );
}

/**
 * The caret is a box without content: two transparent side borders of 10 and a coloured bottom
 * border of 10 form a triangle 20 wide, pointing up. Its `zIndex` keeps it above the card where
 * the two overlap.
 */
const styles = StyleSheet.create({
  overlay: { flex: 1, pointerEvents: 'box-none' },
  caret: {
    position: 'absolute',
    zIndex: 1,
    borderLeftWidth: CARET.width / 2,
    borderRightWidth: CARET.width / 2,
    borderBottomWidth: CARET.height,
    borderLeftColor: 'transparent',
    borderRightColor: 'transparent',
    borderBottomColor: colors.light.tertiary,
  },
  card: {
    position: 'absolute',
    width: CARD_WIDTH,
    padding: 8,
    paddingBottom: 12,
    gap: 8,
    borderRadius: 4,
    backgroundColor: colors.light.tertiary,
  },
  button: {
    alignSelf: 'flex-start',
    paddingHorizontal: 12,
    paddingVertical: 4,
    borderRadius: 4,
    backgroundColor: colors.white1,
  },
});
