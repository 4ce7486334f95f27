/** The Library: a bar of pills, and a page for each. */
import {
  createMaterialTopTabNavigator,
  type MaterialTopTabBarProps,
  type MaterialTopTabNavigationOptions,
} from '@react-navigation/material-top-tabs';
import { useNavigationState, useRoute } from '@react-navigation/native';
import { type ComponentType, type ReactNode, type RefObject, useEffect, useLayoutEffect, useRef } from 'react';
import { type LayoutChangeEvent, Pressable, ScrollView, StyleSheet, View } from 'react-native';
import { useUserStore } from '@/account/stores/user';
import type { Screens } from '@/core/navigation/routes';
import { useTranslate } from '@/i18n/LocaleProvider';
import type { TextKey } from '@/i18n/textKeys';
import { scrolling } from '@/platform/scrolling';
import { TabHeader } from '@/settings/TabHeader';
import { accessibleState } from '@/ui/accessibleState';
import { colors } from '@/ui/colors';
import { GUTTER_HORIZONTAL } from '@/ui/metrics';
import { Background } from '@/ui/navigation/Background';
import { SafeAreaView } from '@/ui/SafeAreaView';
import { ScreenTemplate } from '@/ui/ScreenTemplate';
import { Typography } from '@/ui/Typography';
import { useIsTablet } from '@/ui/tablet';
import { useAppTheme } from '@/ui/theme';
import { UserActivityListKeepListeningConnected } from './KeepListening';
import { UserActivityListKeepWatching } from './KeepWatching';
import { HistoryScreen } from './learningHub/HistoryScreen';
import { clampedTabBarOffset, lastOffset, nextTabBarOffset, type PillPlace } from './tabBar';
import { UserActivityListDownloaded, UserActivityListSaved } from './UserActivityTalkList';

type PageName = 'History' | 'Saved' | 'Downloads' | 'KeepWatching' | 'KeepListening';

interface Page {
  readonly name: PageName;
  readonly label: TextKey;
  readonly component: ComponentType;
  /** The page's name in reports. */
  readonly reportedAs: string;
  /**
   * Left out means that the page is there for signed-out users too.
   */
  readonly needsAccount?: boolean;
  /**
   * An empty string is still passed on as a param; only a page that leaves this out gets no topic
   * param at all.
   */
  readonly topic?: string;
}

const INITIAL = 'History';
/**
 * The order here is the order of the pills and of the pages. A name has to be unique, since it
 * serves as route name, React key and key of the measured pill.
 */
const PAGES: readonly Page[] = [
  { name: INITIAL, label: 'user.history', component: HistoryScreen, reportedAs: 'History', topic: '' },
  {
    name: 'Saved',
    label: 'myLibrary.savedChip',
    component: UserActivityListSaved,
    reportedAs: 'Saved',
    needsAccount: true,
    topic: '',
  },
  {
    name: 'Downloads',
    label: 'myLibrary.downloads.title',
    component: UserActivityListDownloaded,
    reportedAs: 'Downloads',
    needsAccount: true,
    topic: '',
  },
  {
    name: 'KeepWatching',
    label: 'myLibrary.keepWatching.title',
    component: UserActivityListKeepWatching,
    reportedAs: 'Keep watching',
  },
  {
    name: 'KeepListening',
    label: 'myLibrary.keepListening.title',
    component: UserActivityListKeepListeningConnected,
    reportedAs: 'Keep listening',
  },
];

const Tabs = createMaterialTopTabNavigator<Screens>();

/** Each page is made when it is first shown: every list reads a good deal at its start. */
const PAGE_OPTIONS: MaterialTopTabNavigationOptions = { lazy: true, sceneStyle: { backgroundColor: 'transparent' } };

/**
 * Signed in, all five pages are registered; signed out, Saved and Downloads drop out and three
 * remain. Since the navigator's routes follow this list, signing out can take away the page in
 * sight, which the tab bar then handles through lastChosen. Swiping between pages is enabled on
 * the first page alone.
 */
export function LibraryTab() {
  const t = useTranslate();
  const isAuthenticated = useUserStore((user) => user.isAuthenticated);
  // Shared by the swipe listener, the pills and the restoring component. A ref, because writing it
  // must not redraw the navigator.
  const lastChosen = useRef<string>(undefined);
  return (
    <ScreenTemplate testID="Library">
      <SafeAreaView bottom="never">
        <TabHeader />
      </SafeAreaView>
      <Tabs.Navigator
        initialRouteName={INITIAL}
        screenOptions={PAGE_OPTIONS}
        screenLayout={pageBesideOthers}
        screenListeners={({ route }) => ({
          // A swipe is noted as a choice as well, not just a tap on a pill.
          swipeEnd() {
            lastChosen.current = route.name;
          },
        })}
        tabBar={(props) => <LibraryTabBar {...props} lastChosen={lastChosen} />}
      >
        {PAGES.filter(({ needsAccount }) => isAuthenticated || !needsAccount).map(
          ({ name, label, component, reportedAs, topic }) => (
            <Tabs.Screen
              key={name}
              name={name}
              component={component}
              options={{ title: t(label), swipeEnabled: name === INITIAL }}
              initialParams={{
                contentDiscoveryPageType: reportedAs,
                sourceContext: 'Library',
                sourceContextEngagement: 'Library',
                ...(topic !== undefined && { topic }),
              }}
            />
          ),
        )}
      </Tabs.Navigator>
    </ScreenTemplate>
  );
}

