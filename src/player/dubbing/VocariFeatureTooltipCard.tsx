import { StyleSheet, View } from 'react-native';
import { useTranslate } from '@/i18n/LocaleProvider';
import { toAppUpperCase } from '@/i18n/upperCase';
import { colors } from '@/ui/colors';
import { GUTTER_HORIZONTAL, GUTTER_VERTICAL_SMALL } from '@/ui/metrics';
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
}

const { bg, cardRadius, cardMaxWidth, sideMargin, arrowSize, ctaBg, ctaText, ctaHeight } = vocariTooltipTokens;
const ARROW_FROM_START = 40;
const GAP = 8;

/** Tells once what the pill above it is for. */
export function VocariFeatureTooltipCard({ frame }: Props) {
  const t = useTranslate();
  const isVisible = useVideoSession((session) => session.isVocariFeatureTooltipCardVisible);
  if (!isVisible) return null;
  const width = Math.min(cardMaxWidth, frame.width - GUTTER_HORIZONTAL - sideMargin);
  const place = {
    start: frame.x + GUTTER_HORIZONTAL,
    top: frame.y + frame.height - GUTTER_VERTICAL_SMALL + GAP - arrowSize,
    width,
  };
  const button = t('vocari.tooltip.button');
  return (
    <View style={[styles.anchor, place]} pointerEvents="box-none" testID="VocariFeatureTooltipAnchor">
      <TooltipArrow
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

const styles = StyleSheet.create({
  anchor: { position: 'absolute', zIndex: 8000, alignItems: 'flex-start' },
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
