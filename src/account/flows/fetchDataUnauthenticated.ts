import { usePodcastInfoStore } from '@/account/stores/progress';
import { useUserStore } from '@/account/stores/user';
import { Analytics } from '@/analytics/Analytics';
import { NavigationService } from '@/core/navigation/NavigationService';
import { getNextOnboardingRoute, useOnboardWorkflowStore } from '@/core/onboarding';
import { useAppAvailabilityStore } from '@/core/stores/appAvailabilityStore';
import { requestHomeEntrySync } from '@/homeContent/homePreparation';
import { optionalLoginWork } from './helpers';

const HOME = 'HomeScreen';

/** Without an account: at the start of the app, or (`goingInside`) when the user has just chosen to go on that way. */
export async function fetchDataUnauthenticated({ goingInside = false }: { readonly goingInside?: boolean } = {}) {
  useUserStore.getState().clearPendingActivity();
  usePodcastInfoStore.getState().clearPendingActivity();
  useAppAvailabilityStore.getState().appIsInsideSet(Date.now());
  Analytics.setUserProperties({ auth_state: 'logged_out', signed_in_state: false });
  if (!goingInside) return;

  const { variant, reset } = useOnboardWorkflowStore.getState();
  const route = getNextOnboardingRoute('signIn', variant, { isAuthenticated: false });
  if (route === HOME) void optionalLoginWork(() => requestHomeEntrySync('anonymous'));
  NavigationService.reset(route);
  if (route === HOME) reset();
}
