import { StyleSheet } from 'react-native';
import { breakableAfter } from '@/i18n/breakableAfter';
import { inOwnDirection } from '@/i18n/inOwnDirection';
import { Typography } from '@/ui/Typography';

interface Props {
  readonly text: string;
  readonly address: string | null | undefined;
  readonly testID: string;
}

/** A sentence that ends with the user's address. */
export const TextWithAddress = ({ text, address, testID }: Props) => (
  <Typography type="body3" textAlign="center" style={styles.text} testID={testID}>
    {text}
    {address ? (
      <Typography type="body3" weight="bold">
        {inOwnDirection(breakableAfter('@', address))}
      </Typography>
    ) : null}
  </Typography>
);

const styles = StyleSheet.create({ text: { marginBottom: 20 } });
