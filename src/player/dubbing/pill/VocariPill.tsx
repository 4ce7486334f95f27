import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { useTranslate } from '@/i18n/LocaleProvider';
import { Touchable } from '@/ui/Touchable';
import { Typography } from '@/ui/Typography';
import { IconVocariLogo } from '@/ui/Wordmark';
import { vocariTokens } from '../tokens';
import { VocariToggle } from './VocariToggle';

interface ChevronProps {
  readonly direction?: 'up' | 'down';
  readonly size?: number;
  readonly color?: string;
}

export const VocariChevron = ({ direction = 'up', size = 16, color = '#FFFFFF' }: ChevronProps) => (
  <Svg aria-hidden width={size} height={size} viewBox="0 0 16 16" fill="none">
    <Path
      d="M6 12L10 8L6 4"
      transform={`rotate(${direction === 'up' ? -90 : 90} 8 8)`}
      stroke={color}
      strokeWidth={1.33333}
      strokeLinecap="round"
      strokeLinejoin="round"
    />
  </Svg>
);

interface Props {
  /** Else the wordmark alone. */
  readonly expanded: boolean;
  readonly isOn: boolean;
  readonly languageEndonym: string;
  readonly onToggle: () => void;
  readonly onOpenPicker: () => void;
  readonly onExpand: () => void;
  readonly testID?: string;
}

const { pill, text, toggle } = vocariTokens;
const LARGEST_TEXT = 1.3; // the pill must leave the time row where it is

/** The switch and the language of the dubbed voice. */
export const VocariPill = memo(function VocariPill(props: Props) {
  const { expanded, isOn, languageEndonym, onToggle, onOpenPicker, onExpand, testID = 'VocariPill' } = props;
  const t = useTranslate();
  const logo = <IconVocariLogo width={pill.logoWidth} height={pill.logoHeight} />;
  return (
    // Another language is another capsule: it doesn't stretch from the old name to the new one.
    <View key={languageEndonym} style={styles.capsule} testID={testID}>
      {expanded ? (
        <>
          {logo}
          <View style={styles.expanded} testID="VocariPillExpandedBlock">
            <VocariToggle isOn={isOn} onToggle={onToggle} />
            <Touchable
              onPress={onOpenPicker}
              accessibilityLabel={languageEndonym}
              hitSlop={{ top: 12, bottom: 12, right: 12 }}
              style={styles.language}
              testID="VocariPillLanguage"
            >
              <Typography
                type="caption"
                weight="semibold"
                color={isOn ? text.white : text.inactive}
                numberOfLines={1}
                maxFontSizeMultiplier={LARGEST_TEXT}
                style={styles.endonym}
              >
                {languageEndonym}
              </Typography>
              <VocariChevron />
            </Touchable>
          </View>
        </>
      ) : (
        <Touchable onPress={onExpand} accessibilityLabel={t('vocari.sheet.title')} hitSlop={12} testID="VocariPillLogo">
          {logo}
        </Touchable>
      )}
    </View>
  );
});

const styles = StyleSheet.create({
  capsule: {
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'flex-start',
    gap: pill.rowGapLarge,
    minHeight: toggle.height + 2 * pill.paddingV,
    paddingHorizontal: pill.paddingH,
    paddingVertical: pill.paddingV,
    borderWidth: 1,
    borderColor: pill.glowBorder,
    borderRadius: pill.radiusLarge,
    backgroundColor: pill.bg,
  },
  expanded: { flexDirection: 'row', alignItems: 'center', gap: pill.rowGapLarge },
  language: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  endonym: { fontSize: text.size, lineHeight: text.lineHeight, letterSpacing: text.letterSpacing },
});