/** The pages lie side by side: a keyboard and a screen reader find the one in sight alone. */
const pageBesideOthers = ({ children }: { readonly children: ReactNode }) => <SidePage>{children}</SidePage>;

/**
 * A component of its own, because the two hooks below need one to run in; it tells its own route
 * from the focused one.
 */
function SidePage({ children }: { readonly children: ReactNode }) {
  const { key } = useRoute();
  // The selector gives a boolean, so a change of page redraws just those pages whose answer
  // changes, not every page that has been made.
  const isInSight = useNavigationState(({ routes, index }) => routes[index]?.key === key);
  return <Background isBehind={!isInSight}>{children}</Background>;
}

/**
 * About one frame at 60 frames a second; the scroll position is reported at most that often.
 */
const FRAME_MS = 16;

/** Measured as the bar is laid out and scrolled; changing them draws nothing. */
interface Measures {
  /**
   * Width of the visible part of the bar. It and the content width are zero until the first
   * layout.
   */
  viewportWidth: number;
  contentWidth: number;
  /** As the scroll view counts. */
  scrolled: number;
  /**
   * Keyed by route name. A pill that has not been laid out yet has no entry, so a lookup can give
   * undefined.
   */
  readonly tabs: Partial<Record<string, PillPlace>>;
}

interface TabBarProps extends MaterialTopTabBarProps {
  /** The page that the user last chose. */
  readonly lastChosen: RefObject<string | undefined>;
}

/**
 * Layout and scroll events fill the measures, and scrollTo is the one place that moves the bar. It
 * has two callers: a change of content width, which pulls the bar back within its ends, and a
 * change of page, which brings the page's pill into view.
 */
function LibraryTabBar({ state, descriptors, navigation, lastChosen }: TabBarProps) {
  const isTablet = useIsTablet();
  const scroll = useRef<ScrollView>(null);
  // Kept in a ref and changed in place: these events come many times during a scroll, and none of
  // them should cause a drawing.
  const measures = useRef<Measures>({ viewportWidth: 0, contentWidth: 0, scrolled: 0, tabs: {} });

  // The scroll view's own number for offset zero. It is worked out anew at each call because it
  // rests on widths that change.
  const leftEnd = () => scrolling.leftEnd(lastOffset(measures.current));
  // Turns the scroll view's count into an offset from the left end; scrollTo does the reverse.
  // Were leftEnd 100, a scrolled value of 140 would read as offset 40, and scrolling to 40 would
  // ask for 140 again.
  const bar = () => ({ ...measures.current, offset: measures.current.scrolled - leftEnd() });
  const scrollTo = (offset: number | null, animated: boolean) => {
    // Null means that the bar may stay where it is. Zero is a real offset, hence the strict
    // comparison.
    if (offset === null) return;
    // Noted before the scroll view reports it, so that a calculation made in between starts from
    // the target and not from the old place.
    measures.current.scrolled = offset + leftEnd();
    scroll.current?.scrollTo({ x: measures.current.scrolled, y: 0, animated });
  };
  return (
    <View testID="Library_TabBar" style={{ marginBottom: isTablet ? 24 : 12 }}>
      <RestoreInitialRouteWhenFocusedTabDisappears
        state={state}
        navigation={navigation}
        initialRouteName={INITIAL}
        lastChosen={lastChosen}
      />
      <ScrollView
        ref={scroll}
        horizontal
        accessibilityRole="tablist"
        showsHorizontalScrollIndicator={false}
        contentContainerStyle={styles.pills}
        scrollEventThrottle={FRAME_MS}
        onLayout={({ nativeEvent }) => {
          measures.current.viewportWidth = nativeEvent.layout.width;
        }}
        onScroll={({ nativeEvent }) => {
          measures.current.scrolled = nativeEvent.contentOffset.x;
        }}
        onContentSizeChange={(contentWidth) => {
          // The width has to be stored first, because bar() on the next line reads it.
          measures.current.contentWidth = contentWidth;
          // When pills go, as on signing out, the bar may stand beyond its new end. It is put
          // right without animation.
          scrollTo(clampedTabBarOffset(bar()), false);
        }}
      >
        {state.routes.map(({ key, name, params }, index) => (
          <ButtonNav
            key={key}
            text={descriptors[key]?.options.title ?? name}
            isActive={index === state.index}
            testID={`Library_Tab_${name}`}
            onLayout={({ nativeEvent: { layout } }) => {
              // x counts from the start of the scrolled content, so it doesn't change as the bar
              // scrolls.
              measures.current.tabs[name] = { x: layout.x, width: layout.width };
            }}
            onPress={() => {
              // Noted before navigating: the restoring effect runs when the page changes and reads
              // this. If it still held the name of a page that has gone, the user would be sent
              // back to the first page.
              lastChosen.current = name;
              // The route's own params go along, so a tap asks for the page with what it already
              // has.
              navigation.navigate(name, params);
            }}
          />
        ))}
      </ScrollView>
      <TabBarFollowsFocus
        focusedRouteName={state.routes[state.index]?.name}
        onFocus={(name) => scrollTo(nextTabBarOffset({ tab: measures.current.tabs[name], ...bar() }), true)}
      />
    </View>
  );
}

