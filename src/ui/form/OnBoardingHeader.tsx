/*
 * Draws a form's head as two siblings, a stretching gap and the block with title and children. The
 * gap pushes the block down only in a column with free height; elsewhere it keeps its minimum of
 * 20. A title comes as a string prop or as the attached Title among the children.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View, type ViewProps } from 'react-native';
import { GUTTER_HORIZONTAL } from '../metrics';
import { Typography, type TypographyProps } from '../Typography';

interface Props extends ViewProps {
  readonly title?: string;
  readonly children?: ReactNode;
}

/** The head of a form: takes the free space above itself, so that it stands low on the screen. */
export function OnBoardingHeader({ title, style, children, ...props }: Props) {
  return (
    <>
      <View style={styles.space} />
      <View style={[styles.header, style]} {...props} testID="OnBoardingHeader">
        {title ? <Title>{title}</Title> : null}
        {children}
      </View>
    </>
  );
}

function Title({ testID = 'OnBoardingHeader.Title', children, ...props }: TypographyProps) {
  // A missing or empty text leaves no blank heading for a screen reader to stop at.
  if (!children) return null;
  return (
    <Typography accessibilityRole="header" type="h3" weight="900" textAlign="center" {...props} testID={testID}>
      {children}
    </Typography>
  );
}

OnBoardingHeader.displayName = 'OnBoardingHeader';
Title.displayName = 'OnBoardingHeader.Title';
OnBoardingHeader.Title = Title;

const styles = StyleSheet.create({
  space: { flex: 1, minHeight: GUTTER_HORIZONTAL },
  header: { paddingBottom: 20, paddingHorizontal: 10, justifyContent: 'flex-end' },
});
