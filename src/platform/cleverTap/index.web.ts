/*
 * Plays the SDK in a browser: the current profile and those of earlier users live in memory and
 * are mirrored to `localStorage`, from which they are read at load. Changes to the profile go
 * through `keep`, and most operations end in `send`, which records the call and passes it to
 * `tellSdk`.
 */
import { pagePermission } from '../notificationPermission/pagePermission';
import { page } from '../page';
import { tellSdk } from '../sdkRequest';
import { addSwitch, passFault, recordCall } from '../testConsole';
import type { CleverTap } from './types';

type Profile = Readonly<Record<string, unknown>>;

/** The SDK keeps its profile on the device, and answers from there. */
const PROFILE_KEY = 'platform.cleverTap.profile';
/** Those of the people who used this device before, by their identity: the service gives each theirs back. */
const OTHERS_KEY = 'platform.cleverTap.otherProfiles';
/**
 * Without storage, or before anything was kept, this yields an empty object.
 */
const read = (key: string) => JSON.parse(globalThis.localStorage?.getItem(key) ?? '{}');
let profile: Profile = read(PROFILE_KEY);
let others: Readonly<Record<string, Profile>> = read(OTHERS_KEY);

function keep(changed: Profile): void {
  profile = changed;
  globalThis.localStorage?.setItem(PROFILE_KEY, JSON.stringify(changed));
}

/**
 * Swaps profiles. With A current and B among the others, changing to B leaves A among the others
 * and makes B's profile current; an unknown identity starts empty. The old profile must be put
 * away before `keep` replaces it.
 */
function changeTo(identity: string): void {
  const { [identity]: theirs = {}, ...rest } = others;
  others = { ...rest, [`${profile.Identity}`]: profile };
  globalThis.localStorage?.setItem(OTHERS_KEY, JSON.stringify(others));
  keep(theirs);
}

function send(operation: keyof CleverTap, record: Profile = {}): void {
  // The recorded arguments are the record's values in the order its keys were written, so that
  // order matters at each call.
  recordCall('cleverTap', operation, Object.values(record));
  void tellSdk('clevertap', { operation, ...record });
}

const clickListeners = new Set<(payload: unknown) => void>();
addSwitch('clickNotification', (payload: unknown) => {
  // Goes through a copy, so a listener added during the round is not called in it.
  for (const listener of [...clickListeners]) listener(payload);
});

export const cleverTap = {
  recordEvent: (name, properties) => send('recordEvent', { name, properties }),
  signIn(given) {
    // Until somebody is known, the device's own profile becomes that of the first one.
    const isSomebodyElse =
      Boolean(profile.Identity) && 'Identity' in given && `${given.Identity}` !== `${profile.Identity}`;
    // Comes before the merge, so the given fields land on that person's own profile and not on
    // their predecessor's. Identities are compared as text: 7 and "7" are the same person.
    if (isSomebodyElse) changeTo(`${given.Identity}`);
    keep({ ...profile, ...given });
    send('signIn', { profile: given });
  },
  setProfileProperty(name, value) {
    keep({ ...profile, [name]: value });
    send('setProfileProperty', { name, value });
  },
  async getProfileProperty(name) {
    await passFault('cleverTap', 'getProfileProperty');
    send('getProfileProperty', { name });
    return profile[name] ?? null;
  },
  createNotificationChannel: (channel) => send('createNotificationChannel', { channel }),
  registerForPush: () => send('registerForPush'),
  promptForPushPermission(fallbackToSettings) {
    send('promptForPushPermission', { fallbackToSettings });
    if (page) void pagePermission.ask(fallbackToSettings);
  },
  onNotificationClicked(listener) {
    clickListeners.add(listener);
    return () => clickListeners.delete(listener);
  },
  /** No notification starts a page. */
  initialLink: async () => null,
} satisfies CleverTap;
