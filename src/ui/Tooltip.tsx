/*
 * Shows a card beside a point on the screen, with an arrow between them, in a modal layer. The
 * card's size is known only after its first layout, which is stored in state and places the card
 * anew. Across, the card is held within the screen's edges; up and down, placeWhole chooses a side
 * from the card's height and the room between the insets. Closing is left to the parent: a tap
 * outside or going back calls onClose, and visible has to change in answer.
 */
import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTranslate } from '@/i18n/LocaleProvider';
import { screen } from '@/platform/screen';
import { useObservable } from '@/platform/useObservable';
import { colors } from './colors';
import { ModalLayer } from './ModalLayer';
import { placeWhole } from './placeWhole';
import { Touchable } from './Touchable';
import { type AppTheme, useRouteAppTheme } from './theme';

export interface Point {
  readonly x: number;
  readonly y: number;
}

export interface TooltipProps {
  readonly visible: boolean;
  readonly onClose: () => void;
  /** The place on the screen under which the arrow points. */
  readonly iconPosition: Point;
  readonly children?: ReactNode;
}

/**
 * The tooltip paints its arrow alone with these. The card's view has no background, so children
 * that draw one need the same pair to match the arrow.
 */
export const tooltipColors: Readonly<Record<AppTheme, { readonly card: string; readonly border: string }>> = {
  light: { card: colors.gray[200], border: colors.gray[300] },
  dark: { card: colors.brand.secondary, border: colors.gray2 },
};

const EDGE_GAP = 8;

/** The card's start: a little before the arrow, or where the whole card still stands on the screen. */
export function placeCard(iconX: number, cardWidth: number, screenWidth: number): number {
  const wanted = iconX - 30;
  // On a screen 360 wide, a card of 200 for an icon at 300 wants 270 but gets 152; for an icon at
  // 20 it wants -10 and gets 8. The outer max wins when the card is too wide, so its start stays
  // in sight.
  return Math.max(EDGE_GAP, Math.min(wanted, screenWidth - EDGE_GAP - cardWidth));
}

const ICON_HEIGHT = 16;

/** A card with an arrow that points at something on the screen. A tap anywhere else closes it. */
export function Tooltip({ visible, onClose, iconPosition: { x, y }, children }: TooltipProps) {
  const t = useTranslate();
  const { card: cardColor, border } = tooltipColors[useRouteAppTheme()];
  const { width: screenWidth, height: screenHeight, insets } = useObservable(screen);
  const [card, setCard] = useState({ width: 0, height: 0 });
  // For y = 300 this is 290, which puts the card's limits at 320 below and 276 above. The arrow's
  // base reaches 321 or 275, one unit past the limit, so that no gap shows between them.
  const iconTop = y - ICON_HEIGHT + 6;
  const room = { top: insets.top + EDGE_GAP, bottom: screenHeight - insets.bottom - EDGE_GAP };
  // When side is "over" the arrow is left out.
  const { top, side } = placeWhole({ below: y + 20, above: iconTop - 14 }, card.height, room);
  return (
    <ModalLayer visible={visible} label={t('a11y.tooltip.dismiss')} onBack={onClose}>
      <View style={styles.layer}>
        <Touchable
          withoutFeedback
          accessibilityLabel={t('a11y.tooltip.dismiss')}
          onPress={onClose}
          style={StyleSheet.absoluteFill}
          testID="Tooltip_Overlay"
        />
        {side !== 'over' && (
          <View
            style={[
              styles.arrow,
              { left: x - 10, top: side === 'below' ? y + 11 : iconTop - 5 },
              side === 'above' && styles.pointingDown,
            ]}
            pointerEvents="none"
          >
            <View style={[styles.arrowOutline, { borderBottomColor: border }]} />
            <View style={[styles.arrowFill, { borderBottomColor: cardColor }]} />
          </View>
        )}
        <View
          accessible={false}
          onLayout={({ nativeEvent }) => setCard(nativeEvent.layout)}
          style={[styles.card, { left: placeCard(x, card.width, screenWidth), top }]}
          testID="Tooltip_Content"
        >
          {children}
        </View>
      </View>
    </ModalLayer>
  );
}

/**
 * The box has no size of its own: its clear side borders cut the bottom border into a triangle
 * that points up. The larger outline is drawn first and shows as a rim around the fill. Both tips
 * lie 20 from the arrow's left, at x + 10.
 */
const triangle = (halfWidth: number, height: number) =>
  ({
    position: 'absolute',
    borderLeftWidth: halfWidth,
    borderRightWidth: halfWidth,
    borderBottomWidth: height,
    borderLeftColor: 'transparent',
    borderRightColor: 'transparent',
  }) as const;

const styles = StyleSheet.create({
  layer: { flex: 1 },
  arrow: { position: 'absolute', zIndex: 1 },
  pointingDown: { transform: [{ scaleY: -1 }] },
  arrowFill: { ...triangle(10, 10), left: 10, top: 0 },
  arrowOutline: { ...triangle(12, 12), left: 8, top: -2 },
  card: { position: 'absolute' },
});
