import { useCallback, useEffect } from 'react';
import { useUserStore } from '@/account/stores/user';
import { useAppLocale } from '@/i18n/LocaleProvider';
import { cleverTap } from '@/platform/cleverTap';
import { useDeepLinks } from './DeepLinkProvider';
import { followAccount } from './pushProfile';
import { attempt, createNotificationChannel, useClevertap } from './useClevertap';

/** Where a notification may carry its link; the first that is not empty counts. */
const LINK_KEYS = ['wzrk_dl', 'pt_default_dl', 'pt_dl1', 'pt_dl2', 'pt_dl3'];

type Payload = Readonly<Record<string, unknown>>;

export function linkOfNotification(event: unknown): string | undefined {
  const payload = ((event as Payload | null)?.notification ?? event ?? {}) as Payload;
  return LINK_KEYS.map((key) => payload[key]).find((value) => typeof value === 'string' && value !== '') as
    | string
    | undefined;
}

/** For a part of the system that shares its identity with others of the maker's apps; Android has none. */
export function mirrorIdentityToSharedProfile(_userId: string | number | null): void {}

/** Ties the messaging service to the app: who uses it, and where a tapped notification leads. */
export function ClevertapProvider(): null {
  const { setPendingEvent } = useDeepLinks();
  const profile = useUserStore((state) => state.profile);
  // Before anything else is written: the effects of a component run in their order here.
  useEffect(() => void followAccount(profile), [profile]);
  const { signInUser, updateProperty, recordEvent } = useClevertap();
  const locale = useAppLocale();

  const onPushNotificationClicked = useCallback(
    (event: unknown) => {
      const deeplink = linkOfNotification(event);
      if (!deeplink) return;
      recordEvent('push_notification_clicked', { deeplink });
      setPendingEvent({ url: deeplink });
    },
    [recordEvent, setPendingEvent],
  );

  const signInUserWithDeviceId = useCallback(() => signInUser({}), [signInUser]);
  useEffect(signInUserWithDeviceId, [signInUserWithDeviceId]);

  useEffect(() => {
    let stop: (() => void) | undefined;
    attempt('Error listening for notifications:', () => {
      stop = cleverTap.onNotificationClicked(onPushNotificationClicked);
      cleverTap.initialLink().then(
        (link) => onPushNotificationClicked({ wzrk_dl: link }),
        (error) => console.error('Error reading the notification that started the app:', error),
      );
    });
    return () => attempt('Error listening for notifications:', () => stop?.());
  }, [onPushNotificationClicked]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new language or topic alone is told by `useClevertap`
  useEffect(() => {
    mirrorIdentityToSharedProfile(profile?.id ?? null);
    if (profile) {
      updateProperty('Name', [profile.first_name, profile.last_name].filter(Boolean).join(' '));
      updateProperty('Identity', profile.id);
      updateProperty('Email', profile.email);
      updateProperty('topics', useUserStore.getState().topics.map(String));
      updateProperty('app-language', locale);
    }
    createNotificationChannel('VYK app notifications');
  }, [profile, updateProperty]);
  return null;
}
