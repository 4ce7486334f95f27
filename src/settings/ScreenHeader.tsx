/*
 * Lays out the top of a settings page: an optional title, an optional description and whatever
 * children the page adds. The two text pieces are also attached to the component, so pages can
 * place them themselves in the same look.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View, type ViewProps } from 'react-native';
import { GUTTER_HORIZONTAL, GUTTER_VERTICAL } from '@/ui/metrics';
import { Typography, type TypographyProps } from '@/ui/Typography';

/**
 * These properties are left out of the accepted ones because the pieces below set them after the
 * spread, which would override a caller's value anyway.
 */
type FixedLook = 'style' | 'type' | 'weight';

const Title = (props: Omit<TypographyProps, FixedLook>) => (
  <Typography {...props} type="h3" weight="bold" style={styles.title} />
);

const Description = (props: Omit<TypographyProps, FixedLook>) => (
  <Typography {...props} type="body2" style={styles.description} />
);

interface Props extends ViewProps {
  /**
   * An empty string counts as absent, so neither an empty heading nor its margin is rendered.
   */
  readonly title?: string;
  readonly subtitle?: string;
  readonly children?: ReactNode;
}

/** What stands at the top of a page of the settings. A given style takes the place of its own, the gutter included. */
export function ScreenHeader({ title = '', subtitle = '', children, ...rest }: Props) {
  return (
    <View style={styles.block} {...rest}>
      {title !== '' && <Title accessibilityRole="header">{title}</Title>}
      {subtitle !== '' && <Description>{subtitle}</Description>}
      {children}
    </View>
  );
}

// Makes the piece reachable as ScreenHeader.Title for content passed as children.
ScreenHeader.Title = Title;
ScreenHeader.Description = Description;

const styles = StyleSheet.create({
  block: { marginHorizontal: GUTTER_HORIZONTAL },
  title: { flexDirection: 'row', alignItems: 'center', marginBottom: 5 + GUTTER_VERTICAL },
  description: { marginBottom: GUTTER_VERTICAL },
});
