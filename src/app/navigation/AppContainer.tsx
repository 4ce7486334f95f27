/*
 * Holds the navigation container and turns its state changes into side effects. Each change is
 * tracked first, then settles or discards waiting engagement, then reaches the players, and last
 * goes into React state for the status bar and the navigator below. Refs carry the last path and
 * the players' callback, so updating those draws nothing anew.
 */
import { DefaultTheme, NavigationContainer, type NavigationState } from '@react-navigation/native';
import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useFlagsStore } from '@/account/reports/screenViews';
import { useUserStore } from '@/account/stores/user';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { NavigationService, navigationRef } from '@/core/navigation/NavigationService';
import { backButton } from '@/platform/backButton';
import { layoutDirection } from '@/platform/layoutDirection';
import { TabPressProvider } from '@/ui/navigation/TabPress';
import { discardPendingEngagementOnAuthFlowExit, settlePendingEngagementOnEntry } from './authFlowExit';
import { MainNav } from './MainNav';
import { NavigationStatusBar } from './NavigationStatusBar';
import { usePlayersFollowRoute } from './playersOnRouteChange';
import { Screens } from './Screens';

/**
 * Spread from the default theme so that only the background differs.
 */
const theme = { ...DefaultTheme, colors: { ...DefaultTheme.colors, background: 'transparent' } };

/** Sheets and players that are open listen later, so they are asked first. */
const goBackOnPress = () =>
  backButton.subscribe(() => {
    // False tells that the press was not used here, as on the first page, where there is nothing
    // to go back to.
    if (!NavigationService.canGoBack()) return false;
    NavigationService.goBack();
    return true;
  });

type FollowRoute = ReturnType<typeof usePlayersFollowRoute>;

/** Apart from the container: every screen would be gone through anew whenever a player changes. */
function PlayersLink({ followRoute }: { readonly followRoute: RefObject<FollowRoute | undefined> }) {
  const follow = usePlayersFollowRoute();
  // Without a dependency list this runs after every commit, so the ref holds the newest callback
  // and the container never calls one with outdated values.
  useLayoutEffect(() => {
    followRoute.current = follow;
  });
  return null;
}

/** The one navigation container. Every change of the route passes here: analytics, players, waiting likes. */
export function AppContainer() {
  // Undefined until the first change. Setting it also redraws the tree below, which
  // `useWayFromLaunch` in the main navigator relies on.
  const [state, setState] = useState<NavigationState | undefined>(undefined);
  const lastPath = useRef<string | undefined>(undefined);
  const followRoute = useRef<FollowRoute>(undefined);
  useEffect(goBackOnPress, []);

  // An empty path is ignored and leaves the last one in place. When only something else in the
  // state changed, the path is the same: the store is not told again, but a breadcrumb is still
  // left.
  const trackRoute = (path: string, next: NavigationState) => {
    if (!path) return;
    const previous = lastPath.current;
    if (path !== previous) useFlagsStore.getState().setNavigation(path, next);
    ErrorTracker.leaveNavigationBreadcrumb(previous ?? '', path);
    lastPath.current = path;
  };

  const onStateChange = (next: NavigationState | undefined) => {
    if (next) {
      // Must be read before `trackRoute`, which overwrites it with the new path; otherwise both
      // ends of the move would be equal.
      const previousRoutePath = lastPath.current;
      const nextRoutePath = NavigationService.getActiveRoutePath(next);
      trackRoute(nextRoutePath, next);
      const { isAuthenticated } = useUserStore.getState();
      const move = { previousRoutePath, nextRoutePath, isAuthenticated };
      discardPendingEngagementOnAuthFlowExit(move);
      settlePendingEngagementOnEntry(move);
      // An error from the players is logged and goes no further, so `setState` below still runs
      // and the status bar follows the route.
      try {
        followRoute.current?.(NavigationService.getActiveRoute(next));
      } catch (error) {
        ErrorTracker.logError(error as Error, { context: { method: 'onNavigationStateChange' } });
      }
    }
    setState(next);
  };

  return (
    <NavigationContainer
      ref={navigationRef}
      documentTitle={{ enabled: false }} // it would be the name of a route
      theme={theme}
      direction={layoutDirection.isRtl() ? 'rtl' : 'ltr'}
      // Links and players navigate by a screen's name alone, also to a screen of another open stack.
      navigationInChildEnabled
      onReady={() => ErrorTracker.setNavigationRef(navigationRef)}
      onStateChange={onStateChange}
      onUnhandledAction={(action) => ErrorTracker.logError(new Error('Unhandled Nav. Action'), { action })}
    >
      <PlayersLink followRoute={followRoute} />
      <TabPressProvider>
        <NavigationStatusBar state={state} />
        <Screens>
          <MainNav />
        </Screens>
      </TabPressProvider>
    </NavigationContainer>
  );
}
