/** The account's record and lists. */
import { useUserStore } from '@/account/stores/user';
import { useAppAvailabilityStore } from '@/core/stores/appAvailabilityStore';
import { useRuntimeStore } from '@/core/stores/runtimeStore';
import { wait } from '@/core/withTimeout';
import { forgetBeforeSignIn } from '../beforeSignIn';
import { optionalLoginWork, raceLoginWork } from '../helpers';
import { getProfile, receiveLists, refreshAuthenticatedProfile, updateProfile, updateUserLists } from '../profile';
import { getRecommendations, syncCompletedTopics } from '../recommendations';
import { recordActivity } from '../recordActivity';
import { failedFlow, hasFields, type Outcome, type Run, STOP, workingProfile } from './run';

const REFRESH_RECOMMENDATIONS_TIMEOUT_MS = 8_000;

export function expectHomeData({ isSigningIn, areTopicsJustConfirmed }: Run): void {
  if (isSigningIn && !areTopicsJustConfirmed) useAppAvailabilityStore.getState().homeScreenDataLoadingStarted();
}

export function readSession(run: Run): void {
  const { profile, accessToken } = useUserStore.getState();
  run.storedProfile = profile;
  run.accessToken = accessToken;
}

/**
 * Home knows the account by now. An app that is closed from here on starts with it, also without a network: a start that
 * finds a session and no profile signs out.
 */
export function keepFetchedProfile({ isSigningIn, options }: Run): void {
  if (isSigningIn && options.fetchedProfile) useUserStore.getState().setProfile(options.fetchedProfile);
}

export function chooseKnownProfile(run: Run): void {
  const { fetchedProfile } = run.options;
  run.profile = fetchedProfile ?? (run.areTopicsJustConfirmed ? (run.storedProfile ?? undefined) : undefined);
}

/** Who was here before need not wait for the network: the stored profile will do until the new one comes. */
export function goOnWithStoredProfile(run: Run): void {
  const { options, isSigningIn, storedProfile, accessToken, mayGoOn } = run;
  if (options.isRefresh || isSigningIn || options.fetchedProfile || !hasFields(storedProfile)) return;
  run.profile = storedProfile;
  // The app was closed while it signed in: the answer was stored, but its lists hadn't come to those of this phone.
  const isCutShort = !storedProfile.lastSync && storedProfile.queue !== undefined;
  if (isCutShort) void optionalLoginWork(receiveLists, storedProfile, recordActivity()());
  if (useRuntimeStore.getState().isConnected && accessToken) {
    void optionalLoginWork(refreshAuthenticatedProfile, accessToken, mayGoOn);
  }
  if (run.hasHomeSnapshot) {
    const update = optionalLoginWork(updateProfile, { updatedProfile: storedProfile, isCurrent: mayGoOn });
    if (isCutShort) run.topicsRead = update;
  }
}

export async function fetchMissingProfile(run: Run): Promise<Outcome> {
  if (run.profile) return;
  const stopRecording = recordActivity();
  try {
    const fetched = await getProfile(run.accessToken ?? '');
    if (!run.mayGoOn()) return STOP;
    run.profile = fetched ?? run.storedProfile ?? undefined;
    // The lists of a stored profile are older than those in the store.
    if (fetched) {
      await updateUserLists(fetched.favorites, fetched.queue, fetched.watched, stopRecording().activity);
    }
  } finally {
    stopRecording();
  }
}

export async function requireProfile(run: Run): Promise<Outcome> {
  if (!run.mayGoOn()) return STOP;
  if (hasFields(run.profile) || hasFields(run.storedProfile)) return;
  if (run.options.isAppLoading) {
    await useUserStore.getState().signOut(false, true);
    return STOP;
  }
  const flow = failedFlow(run.options);
  useUserStore.getState().setLoginError(flow);
  run.clock.ended('error', flow);
  return STOP;
}

export async function refreshRecommendations(run: Run): Promise<Outcome> {
  if (!run.options.isRefresh) return;
  const { userVykIdInt, userVykId, id } = workingProfile(run);
  const userId = String(userVykIdInt || userVykId || id || '');
  const { talks } = await raceLoginWork({
    talks: () => getRecommendations(userId, run.mayGoOn),
    late: () => wait(REFRESH_RECOMMENDATIONS_TIMEOUT_MS),
  }).catch(() => ({ talks: undefined }));
  if (!run.mayGoOn()) return STOP;
  if (talks && talks.length > 0) useUserStore.getState().setRecommendations(talks);
}

export async function saveProfile(run: Run): Promise<void> {
  const { options, isSigningIn, areTopicsJustConfirmed, profile, identity, mayGoOn } = run;
  if (options.isRefresh) return;
  // With a stored home the profile is saved in the background, unless it has only now been found.
  if (isSigningIn || !run.hasHomeSnapshot || !hasFields(run.storedProfile)) {
    await updateProfile({
      isSigningIn: isSigningIn && !areTopicsJustConfirmed,
      updatedProfile: profile,
      discoverTopics: !run.topicsCompleted,
      enrichHome: !areTopicsJustConfirmed,
      readActivity: run.stopRecording,
      isCurrent: mayGoOn,
    });
  }
  if (isSigningIn) forgetBeforeSignIn();
  if (areTopicsJustConfirmed) void optionalLoginWork(syncCompletedTopics, profile, identity, mayGoOn);
  run.clock.reached('profile_updated');
}
