import { Children, cloneElement, type ReactElement, type ReactNode, useMemo } from 'react';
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
import Reanimated, { type AnimatedRef, type SharedValue, useAnimatedScrollHandler } from 'react-native-reanimated';
import { isScrollableList } from './isScrollableList';

interface Props {
  readonly children?: ReactNode;
  readonly contentContainerStyle?: StyleProp<ViewStyle>;
  readonly isScrollEnabled: boolean;
  readonly gesture: ComposedGesture;
  readonly scrollY: SharedValue<number>;
  readonly scrollRef: AnimatedRef<Reanimated.ScrollView>;
}

type ScrollEvent = NativeSyntheticEvent<NativeScrollEvent>;
type List = ReactElement<ScrollViewProps>;

/** Lists scroll by themselves and tell the sheet where they are; anything else stands in the sheet's own scroll view. */
export function SheetContent({ children, contentContainerStyle, isScrollEnabled, gesture, scrollY, scrollRef }: Props) {
  const onScroll = useAnimatedScrollHandler((event) => {
    scrollY.value = event.contentOffset.y;
  });

  const content = useMemo(() => {
    const scrollProps = {
      scrollEnabled: isScrollEnabled,
      scrollEventThrottle: 16,
      bounces: false,
      overScrollMode: 'never',
      showsVerticalScrollIndicator: true,
      nestedScrollEnabled: true,
    } as const satisfies ScrollViewProps;
    const withScroll = (list: List) =>
      cloneElement(list, {
        ...scrollProps,
        onScroll: (event: ScrollEvent) => {
          scrollY.value = event.nativeEvent.contentOffset.y;
          list.props.onScroll?.(event);
        },
      });

    const hasList = Children.toArray(children).some(isScrollableList);
    if (hasList) {
      return (
        <View style={styles.fill}>
          {Children.map(children, (child) => (isScrollableList(child) ? withScroll(child as List) : child))}
        </View>
      );
    }
    return (
      <Reanimated.ScrollView
        {...scrollProps}
        ref={scrollRef}
        onScroll={onScroll}
        style={styles.fill}
        contentContainerStyle={contentContainerStyle}
        keyboardShouldPersistTaps="handled"
      >
        {children}
      </Reanimated.ScrollView>
    );
  }, [children, contentContainerStyle, isScrollEnabled, onScroll, scrollRef, scrollY]);

  return (
    // A browser has to know beforehand which fingers scroll.
    <GestureDetector gesture={gesture} touchAction={isScrollEnabled ? 'pan-y' : 'none'}>
      {content}
    </GestureDetector>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
