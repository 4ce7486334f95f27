/*
 * Keeps the push switches of a settings page in step with the system's permission, the messaging
 * profile and the user's taps. loadUserProperties reads permission and profile together and shows
 * the result; setPush and setSubPreferences show a new position and write it to the profile. While
 * no permission is recorded, one effect asks for it or takes in what the system says on return to
 * the app; a second turns a changed record into switch positions. The refs latest, taps and
 * isRecording are shared by these asynchronous paths, so that late answers meet the present state.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import { Analytics } from '@/analytics/Analytics';
import { settingsNotificationsViewedEvent } from '@/analytics/eventHelpers';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import type { TextKey } from '@/i18n/textKeys';
import { appState } from '@/platform/appState';
import { cleverTap } from '@/platform/cleverTap';
import { notificationPermission } from '@/platform/notificationPermission';
import type { PermissionStatus } from '@/platform/notificationPermission/types';
import { deriveGlobalState, resolveGrantedSubPreferences, type SubPreferences, useCleverTapState } from './state';
import { attempt, useClevertap } from './useClevertap';

/** The messaging profile's names for what can be turned on and off. */
export const PROPERTIES = {
  newsUpdates: 'notification_news_updates',
  personalizedRecs: 'notification_personalized_recommendations',
} as const satisfies Record<keyof SubPreferences, string>;
export type Kind = keyof SubPreferences;

const RELOAD_MS = 1_000; // the messaging SDK takes a moment to take a permission in
const ALL_OFF: SubPreferences = { newsUpdates: false, personalizedRecs: false };
const both = (isOn: boolean): SubPreferences => ({ newsUpdates: isOn, personalizedRecs: isOn });
const isAnyOn = ({ newsUpdates, personalizedRecs }: SubPreferences) => newsUpdates || personalizedRecs;

interface Shown {
  /** Push messages as a whole. */
  readonly pushEnabled: boolean;
  /**
   * Can hold true values while pushEnabled is false: a profile loaded with push off keeps its
   * kinds as read.
   */
  readonly preferences: SubPreferences;
  /** The system's settings forbid them. */
  readonly osBlocked: boolean;
  /**
   * Falls with the first load that gets through; later reloads don't raise it again.
   */
  readonly isLoading: boolean;
}

/** What stands under the master switch. */
export function statusOf({ osBlocked, pushEnabled, preferences }: Omit<Shown, 'isLoading'>): TextKey {
  if (osBlocked) return 'notifications.notificationMsg.notificationsDisabled';
  switch (deriveGlobalState(pushEnabled, preferences)) {
    case 'off':
      return 'notifications.notificationScreen.allNotificationsOff';
    case 'on':
      return 'notifications.notificationScreen.allNotificationsOn';
    default:
      return 'notifications.notificationScreen.someNotificationsOff';
  }
}

/** null when it can't be read: that is no answer of the user's. */
const readPermission = (): Promise<PermissionStatus | null> =>
  notificationPermission.read().catch((error) => {
    // Callers treat the null differently: a load shows push as off, toggleAll takes it as not
    // granted, and a return to the app records nothing.
    ErrorTracker.logError('Notifications.permission', error);
    return null;
  });

/**
 * Reads the store itself, not the hook's value, so a function that is still waiting sees a record
 * changed since its render.
 */
const readRecord = (): boolean | null => useCleverTapState.getState().hasDeviceNotificationPermission;

