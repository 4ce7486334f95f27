/**
 * Navigation for code outside screens: start-up, sign-in, links, players. Actions asked for before the
 * navigation container exists wait for it.
 */
import {
  CommonActions,
  createNavigationContainerRef,
  type NavigationAction,
  type NavigationState,
  type PartialState,
  type Route,
  StackActions,
} from '@react-navigation/native';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import {
  type Destination,
  type DiscoverScreenParams,
  NAV_ROUTES,
  type ParamsOf,
  type PodcastDetailsScreenParams,
  type RouteParams,
  type ScreenName,
  type Screens,
  type SurpriseMeScreenParams,
  type VideoScreenParams,
} from './routes';

type AnyState = NavigationState | PartialState<NavigationState>;
export type AnyRoute = Pick<Route<string, RouteParams | undefined>, 'name' | 'params'> & { readonly key?: string };

const RETRY_MS = 10;
const MAX_RETRIES = 3_000; // half a minute: far longer than any start that still ends well
const RESET_DEBOUNCE_MS = 100; // start-up and sign-in may both ask for a screen; the last word counts

export const INSIDE_ROUTE = 'OnBoardedNav';
/** Tabs without a talk page of their own: their talks open on the Home tab. */
const TABS_OPENING_TALKS_ON_HOME: readonly string[] = ['PodcastsStack'];

export const navigationRef = createNavigationContainerRef<Screens>();

let pendingReset: ReturnType<typeof setTimeout> | undefined;

function focusedRoutes(state: AnyState | undefined): AnyRoute[] {
  const route = state?.routes?.[state.index ?? state.routes.length - 1];
  return route ? [route as AnyRoute, ...focusedRoutes(route.state as AnyState | undefined)] : [];
}

function getActiveRoute(state: AnyState | undefined): AnyRoute | undefined {
  return focusedRoutes(state).at(-1);
}

/** For example "OnBoardedNav/HomeStack/VideoScreen?id=42"; empty without a focused route. */
function getActiveRoutePath(state: AnyState | undefined): string {
  const routes = focusedRoutes(state);
  const last = routes.at(-1);
  const path = routes.map((route) => route.name).join('/');
  const talkId = last?.name === 'VideoScreen' ? (last.params?.id ?? last.params?.videoId) : undefined;
  return talkId === undefined ? path : `${path}?id=${talkId}`;
}

const getState = (): NavigationState | undefined =>
  navigationRef.isReady() ? navigationRef.getRootState() : undefined;
const getCurrentRoute = (): AnyRoute | undefined =>
  navigationRef.isReady() ? (navigationRef.getCurrentRoute() as AnyRoute | undefined) : undefined;
const getCurrentRoutePath = (): string => getActiveRoutePath(getState());
const isInside = (): boolean => getCurrentRoutePath().startsWith(INSIDE_ROUTE);

function dispatch(action: NavigationAction, attempts = 0): void {
  if (!navigationRef.isReady()) {
    if (attempts < MAX_RETRIES) {
      setTimeout(() => dispatch(action, attempts + 1), RETRY_MS);
    } else {
      ErrorTracker.logError(
        'NavigationService::dispatch',
        new Error('Navigation container never became ready; action dropped'),
        { actionType: action.type, attempts },
      );
    }
    return;
  }
  try {
    navigationRef.dispatch(action);
  } catch (error) {
    ErrorTracker.logError('NavigationService::dispatch', error, {
      stringfiedError: JSON.stringify(error),
      actionType: action.type,
    });
  }
}

/** Goes back to the named route where the stack already has it, else opens it. */
function navigate(target: Destination): void;
function navigate<Name extends ScreenName>(name: Name, ...params: ParamsOf<Name>): void;
function navigate(target: ScreenName | Destination, params?: object): void {
  const route = typeof target === 'string' ? { name: target, params } : target;
  dispatch(CommonActions.navigate(route.name, route.params, { pop: true }));
}

/** A screen inside a tab or stack; the stack keeps its first screen below it. */
const navigateWithin = <Name extends ScreenName>(
  stack: Extract<ScreenName, `${string}Stack`>,
  screen: Name,
  params: Partial<Screens[Name]> = {},
): void => dispatch(CommonActions.navigate(stack, { screen, params, initial: false, pop: true }, { pop: true }));

function cancelPendingReset(): void {
  clearTimeout(pendingReset);
  pendingReset = undefined;
}

function reset(name: ScreenName, index = 0): void {
  ErrorTracker.leaveBreadcrumb(`Resetting to ${name}`);
  const isHome = name === NAV_ROUTES.HOME.SCREEN;
  cancelPendingReset();
  pendingReset = setTimeout(() => {
    pendingReset = undefined;
    if (!navigationRef.isReady() || (isHome && isInside())) return;
    // A start leads to the first page from two sides; the second one would slide it in once more.
    const routes = getState()?.routes;
    if (routes?.length === 1 && routes[0]?.name === name) return;
    navigationRef.resetRoot({ index, routes: [{ name: isHome ? INSIDE_ROUTE : name }] });
  }, RESET_DEBOUNCE_MS);
}

/** The talk page on top of home, at once, whatever was open. */
function resetToVideo(id: string, params: RouteParams = {}): void {
  ErrorTracker.leaveBreadcrumb(`Resetting to VideoScreen ${id}`);
  cancelPendingReset();
  if (!navigationRef.isReady()) return;
  const homeStack = {
    index: 1,
    routes: [{ name: NAV_ROUTES.HOME.SCREEN }, { name: 'VideoScreen', params: { ...params, id } }],
  };
  navigationRef.resetRoot({
    index: 0,
    routes: [{ name: INSIDE_ROUTE, state: { index: 0, routes: [{ name: NAV_ROUTES.HOME.STACK, state: homeStack }] } }],
  });
}

