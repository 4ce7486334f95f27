import { NavigationRouteContext, type RouteProp } from '@react-navigation/native';
import { createContext, use } from 'react';
import { facts } from '@/platform/facts';
import { useObservable } from '@/platform/useObservable';
import { appStyles } from './appStyles';
import { colors } from './colors';
import { type AppTheme, appThemeConnection } from './connections';

export type { AppTheme } from './connections';

export interface NavigationTheme {
  readonly background: string;
  readonly primary: string;
  /** The tab bar. */
  readonly card: string;
  readonly border: string;
  readonly activeTintColor: string;
  readonly inactiveTintColor: string;
  readonly borderTopWidth: number;
  readonly statusBar: 'light-content' | 'dark-content';
  readonly navigationBar: string;
}

// Older systems cannot draw dark buttons on the navigation bar: white ones need a shade behind them.
const { os, apiLevel } = facts.facts;
const LIGHT_NAVIGATION_BAR = os === 'android' && apiLevel < 26 ? '#33000000' : '#00000000';

export const navigationThemes: Readonly<Record<AppTheme, NavigationTheme>> = {
  dark: {
    background: appStyles.screenDarkMode.backgroundColor,
    primary: colors.white1,
    card: appStyles.tabsDarkMode.backgroundColor,
    border: appStyles.tabsDarkMode.borderColor,
    activeTintColor: colors.white1,
    inactiveTintColor: colors.gray2,
    borderTopWidth: 1,
    statusBar: 'light-content',
    navigationBar: '#00000000',
  },
  light: {
    background: appStyles.screenLightMode.backgroundColor,
    primary: colors.black1,
    card: appStyles.tabsLightMode.backgroundColor,
    border: appStyles.tabsLightMode.borderColor,
    activeTintColor: colors.black1,
    inactiveTintColor: colors.gray1,
    borderTopWidth: 1,
    statusBar: 'dark-content',
    navigationBar: LIGHT_NAVIGATION_BAR,
  },
};

/** The user's setting, whatever the screen. */
export function useAppTheme(): AppTheme {
  return useObservable(appThemeConnection);
}

export type AnyRoute = RouteProp<Record<string, Readonly<Record<string, unknown>> | undefined>>;

/** A route that stands still while the screen's own changes; see `SteadyRoute`. */
export const SteadyRouteContext = createContext<AnyRoute | undefined>(undefined);

/** The route of the screen around the caller; undefined beside the navigators, where `useRoute` would throw. */
export function useRouteOrNull(): AnyRoute | undefined {
  // Whoever finds a steady route must not ask for the other one: asking is enough to be called at its changes.
  return use(SteadyRouteContext) ?? (use(NavigationRouteContext) as AnyRoute | undefined);
}

/** The theme to draw in: dark beside the navigators, else what the route forces, else the setting. */
export function resolveTheme(route: AnyRoute | undefined, setting: AppTheme | undefined): AppTheme {
  if (!route) return 'dark';
  return (route.params?.forceTheme as AppTheme | null | undefined) || setting || 'dark';
}

export function useRouteAppTheme(): AppTheme {
  return resolveTheme(useRouteOrNull(), useAppTheme());
}

export function useNavTheme(): NavigationTheme {
  return navigationThemes[useRouteAppTheme()];
}
