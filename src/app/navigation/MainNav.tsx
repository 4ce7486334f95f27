/*
 * Sets up the outermost stack: the entry screens for signing in and up, and one route that holds
 * the tabbed app. It starts on the launching screen, and a hook replaces that once the stores and
 * the carried-over user have told where to go. Replacing, not pushing, keeps the launching screen
 * out of the history. When the tabbed app has finished sliding in, the login flow is told that it
 * can complete.
 */
import { createStackNavigator, TransitionPresets } from '@react-navigation/stack';
import { type ComponentType, useEffect, useState } from 'react';
import { completeLoginNavigation } from '@/account/flows/loginOverlay';
import { SignUpNameScreen } from '@/account/onboarding/SignUpNameScreen';
import { SignUp } from '@/account/onboarding/SignUpScreen';
import { Topics } from '@/account/onboarding/TopicsScreen';
import { Welcome } from '@/account/onboarding/WelcomeScreen';
import { ForgotPassword } from '@/account/screens/ForgotPasswordScreen';
import { ForgotPasswordSuccess } from '@/account/screens/ForgotPasswordSuccessScreen';
import { SignInPasswordScreen } from '@/account/screens/SignInPasswordScreen';
import { SignInScreen } from '@/account/screens/SignInScreen';
import { useUserStore } from '@/account/stores/user';
import { waitForUserCarryOver } from '@/app/startup/userCarryOver';
import { INSIDE_ROUTE, NavigationService } from '@/core/navigation/NavigationService';
import type { ScreenName, Screens } from '@/core/navigation/routes';
import { useAppAvailabilityStore } from '@/core/stores/appAvailabilityStore';
import { pageLayout } from '@/ui/navigation/pageOnItsWay';
import { pageAnimation } from '@/ui/navigation/screenOptions';
import { splashIsOver } from '@/ui/splashIsOver';
import { navigationThemes } from '@/ui/theme';
import { Launching } from './Launching';
import { OnBoardedNav } from './OnBoardedNav';

const Stack = createStackNavigator<Screens>();

/**
 * Named as the initial route below, so its place at the end of the list does not matter.
 */
const LAUNCHING = 'LaunchingScreen';

/** The way into the app, always dark. */
const ENTRY_SCREENS: readonly (readonly [ScreenName, ComponentType])[] = [
  ['WelcomeScreen', Welcome],
  ['TopicsScreen', Topics],
  ['SignInScreen', SignInScreen],
  ['SignInPasswordScreen', SignInPasswordScreen],
  ['SignUpScreen', SignUp],
  ['SignUpNameScreen', SignUpNameScreen],
  ['ForgotPasswordScreen', ForgotPassword],
  ['ForgotPasswordSuccessScreen', ForgotPasswordSuccess],
  [LAUNCHING, Launching],
];

/**
 * Leaves the launching screen as soon as it is known where to go. Runs at each navigation change, since the parent
 * draws this navigator anew then: never memoise it.
 */
function useWayFromLaunch(): void {
  const [isCarriedOver, setIsCarriedOver] = useState(false);
  const profile = useUserStore((state) => state.profile);
  // Anonymous use counts as being in the app, so such a user is not sent to the welcome screen.
  const isInTheApp = useUserStore((state) => state.isAuthenticated || state.isAnonymous);
  const isInside = useAppAvailabilityStore((state) => state.isInside !== 0);
  const hasRehydrated = useAppAvailabilityStore((state) => state.hasRehydrated === true);
  // Read from the navigation service during render, which subscribes to nothing; only the redraw
  // from the parent brings in a new name.
  const routeName = NavigationService.getCurrentRoute()?.name;

  useEffect(() => {
    // The promise may resolve after the navigator is gone, and the flag keeps it from setting
    // state then.
    let isMounted = true;
    waitForUserCarryOver().then(() => {
      if (isMounted) setIsCarriedOver(true);
    });
    return () => {
      isMounted = false;
    };
  }, []);

  useEffect(() => {
    // Someone already inside with a user has nowhere to be sent.
    if (isInside && (isInTheApp || profile)) return;
    // A missing name means that no route is known yet, which counts as still launching.
    const isAtLaunch = !routeName || routeName === LAUNCHING;
    // Whoever has moved on to another screen, such as the sign-in one, is left there when the
    // stores change.
    if (!isAtLaunch) return;
    if (profile) NavigationService.replace(INSIDE_ROUTE);
    // Waits for both the stored state and the carry-over. Before that a missing user may only mean
    // one not read yet, who would see the welcome screen by mistake.
    if (hasRehydrated && isCarriedOver && !isInTheApp) NavigationService.replace('WelcomeScreen');
  }, [profile, routeName, isInside, isInTheApp, hasRehydrated, isCarriedOver]);
}

export function MainNav() {
  useWayFromLaunch();
  return (
    <Stack.Navigator
      screenLayout={pageLayout}
      initialRouteName={LAUNCHING}
      screenOptions={{
        ...TransitionPresets.SlideFromRightIOS,
        animation: pageAnimation(),
        headerShown: false,
        // As high as the window: a card that fills a browser's page grows with its content otherwise.
        cardStyle: { backgroundColor: navigationThemes.dark.background, height: '100%' },
      }}
    >
      {ENTRY_SCREENS.map(([name, component]) => (
        <Stack.Screen key={name} name={name} component={component} initialParams={{ forceTheme: 'dark' }} />
      ))}
      <Stack.Screen
        name={INSIDE_ROUTE}
        component={OnBoardedNav}
        // Under the splash nobody sees it slide in, and half a second of frames would hold up what it shows.
        options={() => (splashIsOver.current() ? {} : { animation: 'none' })}
        listeners={({ navigation, route }) => ({
          // Fires after closing as well as after opening, so both conditions are needed: the
          // screen has come in, and nothing else has taken the focus meanwhile. The key tells
          // which instance of the route has arrived.
          transitionEnd({ data: { closing } }) {
            if (!closing && navigation.isFocused()) completeLoginNavigation(route.key);
          },
        })}
      />
    </Stack.Navigator>
  );
}
