import type { NavigationState } from '@react-navigation/native';
import { useEffect } from 'react';
import { NavigationService } from '@/core/navigation/NavigationService';
import { systemBars } from '@/platform/systemBars';
import { type AppTheme, navigationThemes, useAppTheme } from '@/ui/theme';

/** Keeps the system's status bar readable over the screen in front. */
export function NavigationStatusBar({ state }: { readonly state: NavigationState | undefined }) {
  const setting = useAppTheme();
  const forced = NavigationService.getActiveRoute(state)?.params?.forceTheme as AppTheme | null | undefined;
  const { statusBar, navigationBar } = navigationThemes[forced || setting];
  useEffect(() => {
    systemBars.setStatusBar({
      style: statusBar === 'light-content' ? 'light' : 'dark',
      color: navigationBar,
    });
  }, [statusBar, navigationBar]);
  return null;
}
