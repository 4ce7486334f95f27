/*
 * Builds a screen's outer layers from the inside out: a root that is a plain or a scrolling view,
 * then, where asked for, a safe area and a themed background, and around them all an error
 * boundary. A context tells templates nested inside that the space covered at the bottom is
 * already allowed for. The scrolling variant passes its scroll and layout handlers and its ref
 * through useFollowBottom, then renders the same template with scroll switched on.
 */
import { useIsFocused } from '@react-navigation/native';
import { createContext, type ReactNode, type Ref, useContext, useMemo } from 'react';
import { ScrollView, type ScrollViewProps, type StyleProp, View, type ViewStyle } from 'react-native';
import { accessibleState } from './accessibleState';
import { appStyles } from './appStyles';
import { useBottomContentPadding } from './bottomCover';
import { ErrorBoundary } from './ErrorBoundary';
import { type FollowBottomProps, useFollowBottom } from './followBottom';
import { SafeAreaView } from './SafeAreaView';
import { useIsTablet } from './tablet';
import { useRouteAppTheme } from './theme';
import { useErrorTrackerLogScreen } from './useErrorTrackerLogScreen';

export { useBottomContentPadding } from './bottomCover';
export { useErrorTrackerLogScreen } from './useErrorTrackerLogScreen';

export interface ScreenTemplateProps extends Omit<ScrollViewProps, 'children'> {
  /** The content may grow beyond the screen. */
  readonly scroll?: boolean;
  /** A tap outside a text input hides the keyboard; the content keeps the screen's height. */
  readonly keyboardDismiss?: boolean;
  readonly forceSafeArea?: boolean;
  /**
   * Has no further effect beside forceSafeArea, which covers the top edge too.
   */
  readonly forceSafeAreaTop?: boolean;
  /** In a scrolling root on a tablet's window, a narrow column in the middle. */
  readonly centerTablet?: boolean;
  /** Paints the theme's background behind the screen. */
  readonly background?: boolean;
  /** The screen's name in the error tracker. */
  readonly name?: string;
  readonly style?: StyleProp<ViewStyle>;
  readonly children?: ReactNode;
  /** The root view, or the scroll view when the root scrolls. */
  readonly ref?: Ref<ScrollView & View>;
}

const TABLET_COLUMN: ViewStyle = { justifyContent: 'center', flex: 1, width: 360, alignSelf: 'center' };
const FILL: ViewStyle = { flex: 1 };

const InsideTemplateContext = createContext(false);

/** The root of nearly every screen. */
export function ScreenTemplate({
  scroll = false,
  keyboardDismiss = false,
  keyboardShouldPersistTaps = 'never',
  forceSafeArea = false,
  forceSafeAreaTop = false,
  centerTablet = false,
  contentContainerStyle,
  background = false,
  name,
  testID,
  accessibilityLabel = testID,
  style,
  ref,
  ...props
}: ScreenTemplateProps) {
  useErrorTrackerLogScreen(name || accessibilityLabel || testID);
  const isFocused = useIsFocused();
  const isLight = useRouteAppTheme() === 'light';
  // The hook stands before the &&, so that it runs in every render whatever centerTablet is.
  const isColumn = useIsTablet() && centerTablet;
  const isInside = useContext(InsideTemplateContext);
  const cover = useBottomContentPadding();
  // The outermost template alone pads for the cover. With a cover of 60, a nested template that
  // added its own would leave a gap of 120.
  const bottomPadding = isInside ? 0 : cover;
  // keyboardDismiss needs a scroll view even where nothing scrolls, since it is the scroll view
  // that hides the keyboard on a tap outside the input.
  const isScrollRoot = scroll || keyboardDismiss;

  // A scrolling root takes the padding inside its content, so that the last item can be scrolled
  // clear of the cover. The padding comes last and replaces a paddingBottom of the caller's; at 0
  // it is left out and the caller's stands. Without scroll, FILL holds the content to the screen's
  // height.
  const rootStyles = useMemo(() => {
    const padding = bottomPadding !== 0 && { paddingBottom: bottomPadding };
    if (!isScrollRoot) return { style: [FILL, style, padding] };
    return {
      style: [FILL, style],
      keyboardShouldPersistTaps,
      contentContainerStyle: [!scroll && FILL, isColumn && TABLET_COLUMN, contentContainerStyle, padding],
    };
  }, [isScrollRoot, scroll, style, isColumn, contentContainerStyle, keyboardShouldPersistTaps, bottomPadding]);

  // The root's styles and SCROLL_LOOK are spread after the caller's props, so a caller can't bring
  // the scroll indicators back.
  const Root = isScrollRoot ? ScrollView : View;
  let content = (
    <Root
      testID={testID}
      accessibilityLabel={accessibilityLabel}
      {...accessibleState(undefined, { disabled: !isFocused })}
      {...props}
      {...rootStyles}
      ref={ref}
      {...(isScrollRoot && SCROLL_LOOK)}
    />
  );
  if (forceSafeArea || forceSafeAreaTop) {
    // The other edges need an explicit "never", because SafeAreaView keeps any edge that isn't
    // told so.
    const others = forceSafeArea ? 'always' : 'never';
    content = (
      <SafeAreaView
        top="always"
        bottom={others}
        left={others}
        right={others}
        style={[style, FILL]}
        testID={`${testID}>SafeAreaView`}
      >
        {content}
      </SafeAreaView>
    );
  }
  // Wrapped around the safe area, so that the colour also lies behind the strips left free at its
  // edges.
  if (background) {
    content = <View style={isLight ? appStyles.screenLightMode : appStyles.screenDarkMode}>{content}</View>;
  }
  return (
    <ErrorBoundary>
      <InsideTemplateContext value={true}>{content}</InsideTemplateContext>
    </ErrorBoundary>
  );
}

const SCROLL_LOOK = {
  showsHorizontalScrollIndicator: false,
  showsVerticalScrollIndicator: false,
  overScrollMode: 'never',
} as const;

/**
 * At 17 ms between events, at most about 59 scroll events arrive in a second.
 */
const SCROLL_EVENT_MS = 17;

/** A scrolling screen that can keep the end of its content in sight while the visible area shrinks. */
function ScreenTemplateScroll({
  persistScrollPositionFromBottom = 0,
  scrollEnabled = true,
  onScroll,
  onLayout,
  ref,
  ...props
}: ScreenTemplateProps & FollowBottomProps) {
  const following = useFollowBottom({ persistScrollPositionFromBottom, onScroll, onLayout, ref });
  return (
    <ScreenTemplate
      {...props}
      {...following}
      scroll
      scrollEventThrottle={SCROLL_EVENT_MS}
      snapToEnd
      scrollEnabled={scrollEnabled}
    />
  );
}

// The scrolling variant isn't exported by itself; this property is the way to it.
ScreenTemplate.Scroll = ScreenTemplateScroll;
