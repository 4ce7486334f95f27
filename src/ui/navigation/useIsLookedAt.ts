import { NavigationContext } from '@react-navigation/native';
import { useCallback, useContext, useSyncExternalStore } from 'react';

/** What has to be in sight: the page itself, or its tab, also behind a talk that was opened from the page. */
export type Sight = 'page' | 'tab';

/** Whether the page around it is the one in sight. What stands above all pages, such as the player, always is. */
export function useIsLookedAt(sight: Sight = 'page'): boolean {
  const page = useContext(NavigationContext);
  const navigation = sight === 'tab' ? page?.getParent() : page;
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