/** The page's state, in step with the system's permission and the messaging profile. */
export function usePreferences(onPermissionMissing: () => void) {
  const {
    hasDeviceNotificationPermission: permission,
    needsNotifRuntimePermission,
    getUserProperty,
    updateProperty,
    handleNotificationPermission,
  } = useClevertap();
  const [shown, setShown] = useState<Shown>({
    pushEnabled: false,
    preferences: ALL_OFF,
    osBlocked: false,
    isLoading: true,
  });
  const latest = useRef(shown);
  /** Taps so far: what was asked for before the last one is out of date. */
  const taps = useRef(0);
  /** The system's answer is on its way into the record. */
  const isRecording = useRef(false);

  // Merges into the ref before rendering, so calls in a row add up even when no render lies
  // between them. Its identity never changes, which keeps the effects that depend on it from
  // running again.
  const change = useCallback((news: Partial<Shown>) => {
    latest.current = { ...latest.current, ...news };
    setShown(latest.current);
  }, []);

  const setPush = useCallback(
    (pushEnabled: boolean) => {
      void Analytics.logNotificationBannerReachableByEvent('mobile push', pushEnabled ? 'ADD' : 'REMOVE');
      updateProperty('MSG-push', pushEnabled);
      change({ pushEnabled });
    },
    [change, updateProperty],
  );
  const setSubPreferences = useCallback(
    (preferences: SubPreferences) => {
      change({ preferences });
      for (const kind of Object.keys(PROPERTIES) as Kind[]) updateProperty(PROPERTIES[kind], preferences[kind]);
    },
    [change, updateProperty],
  );

  const loadUserProperties = useCallback(async () => {
    const tapsBefore = taps.current;
    const record = readRecord();
    // A property missing from the profile falls back on the recorded permission: true counts as
    // on, false or null as off. A stored false stays false, since ?? replaces only null and
    // undefined.
    const read = async (name: string) => Boolean((await getUserProperty(name)) ?? record);
    const [status, push, newsUpdates, personalizedRecs] = await Promise.all([
      readPermission(),
      read('MSG-push'),
      read(PROPERTIES.newsUpdates),
      read(PROPERTIES.personalizedRecs),
    ]);
    // An answer that was recorded meanwhile has changed the profile.
    if (readRecord() !== record) return loadUserProperties();
    const osBlocked = status === 'blocked';
    // Comes before the check for taps: a block by the system and the end of loading hold whatever
    // was tapped meanwhile.
    change({ osBlocked, isLoading: false });
    if (taps.current !== tapsBefore) return;
    // Only the display changes here; the profile keeps its values, as nothing is known about the
    // permission.
    if (status === null) {
      change({ pushEnabled: false });
      return;
    }
    if (osBlocked && push) {
      void handleNotificationPermission(false);
      change({ pushEnabled: false, preferences: ALL_OFF });
      return;
    }
    const preferences = { newsUpdates, personalizedRecs };
    change({ pushEnabled: push });
    // Push without a single kind would be a master switch with nothing under it, so the kinds are
    // filled in and written back. Otherwise the load only shows what it read.
    if (push && !isAnyOn(preferences)) setSubPreferences(resolveGrantedSubPreferences(newsUpdates, personalizedRecs));
    else change({ preferences });
  }, [change, getUserProperty, handleNotificationPermission, setSubPreferences]);

  useEffect(() => void loadUserProperties(), [loadUserProperties]);

  // Who comes back from the system's settings may have changed the permission there.
  useEffect(() => {
    if (permission !== null) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    // The question sends the app away and back, so its answer arrives twice; it is recorded once.
    const recordOnce = async (record: () => Promise<void>) => {
      // A second answer is dropped, not queued. The flag lives in a ref, so it also holds when the
      // effect runs again during the recording, and a failure releases it too.
      if (isRecording.current) return;
      isRecording.current = true;
      await record().finally(() => {
        isRecording.current = false;
      });
    };
    const takeChange = async () => {
      const status = await readPermission();
      if (status === null) return;
      await handleNotificationPermission(status === 'granted');
      timer = setTimeout(loadUserProperties, RELOAD_MS);
    };
    const stop = appState.subscribe((state) => {
      if (state === 'active') void recordOnce(takeChange);
    });
    const ask = async () => {
      const status = await notificationPermission.request();
      await handleNotificationPermission(status === 'granted' || status === 'limited', true);
      attempt('Error registering for push:', () => cleverTap.registerForPush());
    };
    const askIfPossible = async () => {
      // null stands both for a platform that needs no question and for a permission that can't be
      // read; neither leads to asking.
      const status = needsNotifRuntimePermission ? await readPermission() : null;
      if (status !== null && status !== 'blocked') await recordOnce(ask);
    };
    askIfPossible().catch((error) => ErrorTracker.logError('Notifications.askForPermission', error));
    return () => {
      stop();
      clearTimeout(timer);
    };
  }, [permission, needsNotifRuntimePermission, handleNotificationPermission, loadUserProperties]);

  // Starts with the first render's record, so the effect below acts only on changes: a page opened
  // with true leaves the switches to the load, while null turning into true switches push on.
  const known = useRef(permission);
  useEffect(() => {
    if (permission === known.current) return;
    known.current = permission;
    if (permission === null) return;
    // A refusal has turned off every kind in the profile.
    change(permission ? { osBlocked: false } : { preferences: ALL_OFF });
    setPush(permission);
    // During loading the kinds are all off merely because they are unread; turning both on then
    // would overwrite the user's choice in the profile.
    const { isLoading, preferences } = latest.current;
    if (permission && !isLoading && !isAnyOn(preferences)) setSubPreferences(both(true));
  }, [permission, change, setPush, setSubPreferences]);

  const toggleAll = useCallback(
    async (isWanted: boolean) => {
      // Counted before any waiting, so that a running load and an earlier toggle both find
      // themselves out of date.
      taps.current += 1;
      const tap = taps.current;
      if (isWanted) {
        const isGranted = (await readPermission()) === 'granted';
        // On and then quickly off: the first call wakes with tap 1 against a count of 2 and leaves
        // the switches to the second.
        if (taps.current !== tap) return;
        setPush(isGranted);
        if (!isGranted) onPermissionMissing();
      } else {
        setPush(false);
      }
      // The kinds follow the wish, not the permission: when it is missing, push goes off but both
      // kinds are stored as on.
      setSubPreferences(both(isWanted));
    },
    [onPermissionMissing, setPush, setSubPreferences],
  );
  const toggleCard = useCallback(
    (kind: Kind, isOn: boolean) => {
      const preferences = { ...latest.current.preferences, [kind]: isOn };
      // Turning off the last kind turns off push as well: with only newsUpdates on, switching it
      // off leaves false and false, and toggleAll counts the tap and does the writing.
      if (!isAnyOn(preferences)) return void toggleAll(false);
      taps.current += 1;
      change({ preferences });
      updateProperty(PROPERTIES[kind], isOn);
    },
    [change, toggleAll, updateProperty],
  );

  useReports(shown, updateProperty);
  return { ...shown, toggleAll, toggleCard };
}

/** Tells the messaging profile the state of it all, and analytics once that the page was seen. */
function useReports(shown: Shown, updateProperty: (name: string, value: unknown) => void): void {
  const { isLoading, pushEnabled, preferences, osBlocked } = shown;
  const globalState = deriveGlobalState(pushEnabled, preferences);
  const told = osBlocked ? 'off' : globalState;
  useEffect(() => {
    // Before loading ends the state is a placeholder, which would reach the profile as if the user
    // had turned everything off.
    if (!isLoading) updateProperty('notification_global_state', told);
  }, [isLoading, told, updateProperty]);

  const isViewed = useRef(false);
  useEffect(() => {
    if (isLoading || isViewed.current) return;
    // Set before the permission is read, so a switch moved meanwhile can't send a second event.
    // The event carries the values of this render.
    isViewed.current = true;
    void readPermission().then((status) =>
      settingsNotificationsViewedEvent({
        [PROPERTIES.newsUpdates]: preferences.newsUpdates && pushEnabled,
        [PROPERTIES.personalizedRecs]: preferences.personalizedRecs && pushEnabled,
        notification_global_state: globalState,
        push_device_permission_enabled: status === 'granted',
      }),
    );
  }, [isLoading, pushEnabled, preferences, globalState]);
}
