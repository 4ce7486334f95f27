/*
 * Puts a centred label above a padded input and passes the remaining props on to that input.
 */
import { StyleSheet, View } from 'react-native';
import { colors } from '../colors';
import { Typography } from '../Typography';
import { PaddedInput, type PaddedInputProps } from './PaddedInput';

interface Props extends PaddedInputProps {
  readonly label?: string;
  /**
   * Only colours the label red; the input is not told.
   */
  readonly hasError?: boolean;
}

/** A boxed input under its name. */
export function OnBoardingField({ label = '', hasError = false, ...props }: Props) {
  // The label also names the input for screen readers, unless the caller's own
  // `accessibilityLabel`, spread later, replaces it. An empty label sets no name.
  return (
    <View style={styles.field}>
      <Typography type="body4" textAlign="center" color={hasError ? colors.red1 : undefined} style={styles.label}>
        {label}
      </Typography>
      <PaddedInput accessibilityLabel={label || undefined} {...props} />
    </View>
  );
}

const styles = StyleSheet.create({ field: { paddingBottom: 20 }, label: { marginBottom: 5 } });