export interface NavigateToVideoOptions extends Omit<Partial<VideoScreenParams>, 'id' | 'previousRoute'> {
  /** Takes the place of the current page instead of opening above it. */
  readonly replace?: boolean;
}

function navigateToVideo(id: string | number, { replace: isReplacing, ...options }: NavigateToVideoOptions = {}): void {
  const params = { ...options, previousRoute: getCurrentRoute(), id: String(id) };
  const path = getCurrentRoutePath();
  const tab = path.includes(INSIDE_ROUTE) ? (path.split('/')[1] ?? '') : '';
  if (TABS_OPENING_TALKS_ON_HOME.includes(tab)) navigateWithin(NAV_ROUTES.HOME.STACK, 'VideoScreen', params);
  else if (isReplacing) dispatch(StackActions.replace('VideoScreen', params));
  else navigate('VideoScreen', params);
}

function navigateToPodcast(
  podcast: { readonly id: string; readonly title?: string | null } | null | undefined,
  options: Omit<Partial<PodcastDetailsScreenParams>, 'id' | 'title'> = {},
): void {
  if (!podcast) return;
  const params = { ...options, id: podcast.id, title: podcast.title };
  if (options.sourceContext === 'deeplink') {
    navigateWithin('PodcastsStack', 'PodcastDetailsScreen', { ...params, episodeRequestId: Date.now() });
  } else {
    navigate('PodcastDetailsScreen', params);
  }
}

/** Back into the app, with all that it shows, where it lies below the present page. False where it doesn't. */
function returnInside(): boolean {
  const isBelow = getState()?.routes.some(({ name }) => name === INSIDE_ROUTE) === true;
  if (isBelow) dispatch(StackActions.popTo(INSIDE_ROUTE));
  return isBelow;
}

export const NavigationService = {
  getActiveRoute,
  getActiveRoutePath,
  getCurrentRoute,
  getCurrentRoutePath,
  getFullRoutePath: getCurrentRoutePath,
  getState,
  getParam<T>(name: string, fallback: T): T {
    const params = getCurrentRoute()?.params;
    return params && name in params ? (params[name] as T) : fallback;
  },
  canGoBack: (): boolean => navigationRef.isReady() && navigationRef.canGoBack(),
  isInside,
  returnInside,

  dispatch,
  navigate,
  replace: <Name extends ScreenName>(name: Name, ...[params]: ParamsOf<Name>) =>
    dispatch(StackActions.replace(name, params)),
  goBack: () => dispatch(CommonActions.goBack()),
  setParams(params: object, routeKey?: string) {
    const route = getCurrentRoute();
    if (route) dispatch({ ...CommonActions.setParams(params), source: routeKey ?? route.key });
  },
  reset,
  resetToVideo,

  navigateToVideo,
  navigateToPodcast,
  navigateToSettings: () => navigateWithin(NAV_ROUTES.SETTINGS.STACK, NAV_ROUTES.SETTINGS.SCREEN),
  /** By the screen's own name: home is then the current route at once, not only once its stack has been drawn anew. */
  navigateToHome: (params: Screens['HomeScreen'] = {}) => navigate(NAV_ROUTES.HOME.SCREEN, params),
  navigateToDiscover: (params: DiscoverScreenParams = {}) =>
    navigateWithin(NAV_ROUTES.DISCOVER.STACK, NAV_ROUTES.DISCOVER.SCREEN, params),
  navigateToDiscoverAndClear: (params: DiscoverScreenParams = {}) =>
    navigateWithin(NAV_ROUTES.DISCOVER.STACK, NAV_ROUTES.DISCOVER.SCREEN, { ...params, clearSearch: true }),
  navigateToMyLibrary: () => navigate(NAV_ROUTES.LIBRARY.STACK),
  navigateToPodcastList: (params: Screens['PodcastListScreen'] = {}) =>
    navigateWithin('PodcastsStack', 'PodcastListScreen', params),
  navigateToSurpriseMe: (id: string, options: SurpriseMeScreenParams = {}) =>
    navigateWithin(NAV_ROUTES.SURPRISE_ME.STACK, NAV_ROUTES.SURPRISE_ME.SCREEN, { ...options, id }),

  navigateToTopics: (params: Screens['TopicsScreen'] = {}) => navigate('TopicsScreen', params),
  navigateToSignIn: (params: Screens['SignInScreen'] = {}) => navigate('SignInScreen', params),
  navigateToSignInSkipable: () => navigate('SignInScreen', { canGoBack: true }),
  navigateToSignInPassword: (params: Screens['SignInPasswordScreen'] = {}) => navigate('SignInPasswordScreen', params),
  navigateToSignUp: (params: Screens['SignUpScreen'] = {}) => navigate('SignUpScreen', params),
  navigateToSignUpName: (params: Screens['SignUpNameScreen'] = {}) => navigate('SignUpNameScreen', params),
  /** Signing in and then going back to where the user was. */
  navigateBackAfterSignIn(params: Screens['SignInScreen'] = {}) {
    const state = getState();
    navigate('SignInScreen', {
      ...params,
      canGoBack: true,
      navigateBackAfterSignIn: state?.routes[state.index]?.name,
    });
  },
} as const;
