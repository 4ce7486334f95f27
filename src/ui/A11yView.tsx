import { StyleSheet, View, type ViewProps } from 'react-native';

/** A mark of one pixel by which tests and screen readers tell a state. */
export function A11yView({ style, ...props }: ViewProps) {
  return <View {...props} style={[style, styles.mark]} />;
}

const styles = StyleSheet.create({ mark: { position: 'absolute', width: 1, height: 1 } });
