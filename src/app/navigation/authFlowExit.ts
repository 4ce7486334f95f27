import { replayPendingEngagement, usePendingEngagementStore } from '@/account/engagement/pendingEngagement';
import { optionalLoginWork } from '@/account/flows/helpers';
import { INSIDE_ROUTE } from '@/core/navigation/NavigationService';

interface Move {
  readonly previousRoutePath: string | null | undefined;
  readonly nextRoutePath: string | null | undefined;
  readonly isAuthenticated: boolean;
}

export const isInsideApp = (routePath: string | null | undefined): boolean => !!routePath?.startsWith(INSIDE_ROUTE);

/** From a sign-in screen into the app without having signed in. */
export const hasAbandonedAuthFlow = ({ previousRoutePath, nextRoutePath, isAuthenticated }: Move): boolean =>
  !!previousRoutePath && !isInsideApp(previousRoutePath) && isInsideApp(nextRoutePath) && !isAuthenticated;

/** A like that waited for a sign-in is forgotten once the user turns away from signing in. */
export function discardPendingEngagementOnAuthFlowExit(move: Move): void {
  if (hasAbandonedAuthFlow(move)) usePendingEngagementStore.getState().clearPending();
}

/**
 * Who turns back from the choice of topics is signed in all the same: what they signed in for is done as they come back,
 * not whenever that question is answered.
 */
export function settlePendingEngagementOnEntry({ previousRoutePath, nextRoutePath, isAuthenticated }: Move): void {
  if (!isAuthenticated || !previousRoutePath || isInsideApp(previousRoutePath) || !isInsideApp(nextRoutePath)) return;
  const pending = usePendingEngagementStore.getState().consumePending();
  if (pending) void optionalLoginWork(replayPendingEngagement, { pending });
}
