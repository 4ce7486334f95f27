import type { NavigationState, PartialState } from '@react-navigation/native';
import { useLayoutEffect } from 'react';
import { NavigationService } from '@/core/navigation/NavigationService';

type AnyState = NavigationState | PartialState<NavigationState>;

const hasRoute = (state: AnyState | undefined, key: string): boolean =>
  state?.routes.some((route) => route.key === key || hasRoute(route.state, key)) ?? false;

/**
 * While `isOpen`, the page in front is drawn in the dark theme, and the status bar goes by it. The same page gets its
 * own theme back, whatever was opened above it meanwhile.
 */
export function useDarkPageBelow(isOpen: boolean): void {
  useLayoutEffect(() => {
    const key = isOpen ? NavigationService.getCurrentRoute()?.key : undefined;
    if (!key) return;
    NavigationService.setParams({ forceTheme: 'dark' }, key);
    return () => {
      if (hasRoute(NavigationService.getState(), key)) NavigationService.setParams({ forceTheme: null }, key);
    };
  }, [isOpen]);
}
