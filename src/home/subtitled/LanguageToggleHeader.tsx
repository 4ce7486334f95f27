import type { Ref } from 'react';
import { StyleSheet, View } from 'react-native';
import { colors } from '@/ui/colors';
import { ToggleAnimated } from '@/ui/ListInner/ToggleAnimated';
import { GUTTER_HORIZONTAL } from '@/ui/metrics';
import { Typography } from '@/ui/Typography';
import { useRouteAppTheme } from '@/ui/theme';

const LARGEST_LABEL = 1.4; // it shares its line with the title

interface Props {
  readonly title: string;
  readonly languageLabel: string;
  /** Without it the title stands alone, and what lies below where it would be with the switch. */
  readonly isOffered: boolean;
  readonly value: boolean;
  readonly onValueChange: (value: boolean) => void;
  /** The switch, for whoever points at it. */
  readonly toggleRef?: Ref<View>;
  readonly onToggleLayout?: () => void;
}

/** What stands first on home, and beside it the switch to talks with subtitles alone. */
export function LanguageToggleHeader({
  title,
  languageLabel,
  isOffered,
  value,
  onValueChange,
  toggleRef,
  onToggleLayout,
}: Props) {
  const labelColor = useRouteAppTheme() === 'light' ? colors.light.tertiary : colors.dark.tertiary;
  return (
    <View style={styles.row} testID="Home_LanguageToggleHeader">
      <Typography
        type="subHeader2"
        weight="bold"
        accessibilityRole="header"
        style={styles.title}
        testID="Home_RecommendationTitle"
      >
        {title}
      </Typography>
      {isOffered && (
        <View style={styles.group}>
          <Typography
            type="caption"
            weight="semibold"
            color={labelColor}
            numberOfLines={1}
            maxFontSizeMultiplier={LARGEST_LABEL}
            style={styles.label}
            testID="Home_LanguageLabel"
          >
            {languageLabel}
          </Typography>
          <View ref={toggleRef} collapsable={false} onLayout={onToggleLayout} testID="Home_LanguageToggleAnchor">
            <ToggleAnimated
              value={value}
              onValueChange={onValueChange}
              accessibilityLabel={languageLabel}
              testID="Home_LanguageToggle"
            />
          </View>
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 16,
    minHeight: 38,
    marginBottom: 16,
    paddingHorizontal: GUTTER_HORIZONTAL,
  },
  title: { flex: 1 },
  group: { flexDirection: 'row', alignItems: 'center', gap: 8, flexShrink: 1 },
  label: { flexShrink: 1 },
});
