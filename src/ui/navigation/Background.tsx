import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';

interface Props {
  /** Something else stands in front: neither a keyboard nor a screen reader finds the content meanwhile. */
  readonly isBehind: boolean;
  readonly style?: StyleProp<ViewStyle>;
  readonly children: ReactNode;
}

/** Pages that stay as they are while others cover them. */
export function Background({ isBehind, style, children }: Props) {
  const view = useRef<View & { inert?: boolean }>(null);
  useLayoutEffect(() => {
    // Means something to browsers alone; devices go by the property below.
    if (view.current) view.current.inert = isBehind;
  }, [isBehind]);
  return (
    <View ref={view} style={[styles.fill, style]} importantForAccessibility={isBehind ? 'no-hide-descendants' : 'auto'}>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
