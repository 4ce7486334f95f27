import type { NavigationState } from '@react-navigation/native';
import { useEffect } from 'react';
import { NavigationService } from '@/core/navigation/NavigationService';
import { systemBars } from '@/platform/systemBars';
import { type AppTheme, navigationThemes, useAppTheme } from '@/ui/theme';

/** Keeps the system's bars readable over the screen in front, and as light or dark as it. */
export function NavigationStatusBar({ state }: { readonly state: NavigationState | undefined }) {
  const setting = useAppTheme();
  const forced = NavigationService.getActiveRoute(state)?.params?.forceTheme as AppTheme | null | undefined;
  const { statusBar, navigationBar } = navigationThemes[forced || setting];
  useEffect(() => {
    const style = statusBar === 'light-content' ? 'light' : 'dark';
    systemBars.setStatusBar({ style, color: navigationBar });
    // Else it goes by the system's own theme: a white strip with the buttons below a dark app.
    void systemBars.setNavigationBar({ style });
  }, [statusBar, navigationBar]);
  return null;
}
