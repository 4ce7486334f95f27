/** The user of an earlier release moves into the user store, once a run; start-up waits for it, but not for long. */
import { useUserStore } from '@/account/stores/user';
import { carryOverLegacyUser } from '@/account/stores/userCarryOver';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { waitForStoresHydrated } from './hydrationGate';

const STARTUP_WAIT_MS = 5_000;

let carryOver: Promise<void> | undefined;
let startupWait: Promise<void> | undefined;

/** Always fulfils, when the user store holds whoever used the app before. */
export function waitForUserCarryOver(): Promise<void> {
  carryOver ??= waitForStoresHydrated([useUserStore])
    .then(carryOverLegacyUser)
    .catch((error) => ErrorTracker.logError('userCarryOver', error));
  return carryOver;
}

/** The same, but never longer than five seconds after the first call. */
export function waitForStartupUserCarryOver(): Promise<void> {
  startupWait ??= new Promise((resolve) => {
    const timer = setTimeout(() => {
      console.warn(
        '[StartupSagas] user carry-over timeout after 5s. Continuing startup; the legacy session may not have been restored.',
      );
      ErrorTracker.logError(new Error('[StartupSagas] user carry-over did not settle within 5s'));
      resolve();
    }, STARTUP_WAIT_MS);
    waitForUserCarryOver().then(() => {
      clearTimeout(timer);
      resolve();
    });
  });
  return startupWait;
}
