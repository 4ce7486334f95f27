/*
 * Draws the card that introduces the pill in the player's lower corner, for as long as the session
 * says that the card is visible. Its place comes from the player's frame and the pill's height in
 * the session, with `placeWhole` deciding between the pill's lower and upper edge. The card's own
 * height feeds that decision, so it is measured on layout and the card is placed again. Pressing
 * the button calls `dismissVocariFeatureTooltip`; the card itself changes no session state.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTranslate } from '@/i18n/LocaleProvider';
import { toAppUpperCase } from '@/i18n/upperCase';
import { screen } from '@/platform/screen';
import { useObservable } from '@/platform/useObservable';
import { colors } from '@/ui/colors';
import { useIsNoticed } from '@/ui/ModalLayer';
import { GUTTER_HORIZONTAL, GUTTER_VERTICAL_SMALL } from '@/ui/metrics';
import { placeWhole } from '@/ui/placeWhole';
import { Touchable } from '@/ui/Touchable';
import { Typography } from '@/ui/Typography';
import type { Frame } from '../session/types';
import { useVideoSession } from '../videoPlayerContext';
import { dismissVocariFeatureTooltip } from './featureTooltip';
import { TooltipArrow } from './TooltipArrow';
import { vocariTooltipShadow, vocariTooltipTokens } from './tokens';

interface Props {
  /** Where the player stands in its page, in screen coordinates. */
  readonly frame: Frame;
  /** Where its room ends. */
  readonly tabsTop: number;
}

const { bg, cardRadius, cardMaxWidth, sideMargin, ctaBg, ctaText, ctaHeight } = vocariTooltipTokens;
/**
 * A wish, which the card's width can cut down: the margin is at most the width less 24, so a card
 * 60 wide has its arrow at 36 instead of 40.
 */
const ARROW_FROM_START = 40;

/** Tells once what the pill beside it is for. */
export function VocariFeatureTooltipCard({ frame, tabsTop }: Props) {
  const t = useTranslate();
  const isVisible = useVideoSession((session) => session.isVocariFeatureTooltipCardVisible);
  // Without a pill frame the height is 0, and both candidate places fall on the same line.
  const pillHeight = useVideoSession((session) => session.vocariPillFrame?.height ?? 0);
  const { insets } = useObservable(screen);
  const [height, setHeight] = useState(0);
  const isNoticed = useIsNoticed(isVisible);
  if (!isVisible) return null;
  // The lower edge of the pill, counted up from the player's bottom. If it is 300 and the pill is
  // 30 high, the card may start at 300 or end at 270.
  const pillBottom = frame.y + frame.height - GUTTER_VERTICAL_SMALL;
  // The lower limit is the top of the tabs and not the window's edge, so the card is fitted into
  // the page's own room.
  const room = { top: insets.top, bottom: tabsTop };
  const { top, side } = placeWhole({ below: pillBottom, above: pillBottom - pillHeight }, height, room);
  // The card starts one gutter inside the player, so taking off that gutter and the side margin
  // keeps its far edge within the player.
  const width = Math.min(cardMaxWidth, frame.width - GUTTER_HORIZONTAL - sideMargin);
  const button = t('vocari.tooltip.button');
  return (
    <View
      style={[
        styles.anchor,
        side === 'above' && styles.aboveThePill,
        { start: frame.x + GUTTER_HORIZONTAL, top, width },
      ]}
      onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
      pointerEvents={isNoticed ? 'box-none' : 'none'}
      testID="VocariFeatureTooltipAnchor"
    >
      <TooltipArrow
        side={side}
        style={{ marginStart: Math.min(ARROW_FROM_START, width - 24) }}
        testID="VocariFeatureTooltipArrow"
      />
      <View style={styles.card} testID="VocariFeatureTooltipCard">
        <Typography type="body2" color={colors.white1} style={styles.message} testID="VocariFeatureTooltipMessage">
          <Typography weight="bold" color={colors.white1}>{`${toAppUpperCase(t('common.new'))}: `}</Typography>
          {t('vocari.tooltip.message')}
        </Typography>
        <Touchable
          onPress={dismissVocariFeatureTooltip}
          accessibilityLabel={button}
          hitSlop={10}
          style={styles.button}
          testID="VocariFeatureTooltipDismiss"
        >
          <Typography
            type="caption"
            weight="semibold"
            color={ctaText}
            style={styles.buttonLabel}
            testID="VocariFeatureTooltipDismissLabel"
          >
            {button}
          </Typography>
        </Touchable>
      </View>
    </View>
  );
}

/**
 * The arrow is laid out in the flow with the card, so the measured height includes it. Reversing
 * the column puts the arrow under the card when that stands above the pill.
 */
const styles = StyleSheet.create({
  anchor: { position: 'absolute', zIndex: 8000, alignItems: 'flex-start' },
  aboveThePill: { flexDirection: 'column-reverse' },
  card: {
    alignSelf: 'stretch',
    alignItems: 'flex-start',
    gap: 8,
    paddingTop: 8,
    paddingBottom: 12,
    paddingHorizontal: 8,
    borderRadius: cardRadius,
    backgroundColor: bg,
    ...vocariTooltipShadow,
  },
  message: { lineHeight: 18, includeFontPadding: false },
  button: {
    minHeight: ctaHeight,
    paddingHorizontal: 12,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: cardRadius,
    backgroundColor: ctaBg,
  },
  buttonLabel: { lineHeight: 15, letterSpacing: -0.48, includeFontPadding: false },
});
