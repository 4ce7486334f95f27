import { memo } from 'react';
import { StyleSheet } from 'react-native';
import { Touchable } from '../Touchable';
import { Typography, type TypographyProps } from '../Typography';

interface Props {
  readonly onPress?: () => void;
  readonly testID?: string;
  readonly children?: TypographyProps['children'];
}

/** A line of text in the middle that leads somewhere. */
export const Link = memo(function Link({ onPress, testID = 'Link', children }: Props) {
  return (
    <Touchable accessible accessibilityRole="link" onPress={onPress && (() => onPress())} testID={testID}>
      {children ? (
        <Typography type="link2" style={styles.text}>
          {children}
        </Typography>
      ) : null}
    </Touchable>
  );
});

const styles = StyleSheet.create({
  // 36 high, and with its lines together where it takes two.
  text: { color: 'grey', textAlign: 'center', textAlignVertical: 'center', lineHeight: 20, paddingVertical: 8 },
});
