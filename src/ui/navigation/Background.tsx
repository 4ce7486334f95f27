import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';

/** For a view that something else stands in front of: neither a keyboard nor a screen reader finds it meanwhile. */
export function useBehind(isBehind: boolean) {
  const ref = useRef<View & { inert?: boolean }>(null);
  useLayoutEffect(() => {
    // Means something to browsers alone; devices go by the property below.
    if (ref.current) ref.current.inert = isBehind;
  }, [isBehind]);
  return { ref, importantForAccessibility: isBehind ? 'no-hide-descendants' : 'auto' } as const;
}

interface Props {
  readonly isBehind: boolean;
  readonly style?: StyleProp<ViewStyle>;
  readonly children: ReactNode;
}

/** Pages that stay as they are while others cover them. */
export function Background({ isBehind, style, children }: Props) {
  return (
    <View {...useBehind(isBehind)} style={[styles.fill, style]}>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
