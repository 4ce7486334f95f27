import { useEffect, useMemo, useSyncExternalStore } from 'react';
import type { Persistence } from '@/account/stores/persist';
import { useUserSettingsStore } from '@/account/stores/settings';
import { useUserStore } from '@/account/stores/user';
import { Analytics } from '@/analytics/Analytics';
import { mixpanelPeopleSet } from '@/analytics/peopleProperties';
import { isFresh } from '@/core/isFresh';
import { useAppLocale } from '@/i18n/LocaleProvider';
import { t } from '@/i18n/t';
import { cleverTap } from '@/platform/cleverTap';
import { facts } from '@/platform/facts';
import { toast } from '@/ui/toast/toast';
import { deriveGlobalState, resolveGrantedSubPreferences, type SubPreferences, useCleverTapState } from './state';

const ANDROID_ASKS_FROM = 33; // Android 13
/** The SDK answers from the device; one that is still silent then stays so, and the user's answer must be kept. */
const READ_LIMIT_MS = 3_000;
const HIGHEST_IMPORTANCE = 5;

/** No failure of the SDK may stop what the user does, or take a screen with it. */
export function attempt(failure: string, call: () => void): void {
  try {
    call();
  } catch (error) {
    console.error(failure, error);
  }
}

const signInUser = (profile: Readonly<Record<string, unknown>>): void =>
  attempt('Error signing in user with Clevertap:', () => cleverTap.signIn(profile));

const updateProperty = (name: string, value: unknown): void =>
  attempt('Error updating user property:', () => cleverTap.setProfileProperty(name, value));

function updateMixpanelAndClevertapUserProperty(name: string, value: unknown): void {
  attempt('Error updating Clevertap user property:', () => cleverTap.setProfileProperty(name, value));
  attempt('Error updating Mixpanel user property:', () => void mixpanelPeopleSet({ [name]: value }));
}

const recordEvent = (name: string, properties: Readonly<Record<string, unknown>>): void =>
  attempt('Error recording event:', () => cleverTap.recordEvent(name, properties));

/** null also for a property that can't be read. */
function getUserProperty(name: string): Promise<unknown> {
  return new Promise((resolve) => {
    const giveUp = () => resolve(null);
    const limit = setTimeout(giveUp, READ_LIMIT_MS);
    const read = async () => resolve(await cleverTap.getProfileProperty(name));
    read()
      .catch(giveUp)
      .finally(() => clearTimeout(limit));
  });
}

function writeSubPreferences(isGranted: boolean, preferences: SubPreferences): void {
  updateProperty('notification_news_updates', preferences.newsUpdates);
  updateProperty('notification_personalized_recommendations', preferences.personalizedRecs);
  updateProperty('notification_global_state', deriveGlobalState(isGranted, preferences));
}

/** The one channel of the app's notifications; a further call changes its description. */
export const createNotificationChannel = (description: string): void =>
  attempt('Error creating notification channel:', () =>
    cleverTap.createNotificationChannel({
      id: 'vyk_app_channel',
      name: 'VYK App Channel',
      description,
      importance: HIGHEST_IMPORTANCE,
      showBadge: true,
    }),
  );

const asChoice = (value: unknown): boolean | null => (typeof value === 'boolean' ? value : null);

/** Settles what somebody who allows notifications hears about, and returns it. */
async function syncGrantedSubPreferences(): Promise<SubPreferences> {
  const [newsUpdates, personalizedRecs] = await Promise.all([
    getUserProperty('notification_news_updates'),
    getUserProperty('notification_personalized_recommendations'),
  ]);
  const preferences = resolveGrantedSubPreferences(asChoice(newsUpdates), asChoice(personalizedRecs));
  writeSubPreferences(true, preferences);
  return preferences;
}

/** A refusal is written before this returns. */
async function writePermission(isGranted: boolean): Promise<void> {
  updateProperty('MSG-push', isGranted);
  if (isGranted) await syncGrantedSubPreferences();
  else writeSubPreferences(false, { newsUpdates: false, personalizedRecs: false });
}

