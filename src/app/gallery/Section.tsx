/*
 * Lays out the gallery's pages: a padded block with a heading for a kind of component, and a
 * smaller captioned block for one of its states. Both only place what they are given and hold no
 * state.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { colors } from '@/ui/colors';
import { GUTTER_HORIZONTAL } from '@/ui/metrics';
import { Typography } from '@/ui/Typography';

interface Props {
  /**
   * In a section it also ends the test ID, so 'Player' gives 'Gallery_Player' and renaming a
   * heading changes that ID.
   */
  readonly title: string;
  readonly children?: ReactNode;
}

/** One kind of component. */
export function Section({ title, children }: Props) {
  return (
    <View style={styles.section} testID={`Gallery_${title}`}>
      <Typography accessibilityRole="header" type="h3" weight="semibold">
        {title}
      </Typography>
      {children}
    </View>
  );
}

/** One state of a component, under its name. */
export function State({ title, children }: Props) {
  return (
    <View style={styles.state}>
      <Typography type="caption" color={colors.gray2}>
        {title}
      </Typography>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  section: { paddingHorizontal: GUTTER_HORIZONTAL, paddingVertical: 24, gap: 16 },
  state: { gap: 6 },
});
