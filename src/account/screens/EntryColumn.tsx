import type { ReactNode } from 'react';
import { KeyboardAvoidingView, StyleSheet } from 'react-native';
import { GUTTER_HORIZONTAL, isTabletDevice } from '@/ui/metrics';

interface Props {
  readonly children: ReactNode;
  /** Makes room for the keyboard; on unless told otherwise. */
  readonly isAvoidingKeyboard?: boolean;
}

/** The content of every screen on the way into the app: one column, narrow on a tablet, clear of the keyboard. */
export const EntryColumn = ({ children, isAvoidingKeyboard = true }: Props) => (
  <KeyboardAvoidingView behavior="height" enabled={isAvoidingKeyboard} style={styles.column}>
    {children}
  </KeyboardAvoidingView>
);

const styles = StyleSheet.create({
  column: {
    flexGrow: 1,
    width: '100%',
    maxWidth: isTabletDevice ? 320 + 2 * GUTTER_HORIZONTAL : undefined,
    paddingHorizontal: GUTTER_HORIZONTAL,
    alignSelf: 'center',
  },
});