/** Whoever is in front when the system has its answer tells of it, and home below may do so, too. */
const ONE_ANSWER_MS = 2_000;
let lastReport = { isGranted: false, at: 0 };

function report(isGranted: boolean): void {
  void Analytics.logNotificationBannerReachableByEvent('mobile push', isGranted ? 'ADD' : 'REMOVE');
  const isKnown = lastReport.isGranted === isGranted && isFresh(lastReport.at, ONE_ANSWER_MS);
  lastReport = { isGranted, at: Date.now() };
  if (isKnown) return;
  const component = isGranted ? 'push channel subscribed' : 'push channel maybe later';
  recordEvent('component click', { component });
  void Analytics.logNotificationBannerEvent({ component });
}

/**
 * Records an answer about notifications, whoever obtained it. A refusal is recorded before this returns, so that a
 * caller may store a value of its own right after the call.
 */
async function handleNotificationPermission(isGranted: boolean, showToast = false): Promise<void> {
  const written = writePermission(isGranted);
  if (isGranted) await written;

  const state = useCleverTapState.getState();
  state.setDeviceNotificationPermission(isGranted);
  state.setShowNotificationBanner(false);
  createNotificationChannel('VYK app notifications channel');
  report(isGranted);
  if (!showToast) return;
  if (isGranted) {
    toast.show({ id: 'notification-banner-enabled', message: t('notifications.notificationMsg.notificationsEnabled') });
  } else {
    toast.show({
      id: 'notification-banner-disabled',
      message: t('notifications.notificationMsg.notificationsDisabled'),
    });
  }
}

/** What the hook below offers, for code outside of components. */
export const clevertap = {
  signInUser,
  getUserProperty,
  updateProperty,
  updateMixpanelAndClevertapUserProperty,
  recordEvent,
  handleNotificationPermission,
  syncGrantedSubPreferences,
  markNotificationBannerInteracted: () => useCleverTapState.getState().setNotificationBannerShownOnce(true),
  setDeviceNotificationPermission: (value: boolean | null) =>
    useCleverTapState.getState().setDeviceNotificationPermission(value),
  /** The system wants to be asked before it lets the app post notifications. */
  needsNotifRuntimePermission: facts.facts.os === 'android' && facts.facts.apiLevel >= ANDROID_ASKS_FROM,
} as const;

/** Until then a store holds what a new user has. */
const useIsSavedStateRead = ({ persist }: { readonly persist: Persistence }): boolean =>
  useSyncExternalStore(persist.onFinishHydration, persist.hasHydrated);

/**
 * The one way to the messaging service's profile of this user. While a component uses it, language and topics in the
 * profile follow the app. The record stays the same until one of its fields changes.
 */
export function useClevertap() {
  const showNotificationBanner = useCleverTapState((state) => state.showNotificationBanner);
  const notificationBannerShownOnce = useCleverTapState((state) => state.notificationBannerShownOnce);
  const hasDeviceNotificationPermission = useCleverTapState((state) => state.hasDeviceNotificationPermission);
  const locale = useAppLocale();
  const topics = useUserStore((state) => state.topics);

  const isLocaleKnown = useIsSavedStateRead(useUserSettingsStore);
  const areTopicsKnown = useIsSavedStateRead(useUserStore);

  useEffect(() => {
    if (isLocaleKnown && locale) updateProperty('app-language', locale);
  }, [isLocaleKnown, locale]);
  useEffect(() => {
    if (areTopicsKnown && topics) updateProperty('topics', topics);
  }, [areTopicsKnown, topics]);

  return useMemo(
    () => ({
      ...clevertap,
      showNotificationBanner,
      notificationBannerShownOnce,
      hasDeviceNotificationPermission,
    }),
    [showNotificationBanner, notificationBannerShownOnce, hasDeviceNotificationPermission],
  );
}
