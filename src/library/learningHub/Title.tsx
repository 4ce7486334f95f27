/*
 * Draws the head of the page: an optional back button, a title with its subtitle, and an optional
 * row of period buttons. The row keeps no state of its own. A press goes from PeriodTab up to
 * select in Title, which reports it, hands the period to the caller's setter and then clears the
 * chosen topic in the store. The highlight moves only when the caller passes the new period back
 * down as selectedSegment.
 */
import { Pressable, StyleSheet, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { timeframeClickEvent } from '@/analytics/eventHelpers';
import { useTranslate } from '@/i18n/LocaleProvider';
import type { TextKey } from '@/i18n/textKeys';
import { accessibleState } from '@/ui/accessibleState';
import { colors } from '@/ui/colors';
import { GUTTER_HORIZONTAL, ICON_SIZE, ICON_STROKE } from '@/ui/metrics';
import { Touchable } from '@/ui/Touchable';
import { Typography } from '@/ui/Typography';
import { useIsTablet } from '@/ui/tablet';
import { useAppTheme } from '@/ui/theme';
import { type TimeFrame, TimeFrameEnum, useLearningHubStore } from './store';

/**
 * The order here is the order on screen. Text keys are kept instead of words, so the names are
 * translated at each render and follow the language.
 */
const PERIODS: readonly (readonly [TextKey, TimeFrame])[] = [
  ['library.history.periodMonth', TimeFrameEnum.ONE_MONTH],
  ['library.history.periodYear', TimeFrameEnum.ONE_YEAR],
  ['library.history.periodAll', TimeFrameEnum.ALL],
];

/** Of the names of periods: three stand side by side, and none of their words is broken. */
const LARGEST_PERIOD = 1.35;

interface Segment<T extends string> {
  readonly name: string;
  readonly value: T;
}

/**
 * T ties the three together: onSelect can only be handed a value of the same string type that the
 * segments carry.
 */
interface PeriodTabProps<T extends string> {
  readonly segments: readonly Segment<T>[];
  readonly selectedSegment: T;
  readonly onSelect: (value: T) => void;
}

/** One of several, side by side. */
export function PeriodTab<T extends string>({ segments, selectedSegment, onSelect }: PeriodTabProps<T>) {
  const isLight = useAppTheme() === 'light';
  // The fill and the text on it are chosen as a pair, so that the name of the selected segment
  // stays readable in either theme.
  const [filled, textOnFilled] = isLight ? [colors.black1, colors.white1] : [colors.dark.tertiary, colors.black1];
  return (
    <View style={styles.periods}>
      {segments.map(({ name, value }, index) => {
        // An exact match decides. If selectedSegment is none of the values, no button is filled
        // and all names are dimmed.
        const isSelected = value === selectedSegment;
        return (
          <Pressable
            key={value}
            accessibilityRole="button"
            accessibilityLabel={name}
            {...accessibleState('button', { selected: isSelected })}
            onPress={() => onSelect(value)}
            style={[styles.period, index > 0 && styles.separated, isSelected && { backgroundColor: filled }]}
            testID={`LearningHub_PeriodTab_${value}`}
          >
            <Typography
              type="body3"
              textAlign="center"
              maxFontSizeMultiplier={LARGEST_PERIOD}
              color={isSelected ? textOnFilled : 'grey'}
              style={{ opacity: isSelected ? 1 : 0.6 }}
            >
              {name}
            </Typography>
          </Pressable>
        );
      })}
    </View>
  );
}

interface ArrowProps {
  readonly size?: number;
  readonly color?: string;
}

/**
 * The drawing scales with size, and its stroke would scale too. Dividing by size / ICON_SIZE
 * undoes that: at half of ICON_SIZE the stroke is set twice as wide and then drawn at half scale.
 * A size of 0 would divide by zero.
 */
export function IconArrowLeft({ size = ICON_SIZE, color = colors.white1 }: ArrowProps) {
  return (
    <Svg aria-hidden width={size} height={size} viewBox="0 0 24 24" fill="none">
      <Path
        d="M20 12H4M4 12L10 6M4 12L10 18"
        stroke={color}
        // As thick at every size.
        strokeWidth={ICON_STROKE / (size / ICON_SIZE)}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </Svg>
  );
}

interface Props {
  readonly title: string;
  readonly subtitle: string;
  readonly selectedSegment: TimeFrame;
  readonly setSelectedSegment: (timeFrame: TimeFrame) => void;
  readonly showBackButton?: boolean;
  /**
   * Needed along with showBackButton: if either is absent, a spacer 8 high takes the place of the
   * button.
   */
  readonly onBackPress?: () => void;
  readonly showPeriodTab?: boolean;
}

/** How much was watched, and the choice of the time that this counts. */
export function Title({
  title,
  subtitle,
  selectedSegment,
  setSelectedSegment,
  showBackButton = false,
  onBackPress,
  showPeriodTab = false,
}: Props) {
  const t = useTranslate();
  // Without the period row there is nothing to put beside the title, so a tablet then gets the
  // same stacked layout as a phone.
  const isWide = useIsTablet() && showPeriodTab;
  const back = t('common.back', undefined, t('unavailableContentError.action')); // many languages have the word only there
  // The order matters: topicData is read before it is cleared, because it decides which page type
  // the event names. getState reads it at the moment of the press, so Title need not render again
  // when the topic changes. Pressing the period that is already selected also runs all of this,
  // and so closes an open topic.
  const select = (timeframe: TimeFrame) => {
    const { topicData, setTopicData } = useLearningHubStore.getState();
    void timeframeClickEvent({
      timeframe,
      content_discovery_context: 'Library',
      content_discovery_page_type: topicData ? 'History_secondary' : 'History',
    });
    setSelectedSegment(timeframe);
    setTopicData(null);
  };
  return (
    <View style={styles.frame}>
      {showBackButton && onBackPress ? (
        <Touchable
          accessibilityRole="button"
          accessibilityLabel={back}
          onPress={onBackPress}
          style={styles.back}
          testID="LearningHub_BackButton"
        >
          <IconArrowLeft size={18} color="grey" />
          <Typography type="link1" weight="semibold" color="grey">
            {back}
          </Typography>
        </Touchable>
      ) : (
        <View style={styles.noBack} />
      )}
      <View style={isWide && styles.sideBySide}>
        <View style={styles.title} testID="LearningHub_TitleContainer">
          <Typography type="h1">{title}</Typography>
          <Typography type="h4" color="grey">
            {subtitle}
          </Typography>
        </View>
        {showPeriodTab && (
          <View style={isWide && styles.besideTitle}>
            <PeriodTab
              segments={PERIODS.map(([key, value]) => ({ name: t(key), value }))}
              selectedSegment={selectedSegment}
              onSelect={select}
            />
          </View>
        )}
      </View>
    </View>
  );
}

/**
 * The hidden overflow of periods clips the fill of the first and last button to the rounded frame.
 * separated draws its line at the start edge, which changes sides in right-to-left layouts, and
 * goes on each button but the first.
 */
const styles = StyleSheet.create({
  frame: { paddingHorizontal: GUTTER_HORIZONTAL },
  back: { flexDirection: 'row', alignItems: 'center', gap: 6, marginTop: 12, marginBottom: 8, alignSelf: 'flex-start' },
  noBack: { height: 8 },
  title: { gap: 8, flexShrink: 1 },
  sideBySide: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: GUTTER_HORIZONTAL,
    marginBottom: 32,
  },
  besideTitle: { width: 380 },
  periods: {
    flexDirection: 'row',
    marginVertical: 32,
    borderWidth: 1,
    borderRadius: 8,
    borderColor: colors.gray[400],
    overflow: 'hidden',
  },
  period: { flex: 1, paddingVertical: 10, paddingHorizontal: 4, justifyContent: 'center' },
  separated: { borderStartWidth: 1, borderStartColor: colors.gray[400] },
});
