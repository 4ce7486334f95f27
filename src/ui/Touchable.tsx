import type { ReactNode, Ref } from 'react';
import {
  type AccessibilityRole,
  type AccessibilityState,
  type GestureResponderEvent,
  Pressable,
  type StyleProp,
  StyleSheet,
  TouchableHighlight,
  TouchableOpacity,
  View,
  type ViewProps,
  type ViewStyle,
} from 'react-native';
import { facts } from '@/platform/facts';
import { press } from '@/platform/press';
import { accessibleState } from './accessibleState';

type PressHandler = (event: GestureResponderEvent) => void;

export interface TouchableProps<V = unknown> extends Omit<ViewProps, 'style' | 'onBlur' | 'onFocus'> {
  readonly enabled?: boolean;
  /** Gets `value` when that is truthy, else the press event. */
  // A method, so that a handler may name the type of the value that it asked for.
  onPress?(valueOrEvent: V): void;
  readonly onPressIn?: PressHandler;
  readonly onPressOut?: PressHandler;
  readonly onLongPress?: PressHandler;
  readonly value?: V;
  /** Shown behind the content while pressed. */
  readonly underlayColor?: string;
  readonly withoutFeedback?: boolean;
  /** Can be pressed, yet is read out as disabled. */
  readonly announceDisabled?: boolean;
  /** Keeps the press alive while the finger strays a little. */
  readonly retainPress?: boolean;
  readonly activeOpacity?: number;
  readonly accessibilityRole?: AccessibilityRole;
  readonly accessibilityState?: AccessibilityState;
  readonly style?: StyleProp<ViewStyle>;
  readonly children?: ReactNode;
  readonly ref?: Ref<View>;
}

const PRESSED_OPACITY = 0.2;
const RETENTION = { top: 20, right: 20, bottom: 20, left: 20 };

/** Everything that can be pressed. Without a handler, or disabled, it is a plain dimmed view. */
export function Touchable<V = unknown>({
  enabled = true,
  onPress,
  onPressIn,
  onPressOut,
  value,
  underlayColor,
  withoutFeedback,
  announceDisabled,
  retainPress,
  activeOpacity,
  accessibilityRole = 'button',
  accessibilityState,
  hitSlop,
  style,
  ...props
}: TouchableProps<V>) {
  const isActive = enabled && Boolean(onPress || onPressIn || onPressOut);
  const isAnnouncedDisabled = !isActive || announceDisabled || accessibilityState?.disabled;
  const shared = {
    // An end-to-end test finds the children by their own identifiers.
    accessible: !facts.facts.isEndToEndTest,
    ...props,
    accessibilityRole,
    ...accessibleState(accessibilityRole, {
      ...accessibilityState,
      ...(isAnnouncedDisabled && { disabled: true }),
    }),
  };
  if (!isActive) return <View {...shared} nativeID="Untouchable" style={[styles.untouchable, style]} />;

  const pressable = {
    ...shared,
    ...press.reach(hitSlop),
    ...(retainPress && { pressRetentionOffset: RETENTION }),
    onPress:
      onPress &&
      ((event: GestureResponderEvent) => {
        press.note(event);
        onPress(value || (event as V));
      }),
    onPressIn,
    onPressOut,
  };
  if (announceDisabled) {
    return (
      <Pressable
        {...pressable}
        style={({ pressed }) => [style, pressed && { opacity: activeOpacity ?? PRESSED_OPACITY }]}
      />
    );
  }
  if (underlayColor) {
    return (
      <TouchableHighlight {...pressable} underlayColor={underlayColor} activeOpacity={activeOpacity} style={style} />
    );
  }
  if (withoutFeedback) return <Pressable {...pressable} style={style} />;
  return <TouchableOpacity {...pressable} activeOpacity={activeOpacity} style={style} />;
}

Touchable.displayName = 'Touchable';

const styles = StyleSheet.create({ untouchable: { opacity: PRESSED_OPACITY } });
