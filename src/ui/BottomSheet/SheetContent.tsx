/*
 * Puts the sheet's content into something that scrolls and reports its offset through `scrollY`,
 * so that the sheet's gestures can tell a scroll from a drag. Lists among the direct children are
 * cloned with the sheet's scroll settings; without any, all children go into one scroll view.
 * Crossing the top threshold is also copied into React state, because the touch style depends on
 * it.
 */
import { Children, cloneElement, type ReactElement, type ReactNode, useMemo, useState } from 'react';
import {
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  type ScrollViewProps,
  type StyleProp,
  StyleSheet,
  View,
  type ViewStyle,
} from 'react-native';
import { type ComposedGesture, GestureDetector } from 'react-native-gesture-handler';
import Reanimated, {
  type AnimatedRef,
  type SharedValue,
  useAnimatedReaction,
  useAnimatedScrollHandler,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { SCROLL_TOP_THRESHOLD } from './constants';
import { isScrollableList } from './isScrollableList';

interface Props {
  readonly children?: ReactNode;
  readonly contentContainerStyle?: StyleProp<ViewStyle>;
  readonly isScrollEnabled: boolean;
  readonly gesture: ComposedGesture;
  /**
   * Written here on each scroll event, by a list or by the sheet's own scroll view.
   */
  readonly scrollY: SharedValue<number>;
  /**
   * Attached to the sheet's own scroll view only; with a list among the children it stays
   * unattached.
   */
  readonly scrollRef: AnimatedRef<Reanimated.ScrollView>;
}

type ScrollEvent = NativeSyntheticEvent<NativeScrollEvent>;
type List = ReactElement<ScrollViewProps>;

/** Lists scroll by themselves and tell the sheet where they are; anything else stands in the sheet's own scroll view. */
export function SheetContent({ children, contentContainerStyle, isScrollEnabled, gesture, scrollY, scrollRef }: Props) {
  const onScroll = useAnimatedScrollHandler((event) => {
    scrollY.value = event.contentOffset.y;
  });

  // A shared value causes no render, so the one fact that `touchAction` needs is kept as state
  // too.
  const [isAtTop, setAtTop] = useState(true);
  useAnimatedReaction(
    () => scrollY.value <= SCROLL_TOP_THRESHOLD,
    (isNow, before) => {
      // The first run has no earlier value and is skipped. After that only a crossing counts:
      // going from 0 to 40 sends one `false`, going on to 80 sends nothing.
      if (before !== null && isNow !== before) scheduleOnRN(setAtTop, isNow);
    },
  );
  // A browser has to know beforehand which fingers scroll: the others drag the sheet. Phones sort it out by themselves.
  const touchAction = isScrollEnabled ? (isAtTop ? 'pan-down' : 'pan-y') : 'none';

  const content = useMemo(() => {
    const fingers = { touchAction } as ViewStyle;
    const scrollProps = {
      scrollEnabled: isScrollEnabled,
      scrollEventThrottle: 16,
      bounces: false,
      overScrollMode: 'never',
      showsVerticalScrollIndicator: true,
      nestedScrollEnabled: true,
    } as const satisfies ScrollViewProps;
    // The sheet's settings replace the list's own, such as `scrollEnabled` or `bounces`. Its style
    // and `onScroll` are kept and added to, with the touch style last so that it wins.
    const withScroll = (list: List) =>
      cloneElement(list, {
        ...scrollProps,
        style: [list.props.style, fingers],
        // A plain function instead of the animated handler, since a cloned list need not be a
        // Reanimated component. The caller's handler still gets the event.
        onScroll: (event: ScrollEvent) => {
          scrollY.value = event.nativeEvent.contentOffset.y;
          list.props.onScroll?.(event);
        },
      });

    // Looks at direct children only: a list inside a View or a fragment is not found, and the
    // whole content then lands in the scroll view.
    const hasList = Children.toArray(children).some(isScrollableList);
    // Siblings of a list stay outside any scroll view and don't move with it, and
    // `contentContainerStyle` is not used.
    if (hasList) {
      return Children.map(children, (child) => (isScrollableList(child) ? withScroll(child as List) : child));
    }
    return (
      <Reanimated.ScrollView
        {...scrollProps}
        ref={scrollRef}
        onScroll={onScroll}
        style={[styles.fill, fingers]}
        contentContainerStyle={contentContainerStyle}
        keyboardShouldPersistTaps="handled"
      >
        {children}
      </Reanimated.ScrollView>
    );
  }, [children, contentContainerStyle, isScrollEnabled, touchAction, onScroll, scrollRef, scrollY]);

  // The detector needs one native view to attach to, while `content` may be several elements.
  return (
    <GestureDetector gesture={gesture}>
      <View style={styles.fill}>{content}</View>
    </GestureDetector>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
