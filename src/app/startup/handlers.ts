// From a freshly loaded app to its first screen, and what happens each time the app comes back.

import { optionalLoginWork } from '@/account/flows/helpers';
import { claimLoginGathering, ownsLoginGathering } from '@/account/flows/loginOverlay';
import { updateNotificationSettings } from '@/account/flows/profile';
import { useUserSettingsStore } from '@/account/stores/settings';
import { useUserStore } from '@/account/stores/user';
import { userFlows } from '@/account/stores/userFlows';
import { Analytics } from '@/analytics/Analytics';
import { homeColdPhases } from '@/analytics/timing/homeColdPhases';
import { ONBOARDING_SCREENS_LIST } from '@/core/constants';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { ExceptionHandler } from '@/core/exceptionHandler';
import { NavigationService } from '@/core/navigation/NavigationService';
import { useAppAvailabilityStore } from '@/core/stores/appAvailabilityStore';
import { createGenerationToken, type GenerationToken } from '@/core/stores/generationToken';
import { useRuntimeStore } from '@/core/stores/runtimeStore';
import { toError } from '@/core/toError';
import { TIMED_OUT, withTimeout } from '@/core/withTimeout';
import { getLiveStoreDatabase } from '@/data/database/front';
import { refreshTranslations } from '@/data/wiring/refreshTranslations';
import { markHomeStartupIdentityReady } from '@/homeContent/homePreparation';
import { getHomeIdentity } from '@/homeContent/identity';
import { resolveAppLocale } from '@/i18n/LocaleProvider';
import { getSystemLocale } from '@/i18n/locale';
import { logAppOpenEventOnce } from './appOpenEvent';
import { waitForStartupUserCarryOver } from './userCarryOver';

const REHYDRATION_WAIT_MS = 5_000;
const FIRST_FETCH_MS = 12_000;

/**
 * Numbers the calls of startup, so that a run can tell whether a later one has begun.
 */
let startupRuns = 0;

/**
 * Someone anonymous counts as inside too; only a user who is neither signed in nor anonymous is
 * sent to the welcome screen.
 */
const isInTheApp = (): boolean => {
  const { isAuthenticated, isAnonymous } = useUserStore.getState();
  return isAuthenticated || isAnonymous;
};

/**
 * A failure of ExceptionHandler.init is logged and goes no further, so the start is still reported
 * as done. A rejection from one of the two awaited tracker calls does reach the caller.
 */
export async function initialization(): Promise<void> {
  await ErrorTracker.logAppStartingUp();
  try {
    ExceptionHandler.init();
  } catch (failure) {
    const message = failure instanceof Error ? failure.message : String(failure);
    ErrorTracker.logError(new Error(`StartupSaga::initialization${message}`), { context: { originalError: failure } });
  }
  await ErrorTracker.logAppStartedUp();
}

/** False when the saved state did not come in time. */
export function waitForRehydrationFlag(): Promise<boolean> {
  return new Promise((resolve) => {
    // Whichever comes first, the flag or the timer, ends the other, so neither a timer nor a
    // subscription is left over.
    const settle = (hasCome: boolean) => {
      clearTimeout(timer);
      unsubscribe();
      resolve(hasCome);
    };
    const timer = setTimeout(() => settle(false), REHYDRATION_WAIT_MS);
    const unsubscribe = useAppAvailabilityStore.subscribe((state) => {
      if (state.hasRehydrated) settle(true);
    });
    // Catches a flag that was set before the subscription. It has to stay below both constants,
    // because settle uses them and would throw if it ran before they are set.
    if (useAppAvailabilityStore.getState().hasRehydrated) settle(true);
  });
}

export async function fallbackStartupNavigation(token: GenerationToken = createGenerationToken()): Promise<void> {
  if (!token.isCurrent()) return;
  NavigationService.reset(isInTheApp() ? 'HomeScreen' : 'WelcomeScreen');
  // The fetch that would say so was given up, and a link from outside waits for it.
  if (isInTheApp()) useAppAvailabilityStore.getState().appIsInsideSet(Date.now());
}

/**
 * Errors are logged here instead of rejecting, which lets callers drop the promise. Without a
 * database nothing is refreshed.
 */
export async function syncTranslationsInBackground(locale: string): Promise<void> {
  try {
    const database = await getLiveStoreDatabase();
    if (database) await refreshTranslations(database, locale);
  } catch (error) {
    ErrorTracker.logError('StartupSagas.translations', error, { context: { phase: 'startupTranslations', locale } });
  }
}

const SETTINGS_MOMENT = 'StartupSagas:Startup:updateNotificationSettings';

async function startNotificationSettings(): Promise<void> {
  const { newRecommendations, allTalks } = useUserSettingsStore.getState().notifications;
  // Goes on only while both settings are still null; a single answer, even false, ends it here.
  if (newRecommendations !== null || allTalks !== null) return;
  await ErrorTracker.startMoment(SETTINGS_MOMENT);
  // The update isn't waited for, so a slow answer doesn't hold up the fetch. The moment therefore
  // ends when the work has been started, not when it is done.
  void optionalLoginWork(updateNotificationSettings);
  ErrorTracker.endMoment(SETTINGS_MOMENT);
}

function startTranslationsOfDeviceLanguage(): void {
  const locale = getSystemLocale();
  // With the setting 'system' and a device in 'fr' the texts for 'fr' are refreshed; with 'en', or
  // a language chosen in the app, nothing happens.
  if (useUserSettingsStore.getState().appLocale === 'system' && locale && locale !== 'en') {
    void syncTranslationsInBackground(locale);
  }
}

