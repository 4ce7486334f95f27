import { NavigationContext } from '@react-navigation/native';
import { useCallback, useContext, useSyncExternalStore } from 'react';

/** Whether the page around it is the one in sight. What stands above all pages, such as the player, always is. */
export function useIsLookedAt(): boolean {
  const navigation = useContext(NavigationContext);
  const subscribe = useCallback(
    (tell: () => void) => {
      const stops = [navigation?.addListener('focus', tell), navigation?.addListener('blur', tell)];
      return () => {
        for (const stop of stops) stop?.();
      };
    },
    [navigation],
  );
  const read = () => navigation?.isFocused() ?? true;
  return useSyncExternalStore(subscribe, read, read);
}
