import { useUserStore } from '@/account/stores/user';
import { TOAST_IDS, TOAST_TIMEOUTS } from '@/core/constants';
import { NavigationService } from '@/core/navigation/NavigationService';
import { onSessionRefused } from '@/data/services/devicesApi';
import { t } from '@/i18n/t';
import { toast } from '@/ui/toast/toast';

const hideNotice = () => toast.hide(TOAST_IDS.SIGNED_OUT);

/**
 * Tells, once a start and for some seconds, that the service no longer knows the user's session (401). Nothing is cleared:
 * they go on as they were, and all that waits for its upload waits for the next sign-in. Returns the way to stop.
 */
export function watchSession(): () => void {
  let isTold = false;
  const stops = [
    onSessionRefused((token) => {
      const { accessToken, leaving } = useUserStore.getState();
      if (isTold || leaving || token !== accessToken) return;
      isTold = true;
      toast.show({
        id: TOAST_IDS.SIGNED_OUT,
        timeout: TOAST_TIMEOUTS.SIGN_IN_WARN,
        message: t('signedOut.title'),
        actions: [
          { title: t('common.cancel'), callback: hideNotice },
          { title: t('signedOut.continue'), callback: () => NavigationService.navigateBackAfterSignIn() },
        ],
      });
    }),
    useUserStore.subscribe((user, before) => {
      if (user.accessToken !== before.accessToken) hideNotice();
    }),
  ];
  return () => {
    for (const stop of stops) stop();
  };
}