/** Brings the user to home, or to the welcome screen, with what each of them needs. */
export async function fetchData(
  token: GenerationToken = createGenerationToken(),
  gatheringOwner?: number,
): Promise<void> {
  // Read before the first await, so a sign-in during the settings work doesn't change the branch
  // taken below.
  const { isAuthenticated, isAnonymous } = useUserStore.getState();
  void optionalLoginWork(async () => logAppOpenEventOnce(!isAuthenticated));
  await startNotificationSettings();
  startTranslationsOfDeviceLanguage();
  const route = NavigationService.getCurrentRoute();
  // True without a route or on an onboarding screen. Anywhere else this function doesn't reset the
  // navigation itself, so the user keeps their place.
  const isAppLoading = !route || (ONBOARDING_SCREENS_LIST as readonly string[]).includes(route.name);

  if (isAuthenticated || isAnonymous) {
    void optionalLoginWork(() => Analytics.logEvent('app_resume'));
    // Asked only after the await above, since the time may have run out or the overlay changed
    // hands meanwhile.
    if (!token.isCurrent()) return;
    if (isAuthenticated) {
      homeColdPhases.mark('authenticated_fetch_started');
      await userFlows.fetchDataAuthenticated({ isAppLoading, gatheringOwner }, token);
      homeColdPhases.mark('authenticated_fetch_finished');
    } else {
      // Home comes before the fetch, so someone anonymous doesn't look at the launching screen
      // until it is done.
      if (isAppLoading) NavigationService.reset('HomeScreen');
      await userFlows.fetchDataUnauthenticated({});
    }
  } else if (isAppLoading && token.isCurrent()) {
    NavigationService.reset('WelcomeScreen');
  }
}

/** Current only while this run of the start-up still owns the overlay. */
function guardedToken(owner: number): GenerationToken {
  const token = createGenerationToken();
  // Ownership is asked at each call and not stored, so a later claim ends the validity without
  // anyone calling invalidate.
  return { isCurrent: () => token.isCurrent() && ownsLoginGathering(owner), invalidate: token.invalidate };
}

async function fetchInTime(owner: number): Promise<void> {
  const token = guardedToken(owner);
  if ((await withTimeout(fetchData(token, owner), FIRST_FETCH_MS)) !== TIMED_OUT) return;
  // The time-out ends only the waiting, and the fetch may still answer. Invalidating comes before
  // the fallback, so that a late answer doesn't navigate a second time.
  token.invalidate();
  console.warn('[StartupSagas] fetchData timeout after 12s. Forcing startup fallback navigation.');
  // The fallback makes a token of its own; with the one just invalidated it would return at once.
  if (ownsLoginGathering(owner)) await fallbackStartupNavigation();
}

/**
 * Reads user and language from the stores, so it belongs after the waits for rehydration and
 * carry-over that fill them.
 */
function primeHomeIdentity(): void {
  const identity = getHomeIdentity(useUserStore.getState());
  const locale = resolveAppLocale(useUserSettingsStore.getState().appLocale);
  if (identity) markHomeStartupIdentityReady({ identity, locale });
}

/**
 * Each call claims the overlay and so takes it from an earlier run or sign-in. After its waits a
 * run asks whether it still owns it; if not, it starts no fetch or fallback and leaves the overlay
 * to the new owner.
 */
export async function startup(): Promise<void> {
  startupRuns += 1;
  const run = startupRuns;
  homeColdPhases.mark('startup_started');
  const owner = claimLoginGathering();
  const availability = useAppAvailabilityStore.getState();
  await ErrorTracker.startMoment('StartupSagas:Startup');
  availability.globalGatheringShow();
  homeColdPhases.mark('global_loading_shown');
  try {
    // The flag is read anew, because availability is a snapshot from before an await and may be
    // out of date.
    if (!useAppAvailabilityStore.getState().hasRehydrated && !(await waitForRehydrationFlag())) {
      console.warn('[StartupSagas] hasRehydrated timeout after 5s. Continuing startup with fallback.');
    }
    await waitForStartupUserCarryOver();
    if (ownsLoginGathering(owner)) {
      primeHomeIdentity();
      await fetchInTime(owner);
    }
    // Goes by the run number, not by ownership: a start whose overlay went to a sign-in still
    // counts, one overtaken by a later startup doesn't.
    if (run === startupRuns) availability.appStartedUp();
  } catch (error) {
    // Whoever still stands on the launching screen would stay there for good.
    if (ownsLoginGathering(owner) && !NavigationService.isInside()) await fallbackStartupNavigation();
    throw error;
  } finally {
    if (ownsLoginGathering(owner)) {
      availability.globalGatheringHide();
      homeColdPhases.mark('global_loading_hidden');
    }
    void ErrorTracker.endMoment('StartupSagas:Startup');
  }
}

export async function handleAppStateChange(): Promise<void> {
  const isActive = useRuntimeStore.getState().appState === 'active';
  const { isAuthenticated, leaving } = useUserStore.getState();
  // Any state but 'active' sets the source to 'direct', in place of whatever the visit had set.
  if (!isActive) Analytics.setSessionSource('direct');
  // A refresh during a sign-out would register the address anew with the services that were just told to forget it.
  else if (isAuthenticated && !leaving) {
    await userFlows.fetchDataAuthenticated({ isForegroundRefresh: true }, createGenerationToken());
  }
}

export function subscribeAppStateTransitions(): () => void {
  // The store also reports changes of other fields, so the last state is kept for comparison:
  // after 'active', the reports 'active', 'background', 'background' lead to one call.
  let known = useRuntimeStore.getState().appState;
  return useRuntimeStore.subscribe(({ appState }) => {
    if (appState === known) return;
    known = appState;
    handleAppStateChange().catch((error) => ErrorTracker.logError(toError(error)));
  });
}
