/*
 * Builds the bottom tabs of the app from one table, which gives each tab its stack, label, icon
 * and list key. Sizes and colours come from a memoised hook, and a custom bar draws them. A press
 * first reaches the shared tab-press context and is then left to the navigator or replaced,
 * depending on the tab and on how deep its stack is. Each page is wrapped in a background that
 * knows whether the page is in front.
 */
import {
  type BottomTabBarButtonProps,
  type BottomTabNavigationOptions,
  createBottomTabNavigator,
} from '@react-navigation/bottom-tabs';
import { PlatformPressable } from '@react-navigation/elements';
import { type NavigationState, useIsFocused } from '@react-navigation/native';
import { type ComponentType, type ReactNode, useContext, useMemo } from 'react';
import { DeletionResult } from '@/account/screens/DeletionResult';
import { homeColdPhases } from '@/analytics/timing/homeColdPhases';
import { DiscoverStack } from '@/app/navigation/stacks/DiscoverStack';
import { HomeStack } from '@/app/navigation/stacks/HomeStack';
import { LibraryStack } from '@/app/navigation/stacks/LibraryStack';
import { PodcastsStack } from '@/app/navigation/stacks/PodcastsStack';
import { SurpriseMeStack } from '@/app/navigation/stacks/SurpriseMeStack';
import { BOTTOM_TABS_SCREEN_NAMES } from '@/core/constants';
import { NAV_ROUTES, type ScreenName, type Screens } from '@/core/navigation/routes';
import { useTranslate } from '@/i18n/LocaleProvider';
import type { TextKey } from '@/i18n/textKeys';
import { ICON_WIDTH_SMALL } from '@/ui/metrics';
import { Background } from '@/ui/navigation/Background';
import { useNavHeights } from '@/ui/navigation/navDimensions';
import { TabPressContext } from '@/ui/navigation/TabPress';
import { useNavTheme } from '@/ui/theme';
import { CustomBottomTabBar } from './TabBar';
import { TabLabel } from './TabLabel';
import { NavTabDiscover, NavTabHome, NavTabMyLibrary, NavTabPodcast, NavTabSurpriseMe } from './tabIcons';

const Tab = createBottomTabNavigator<Screens>();

const MAX_TAB_WIDTH = 160; // wider ones would lie far apart on a tablet

/**
 * One row of the table below. `name` is the route, while `key` is what the tab-press context
 * receives, so the two are not interchangeable.
 */
interface TabEntry {
  readonly name: ScreenName;
  readonly component: ComponentType;
  readonly label: TextKey;
  /**
   * Handed over as `tabBarIcon`, so it gets the active or inactive tint as `color`.
   */
  readonly Icon: (props: { readonly color: string }) => ReactNode;
  readonly testID: string;
  /** The key under which the tab's screen registers its list. */
  readonly key: string;
  /**
   * Becomes the initial params of the tab's route; left out, the route starts without any.
   */
  readonly params?: object;
}

/**
 * The order here is the order in the bar. The length also enters the bar's side padding, so adding
 * a tab adjusts that by itself.
 */
const TABS: readonly TabEntry[] = [
  {
    name: NAV_ROUTES.HOME.STACK,
    component: HomeStack,
    label: 'home.tabTitle',
    Icon: NavTabHome,
    testID: 'BottomTab_Home',
    key: BOTTOM_TABS_SCREEN_NAMES.HOME,
  },
  {
    name: NAV_ROUTES.DISCOVER.STACK,
    component: DiscoverStack,
    label: 'discover.tabTitle',
    Icon: NavTabDiscover,
    testID: 'BottomTab_Discover',
    key: BOTTOM_TABS_SCREEN_NAMES.SEARCH,
  },
  {
    name: NAV_ROUTES.SURPRISE_ME.STACK,
    component: SurpriseMeStack,
    label: 'surpriseMe.tabTitle',
    Icon: NavTabSurpriseMe,
    testID: 'BottomTab_SurpriseMe',
    key: BOTTOM_TABS_SCREEN_NAMES.SURPRISE_ME,
    params: { headerShown: false },
  },
  {
    name: 'PodcastsStack',
    component: PodcastsStack,
    label: 'podcasts.tabTitle',
    Icon: NavTabPodcast,
    testID: 'BottomTab_Podcasts',
    key: BOTTOM_TABS_SCREEN_NAMES.PODCASTS,
  },
  {
    name: NAV_ROUTES.LIBRARY.STACK,
    component: LibraryStack,
    label: 'library.tabTitle',
    Icon: NavTabMyLibrary,
    testID: 'BottomTab_MyLibrary',
    key: BOTTOM_TABS_SCREEN_NAMES.LIBRARY,
  },
];

