import { StyleSheet, View, type ViewProps, type ViewStyle } from 'react-native';
import { screen } from '@/platform/screen';
import type { Insets } from '@/platform/screen/types';
import { useObservable } from '@/platform/useObservable';

type Inset = 'always' | 'never';

interface EdgeProps {
  readonly top?: Inset;
  readonly bottom?: Inset;
  readonly left?: Inset;
  readonly right?: Inset;
  readonly horizontal?: Inset;
  readonly vertical?: Inset;
}

export interface SafeAreaViewProps extends ViewProps, EdgeProps {
  /** Asked for each edge that has no property of its own. */
  readonly forceInset?: EdgeProps;
}

type Edge = keyof Insets;

const AXES = { top: 'vertical', bottom: 'vertical', left: 'horizontal', right: 'horizontal' } as const;

/** An edge is kept unless it, or its axis, says "never". */
export function keptEdges(props: EdgeProps, forceInset: EdgeProps = {}): Edge[] {
  const isNever = (key: keyof EdgeProps) => (props[key] ?? forceInset[key]) === 'never';
  return (['top', 'bottom', 'left', 'right'] as const).filter((edge) => !isNever(edge) && !isNever(AXES[edge]));
}

const PADDINGS = {
  top: ['paddingTop', 'paddingVertical', 'padding'],
  bottom: ['paddingBottom', 'paddingVertical', 'padding'],
  left: ['paddingLeft', 'paddingHorizontal', 'padding'],
  right: ['paddingRight', 'paddingHorizontal', 'padding'],
} as const satisfies Record<Edge, readonly (keyof ViewStyle)[]>;

/** Keeps its content clear of the notch, the system bars and round corners, besides the padding of its own style. */
export function SafeAreaView({
  top,
  bottom,
  left,
  right,
  horizontal,
  vertical,
  forceInset,
  style,
  ...props
}: SafeAreaViewProps) {
  const { insets } = useObservable(screen);
  const own: ViewStyle = StyleSheet.flatten(style) ?? {};
  const padding: ViewStyle = {};
  for (const edge of keptEdges({ top, bottom, left, right, horizontal, vertical }, forceInset)) {
    if (insets[edge] === 0) continue;
    const given = PADDINGS[edge].map((key) => own[key]).find((value) => value !== undefined);
    padding[PADDINGS[edge][0]] = insets[edge] + (typeof given === 'number' ? given : 0);
  }
  return <View {...props} style={[style, padding]} />;
}
