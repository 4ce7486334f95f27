/*
 * Logs the opening of the app behind a module-level flag, set before the event is sent, so a
 * failed send isn't repeated.
 */
import { Analytics } from '@/analytics/Analytics';
import { OPERATING_SYSTEM } from '@/analytics/operatingSystem';

let isLogged = false;

/** One "app_open" a start, whoever comes first. */
export function logAppOpenEventOnce(requiresOnboarding: boolean): void {
  if (isLogged) return;
  isLogged = true;
  void Analytics.logEvent('app_open', {
    requires_onboarding: requiresOnboarding,
    'Operating System': OPERATING_SYSTEM,
  });
}
