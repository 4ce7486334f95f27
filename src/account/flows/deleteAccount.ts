import { useUserStore } from '@/account/stores/user';
import { Analytics } from '@/analytics/Analytics';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { devicesApi } from '@/data/services/devicesApi';
import { helpDeskClient } from '@/data/services/helpDesk';
import type { ApiResponse } from '@/data/services/http';

const isRefused = ({ ok, status = 0 }: ApiResponse) => !ok || status >= 300;
/** No answer came, or a gateway's in its place. */
const isUnknown = ({ status = 0 }: ApiResponse) => status === 0 || status === 502 || status === 504;

/** The account of the signed-in user, and nobody else's, is what gets deleted. */
async function requestDeletion(): Promise<boolean> {
  const { profile, accessToken } = useUserStore.getState();
  if (!profile) throw new Error('deleteMyAccount: no profile in the user store');
  const userId = String(profile.id ?? profile.userVykIdInt ?? profile.userVykId ?? '');
  const name = `${profile.first_name ?? ''} ${profile.last_name ?? ''}`.trim();
  const token = accessToken ?? '';

  const ticket = await helpDeskClient.createAccountDeleteTicket(name, profile.email ?? '', userId);
  const ticketId = ticket.data?.ticket?.id;
  // Without a number nothing was filed, whatever the answer's status says.
  if (isRefused(ticket) || !ticketId) return false;
  // People take care of what this leaves behind, so its outcome doesn't matter.
  await devicesApi.deleteSailthruUser(token, userId);
  const deactivation = await devicesApi.setDeletedUser(token, userId);
  if (!isRefused(deactivation)) return true;
  // The account may be gone where only the answer was lost: people then find out by the open ticket.
  if (!isUnknown(deactivation)) await helpDeskClient.closeAccountDeleteTicket(ticketId);
  return false;
}

/** The request that runs, and for whom: each sign-out begins a new epoch. */
let running: { readonly epoch: number; readonly request: Promise<void> } | undefined;

/**
 * Ends in the user store's `deleteMyAccountResult`; never rejects. One request at a time: a second call joins the
 * one in flight.
 */
export function deleteMyAccount(): Promise<void> {
  const epoch = useUserStore.getState().clearUserDataEpoch;
  if (running?.epoch !== epoch) {
    const started = { epoch, request: requestAndTell(epoch) };
    running = started;
    void started.request.finally(() => {
      if (running === started) running = undefined;
    });
  }
  return running.request;
}

async function requestAndTell(epoch: number): Promise<void> {
  let isDeleted = false;
  try {
    isDeleted = await requestDeletion();
  } catch (error) {
    ErrorTracker.logError('deleteMyAccount', error);
  }
  // The result is for the one who asked, not for the next person on this phone.
  if (useUserStore.getState().clearUserDataEpoch !== epoch) return;
  if (isDeleted) {
    // An app that is closed before the result is read starts without the account.
    useUserStore.setState({ leaving: 'deletion' });
    Analytics.logMixpanelEvent('account_deactivation_request');
  }
  useUserStore.getState().deleteMyAccountResultSet(isDeleted ? 'SUCCESS' : 'FAILED');
}