function useTabBarOptions(): BottomTabNavigationOptions {
  const theme = useNavTheme();
  const { tabs: height, width } = useNavHeights();
  // The side padding centres the tabs once they have reached their greatest width. At a window
  // width of 1024 the five take 800, which leaves 112 on each side; at 390 the difference is
  // negative, and `Math.max` makes it 0. The memo keeps the same options object until theme,
  // height or width changes.
  return useMemo(
    () => ({
      headerShown: false,
      tabBarShowLabel: true,
      tabBarLabelPosition: 'below-icon',
      tabBarIconStyle: { height: ICON_WIDTH_SMALL },
      tabBarButton: TabButton,
      tabBarItemStyle: { maxWidth: MAX_TAB_WIDTH },
      tabBarStyle: {
        paddingHorizontal: Math.max(0, (width - TABS.length * MAX_TAB_WIDTH) / 2),
        backgroundColor: theme.card,
        borderTopColor: theme.border,
        borderTopWidth: theme.borderTopWidth,
        height,
      },
      tabBarActiveTintColor: theme.activeTintColor,
      tabBarInactiveTintColor: theme.inactiveTintColor,
    }),
    [theme, height, width],
  );
}

/** Without the usual inner room at its sides: the longest label needs the whole of a narrow phone's tab. */
const TabButton = ({ style, ...props }: BottomTabBarButtonProps) => (
  <PlatformPressable {...props} style={[style, { paddingHorizontal: 0 }]} />
);

/**
 * A component of its own, so that `useIsFocused` runs inside the page and tells about this tab. A
 * page without focus is drawn as lying behind.
 */
const TabPage = ({ children }: { readonly children: ReactNode }) => (
  <Background isBehind={!useIsFocused()}>{children}</Background>
);
/**
 * Defined outside the component, so the navigator gets the same function at each render.
 */
const tabLayout = ({ children }: { readonly children: ReactNode }) => <TabPage>{children}</TabPage>;

/**
 * True for index 0, and also while the tab has no nested state yet, as before its stack has first
 * been opened. An index of 2 means two pages lie on top of the first, which gives false.
 */
const isAtItsFirstPage = ({ routes }: NavigationState, tab: string) =>
  !routes.find(({ name }) => name === tab)?.state?.index;

/** The app proper: five tabs, each with its own stack that stays as it was left. */
export function OnBoardedNav() {
  homeColdPhases.mark('onboarded_mounted');
  const t = useTranslate();
  // The context is provided above all screens in the app container, so a page deep in a stack can
  // react to a press on its tab.
  const { onPressTab } = useContext(TabPressContext);
  const screenOptions = useTabBarOptions();

  return (
    <>
      <Tab.Navigator
        initialRouteName={NAV_ROUTES.HOME.STACK}
        screenLayout={tabLayout}
        screenOptions={screenOptions}
        tabBar={(props) => <CustomBottomTabBar {...props} />}
      >
        {TABS.map(({ name, component, label, Icon, testID, key, params }) => (
          <Tab.Screen
            key={name}
            name={name}
            component={component}
            initialParams={params}
            options={{
              title: t(label),
              // A function rather than a string, so that the label is drawn by `TabLabel` in the
              // tint the bar gives it.
              tabBarLabel: ({ color }) => <TabLabel color={color}>{t(label)}</TabLabel>,
              tabBarIcon: Icon,
              tabBarButtonTestID: testID,
            }}
            listeners={({ navigation }) => ({
              // Other tabs keep the navigator's own behaviour: a press switches to a tab that is
              // not in front, and closes the pages on top in the one that is.
              tabPress(event) {
                // Comes before any of the cases below, so the context hears of every press, also
                // when the default is prevented.
                onPressTab(key);
                if (name === NAV_ROUTES.HOME.STACK) {
                  // Home always means its first page, from wherever it is pressed.
                  event.preventDefault();
                  // `pop` goes back to the first page already in the stack; without it another
                  // copy could be pushed on top.
                  navigation.navigate(name, { screen: NAV_ROUTES.HOME.SCREEN, pop: true });
                } else if (navigation.isFocused() && isAtItsFirstPage(navigation.getState(), name)) {
                  // The tab's pages are closed a frame later, and so would be one that the next tap has opened by then.
                  event.preventDefault();
                }
              },
            })}
          />
        ))}
      </Tab.Navigator>
      <DeletionResult />
    </>
  );
}
