import type { NavigationState } from '@react-navigation/native';
import { create } from 'zustand';

interface FlagsState {
  readonly navIsInside: boolean;
  readonly navStack: string;
  readonly navScreen: string | undefined;
  /** Takes the place where the user is now; an empty path changes nothing. */
  setNavigation(routePath: string, state: NavigationState): void;
}

// not built yet: the event of each screen that is shown.
export const useFlagsStore = create<FlagsState>((set) => ({
  navIsInside: false,
  navStack: '',
  navScreen: undefined,
  setNavigation(routePath) {
    if (!routePath) return;
    const [root, navStack = '', navScreen] = routePath.split('/');
    set({ navIsInside: root === 'OnBoardedNav', navStack, navScreen });
  },
}));
