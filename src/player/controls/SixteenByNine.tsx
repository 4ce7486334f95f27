import { StyleSheet, View, type ViewProps } from 'react-native';

interface Props extends ViewProps {
  /** Over its neighbours instead of among them. */
  readonly floating?: boolean;
}

/** As wide as its parent and never higher, in the shape of the picture whatever `style` says. */
export const SixteenByNine = ({ floating, style, ...props }: Props) => (
  <View {...props} style={[style, styles.box, floating && styles.floating]} />
);

const styles = StyleSheet.create({
  box: { width: '100%', aspectRatio: 16 / 9, maxHeight: '100%', flexGrow: 0, flexShrink: 1, flexBasis: 'auto' },
  floating: { position: 'absolute' },
});