interface FollowsFocusProps {
  readonly focusedRouteName: string | undefined;
  readonly onFocus: (name: string) => void;
}

/** Brings a page's pill into the middle of the bar when that page comes. What is measured later moves nothing. */
function TabBarFollowsFocus({ focusedRouteName, onFocus }: FollowsFocusProps) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: the bar moves when another page comes, not when it is drawn
  useEffect(() => {
    // Runs after the page has changed, with the onFocus of that same drawing, so the measures are
    // read at that moment. The name is undefined if the index points at no route.
    if (focusedRouteName !== undefined) onFocus(focusedRouteName);
  }, [focusedRouteName]);
  // It draws nothing; as a separate component it just gives the effect a place.
  return null;
}

interface RestoreProps extends Pick<TabBarProps, 'state' | 'navigation' | 'lastChosen'> {
  readonly initialRouteName: string;
}

/** Who signs out on a page that needs an account is taken to the first one. */
function RestoreInitialRouteWhenFocusedTabDisappears({
  state,
  navigation,
  initialRouteName,
  lastChosen,
}: RestoreProps) {
  // The page the navigator fell back to by itself, once the focused one was gone.
  const current = state.routes[state.index]?.name;
  // Joined into a string so that the effect compares the names by value: a new array with the same
  // names doesn't run it again. No page name holds a comma, so the split below gives the names
  // back.
  const names = state.routeNames.join();
  useLayoutEffect(() => {
    const chosen = lastChosen.current;
    // Say Saved was chosen and the user signs out: the names become History, KeepWatching and
    // KeepListening, Saved is not among them, and the first page is asked for. Nothing happens if
    // no choice was made, if the chosen page is still there, or if the first page is already in
    // sight.
    if (chosen === undefined || names.split(',').includes(chosen) || current === initialRouteName) return;
    let isWanted = true;
    // The navigation waits until the current synchronous work, this commit included, is done.
    queueMicrotask(() => {
      if (isWanted) navigation.navigate(initialRouteName);
    });
    // If the names or the page change again before the microtask runs, or the bar goes away, the
    // pending navigation is dropped.
    return () => {
      isWanted = false;
    };
  }, [names, current, navigation, initialRouteName, lastChosen]);
  return null;
}

/**
 * Everything but the text and the active state is handed on to the Pressable as it is.
 */
interface ButtonNavProps {
  readonly text: string;
  readonly isActive: boolean;
  readonly onPress: () => void;
  readonly onLayout?: (event: LayoutChangeEvent) => void;
  readonly testID?: string;
}

/**
 * Each pair is the text colour first, then the fill; the order matters because ButtonNav takes
 * them apart by position.
 */
const PILLS = {
  light: { active: [colors.gray.white, colors.gray.black], inactive: [colors.gray.black, colors.white2a] },
  dark: { active: [colors.gray.black, '#fff'], inactive: [colors.gray.white, '#262626'] },
} as const;

/** A pill that leads to a page. */
export function ButtonNav({ text, isActive, ...button }: ButtonNavProps) {
  const [color, backgroundColor] = PILLS[useAppTheme()][isActive ? 'active' : 'inactive'];
  return (
    <Pressable
      {...button}
      accessibilityRole="tab"
      accessibilityLabel={text}
      {...accessibleState('tab', { selected: isActive })}
    >
      <View style={[styles.pill, { backgroundColor }]}>
        <Typography type="body2" weight={isActive ? 'semibold' : 'regular'} color={color}>
          {text}
        </Typography>
      </View>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  pills: { gap: 12, paddingHorizontal: GUTTER_HORIZONTAL },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 8,
    paddingVertical: 8,
    paddingHorizontal: 12,
  },
});
