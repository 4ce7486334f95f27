import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { usePendingEngagementStore } from '@/account/engagement/pendingEngagement';
import { SailthruClient } from '@/account/sailthru';
import { usePodcastInfoStore } from '@/account/stores/progress';
import { useUserStore } from '@/account/stores/user';
import { setPlayers, setUserFlows } from '@/account/stores/userFlows';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { NavigationService } from '@/core/navigation/NavigationService';
import { useAppAvailabilityStore } from '@/core/stores/appAvailabilityStore';
import { useRuntimeStore } from '@/core/stores/runtimeStore';
import { wait } from '@/core/withTimeout';
import { devicesApi } from '@/data/services/devicesApi';
import { clearHomePreparation, ensureHomeIdentity } from '@/homeContent/homePreparation';
import { getHomeSnapshotStorageKey } from '@/homeContent/snapshot';
import { homeSnapshot } from '@/homeContent/testHome';
import { keyValue } from '@/platform/keyValue';
import { generatePodcastActivityArray } from './activity';
import { fetchDataAuthenticated, refreshLibrary } from './fetchData';
import { setPodcastsProgress, updateProfile, updateUserLists } from './profile';
import { createSailthruIdentityRegistration, syncCompletedTopics } from './recommendations';
import { markTopicsSkipped, rememberEmptiedTopics } from './skippedTopics';
import { noteTopicsTold } from './tellTopics';

/** Whether each run may go on, by its very first step. */
const firstAnswers = vi.hoisted((): boolean[] => []);
vi.mock('./steps/profile', async (importOriginal) => {
  const steps = await importOriginal<typeof import('./steps/profile')>();
  const expectHomeData: typeof steps.expectHomeData = (run) => {
    firstAnswers.push(run.mayGoOn());
    steps.expectHomeData(run);
  };
  return { ...steps, expectHomeData };
});

type Answer = Awaited<ReturnType<typeof devicesApi.getProfile>>;

const logError = vi.spyOn(ErrorTracker, 'logError').mockReturnValue();
const getProfile = vi.spyOn(devicesApi, 'getProfile');
const offline: Answer = { ok: false, problem: 'NETWORK_ERROR' };
const talks = (...ids: readonly number[]) => ids.map((id) => ({ id, type: 't' }));
const profile = { id: 412, email: 'ada@vyk.example' };
const account = (queue: readonly number[], more = {}): Answer => ({
  ok: true,
  status: 200,
  data: { ...profile, favorites: talks(1, 2), queue: talks(...queue), watched: talks(3), ...more },
});
const user = () => useUserStore.getState();
const isRefreshing = () => useAppAvailabilityStore.getState().libraryRefreshing;

/** The next request is answered when it is told to. */
function laterProfile() {
  let answer = (_: Answer) => {};
  const answered = new Promise<Answer>((resolve) => {
    answer = resolve;
  });
  getProfile.mockReturnValueOnce(answered);
  return answer;
}

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  useUserStore.setState(
    { ...useUserStore.getInitialState(), isAuthenticated: true, accessToken: 'token', profile },
    true,
  );
  getProfile.mockResolvedValue(offline);
});
afterEach(() => {
  vi.useRealTimers();
  vi.clearAllMocks();
});

it.each([
  ['nothing waits', [], ['3', '1', '2'], ['7']],
  ['an addition', [{ op: 'add', id: '5' }], ['3', '1', '2', '5'], ['7', '5']],
  ['taken back', [{ op: 'remove', id: '1' }], ['3', '2'], ['7']],
  [
    'added and taken back',
    [
      { op: 'add', id: '7' },
      { op: 'remove', id: '7' },
    ],
    ['3', '1', '2'],
    [],
  ],
] as const)('lists: this device first, then the service, then what waits: %s', async (_case, pending, liked, saved) => {
  useUserStore.setState({
    likedList: ['3', '1'],
    savedList: ['5'],
    activity: { favorited: pending, queued: pending, watched: [] },
  });
  await updateUserLists([1, 2], [7], [], true);
  expect(user()).toMatchObject({ likedList: liked, savedList: saved });
});

it('a pull in the library keeps what was saved, also while it is uploaded and without a network', async () => {
  useUserStore.setState({
    savedList: ['5', '6'],
    activity: { favorited: [], watched: [], queued: [{ op: 'add', id: '5' }] },
  });
  await refreshLibrary();
  expect(user().savedList).toEqual(['5', '6']);

  const answer = laterProfile();
  const refresh = refreshLibrary();
  await vi.advanceTimersByTimeAsync(0);
  expect(isRefreshing()).toBe(true);
  void user().handleEngagement('6', 'save');
  user().clearPendingActivity(); // uploaded, but the answer was written before
  answer(account([6]));
  await vi.advanceTimersByTimeAsync(8_000);
  await refresh;
  expect(user().savedList).toEqual(['5']);
  expect(isRefreshing()).toBe(false);
});

it('a pull of somebody without an account asks and reports nothing', async () => {
  useUserStore.setState({ isAuthenticated: false, isAnonymous: true, accessToken: null, profile: null });
  await refreshLibrary();
  expect(getProfile).not.toHaveBeenCalled();
  expect(logError).not.toHaveBeenCalled();
  expect(isRefreshing()).toBe(false);
});

it('a pull that takes too long ends, and its late answer changes nothing', async () => {
  const answer = laterProfile();
  const refresh = refreshLibrary();
  await vi.advanceTimersByTimeAsync(20_000);
  await refresh;
  expect(isRefreshing()).toBe(false);
  answer(account([8]));
  await vi.advanceTimersByTimeAsync(0);
  expect(user().savedList).toEqual([]);
  expect(logError).toHaveBeenCalledExactlyOnceWith('LibraryRefresh.timeout', expect.any(Error), { timeoutMs: 20_000 });
});

it('of two pulls the second one says when it is over', async () => {
  const [answerFirst, answerSecond] = [laterProfile(), laterProfile()];
  const first = refreshLibrary();
  await vi.advanceTimersByTimeAsync(0);
  const second = refreshLibrary();
  await vi.advanceTimersByTimeAsync(0);
  answerFirst({ ok: true, data: {} }); // not an account: the run fails
  await first;
  expect(isRefreshing()).toBe(true);
  expect(logError).not.toHaveBeenCalled();
  answerSecond({ ok: true, data: {} });
  await second;
  expect(isRefreshing()).toBe(false);
  expect(logError).toHaveBeenLastCalledWith('LibraryRefresh.failed', expect.any(Error), { source: 'pull-to-refresh' });
});

it('a return to the app leaves a sign-in alone', async () => {
  useUserStore.setState({ profile: null });
  const answer = laterProfile();
  const signIn = fetchDataAuthenticated({ isSigningIn: true, signInSource: 'email_sign_in' });
  await vi.advanceTimersByTimeAsync(0);
  await fetchDataAuthenticated({ isForegroundRefresh: true });
  expect(getProfile).toHaveBeenCalledTimes(1);
  answer(offline);
  await signIn;
  expect(user().loginError).toBe('email_sign_in');
  expect(useAppAvailabilityStore.getState().isGathering).toBe(false);
});

it('a return to the page that asks for a name does not end the sign-in that it belongs to', async () => {
  const page = vi.spyOn(NavigationService, 'getCurrentRoute').mockReturnValue({ name: 'SignUpNameScreen' } as never);
  const like = { videoId: '7', action: 'like', origin: 'talkScreen', extras: {} } as const;
  usePendingEngagementStore.getState().setPending(like);
  useUserStore.setState({ topics: ['supertopic_health'] }); // chosen before without an account
  await fetchDataAuthenticated({ isForegroundRefresh: true });
  expect(usePendingEngagementStore.getState().consumePending()).toEqual(like);
  page.mockRestore();
});

it('a step may ask whether its run goes on before anything was read or bound to home', async () => {
  firstAnswers.length = 0;
  await fetchDataAuthenticated({ isRefresh: true });
  useUserStore.setState({ accessToken: null });
  await fetchDataAuthenticated({ isSigningIn: true });
  await fetchDataAuthenticated({}, { isCurrent: () => false, invalidate: () => {} });
  expect(firstAnswers).toEqual([true, true, false]);
});

it('a start without any profile signs out', async () => {
  useUserStore.setState({ profile: null });
  const signOut = vi.fn(async () => {});
  setUserFlows({ signOut, endLoginToHome: () => {} });
  setPlayers({ clearMediaPlayerAfterDelay: async () => {} });
  await fetchDataAuthenticated({ isAppLoading: true });
  expect(signOut).toHaveBeenCalledWith({ showSurvey: false, isStartupRecovery: true, purgeHomeCache: undefined });
});

it('a start that has a home but has lost the profile keeps the one it fetches', async () => {
  await updateProfile({ updatedProfile: profile });
  await clearHomePreparation();
  await keyValue.set(getHomeSnapshotStorageKey('412', 'en'), JSON.stringify(homeSnapshot({ identity: '412' })));
  await ensureHomeIdentity('412', { locale: 'en' });
  useUserStore.setState({ profile: null });
  getProfile.mockResolvedValue(account([]));
  const start = fetchDataAuthenticated({ isAppLoading: true });
  await vi.advanceTimersByTimeAsync(5_000);
  await start;
  expect(user().profile).toMatchObject(profile);
});

it('an update of the stored profile doesn’t undo a newer one, and old topics get their new names', async () => {
  useUserStore.setState({ motivators: [18], topics: ['topics_design', 'supertopic_business'] });
  const update = updateProfile({ updatedProfile: profile });
  user().setProfile({ ...profile, first_name: 'Ada' });
  await update;
  expect(user()).toMatchObject({
    profile: { first_name: 'Ada', lastSync: expect.any(Number) },
    topics: ['supertopic_business', 'supertopic_art_and_design'],
  });
  await user().handleTopic('supertopic_business', false);
  await updateProfile({ updatedProfile: profile });
  expect(user().topics).toEqual(['supertopic_art_and_design']);
});

it('where a guest and their account have heard the same episode, the account holds', async () => {
  usePodcastInfoStore.getState().progressSet('e', 0.9);
  usePodcastInfoStore.getState().joinAccount();
  const fetched = {
    ...profile,
    favorites: [2],
    queue: [7],
    watched: [3],
    podcast_activities: [{ id: 'e', progress: 50 }],
  };
  await updateProfile({ isSigningIn: true, updatedProfile: fetched, discoverTopics: false });
  expect(usePodcastInfoStore.getState().progress).toEqual({ e: 0.5 });
  expect(user()).toMatchObject({ likedList: ['2'], savedList: ['7'], historyList: ['3'] });
});

it('a return to the app changes only the episodes that were heard elsewhere', async () => {
  const podcasts = usePodcastInfoStore.getState;
  podcasts().reset();
  for (const [id, fraction] of Object.entries({ dropped: 0.07, first: 0.29, last: 0.57 })) {
    podcasts().historySet(id);
    podcasts().progressSet(id, fraction);
  }
  const uploaded = generatePodcastActivityArray(podcasts().activity).map(({ id, progress }) => ({ id, progress }));
  podcasts().clearPendingActivity();
  podcasts().progressSet('dropped', -1);
  const begun = () => podcasts().history.flatMap(({ id }) => (podcasts().progress[id] ? id : []));

  await setPodcastsProgress(uploaded.reverse());
  expect(begun()).toEqual(['last', 'first']);
  await setPodcastsProgress([12, 57].map((progress) => ({ id: 'last', progress }))); // told twice, the last place holds
  expect(podcasts().progress.last).toBe(0.57);
  await setPodcastsProgress([{ id: 'dropped', progress: 8 }]);
  expect(begun()).toEqual(['dropped', 'last', 'first']);
});

it('topics reach the marketing profile once it knows its user, and an emptied list is a choice that holds', async () => {
  useRuntimeStore.setState({ isConnected: true });
  vi.spyOn(console, 'warn').mockReturnValue();
  const isThere = vi.spyOn(SailthruClient, 'setUserLoggedIn').mockResolvedValue(false);
  const write = vi.spyOn(SailthruClient, 'updateProfileNewsletterTopics').mockResolvedValue(true);
  vi.spyOn(SailthruClient, 'updateProfileTopics').mockImplementation((variables) => write('', 0, '', '', variables));
  const remembered = vi.spyOn(SailthruClient, 'getLoggedInUserData').mockResolvedValue({ supertopic_health: true });
  user().setTopics(['supertopic_science']);
  await updateProfile({ updatedProfile: profile });
  expect(write).not.toHaveBeenCalled();

  isThere.mockResolvedValue(true);
  await createSailthruIdentityRegistration('who-was-here-before@vyk.example')();
  expect(write).not.toHaveBeenCalled();
  await createSailthruIdentityRegistration(profile.email)();
  await vi.waitFor(() => expect(user().areTopicsUntold).toBe(false));
  expect(write.mock.lastCall?.[4]).toMatchObject({ supertopics: 'supertopic_science' });

  isThere.mockResolvedValue(false);
  void user().handleTopic('supertopic_science', true);
  await updateProfile({ updatedProfile: profile });
  isThere.mockResolvedValue(true);
  await updateProfile({ updatedProfile: profile });
  await vi.waitFor(() => expect(user().areTopicsUntold).toBe(false));
  expect(write.mock.lastCall?.[4]).toMatchObject({ supertopics: '', supertopic_science: false });
  expect([user().topics, remembered.mock.calls]).toEqual([[], []]);
});

it('a choice that was skipped before anybody could tell the topics takes none away, and they come later', async () => {
  useRuntimeStore.setState({ isConnected: true });
  const isThere = vi.spyOn(SailthruClient, 'setUserLoggedIn').mockResolvedValue(false);
  const write = vi.spyOn(SailthruClient, 'updateProfileNewsletterTopics').mockResolvedValue(true);
  vi.spyOn(SailthruClient, 'getLoggedInUserData').mockResolvedValue({ supertopic_health: true });
  const account = { ...profile, id: 413 };
  user().setProfile(account);
  await updateProfile({ updatedProfile: account });
  await markTopicsSkipped('413');
  await syncCompletedTopics(account, '413', () => true).catch(() => {}); // recommendations can't be had, either
  expect(write.mock.lastCall?.[4]).toEqual({});

  isThere.mockResolvedValue(true);
  await updateProfile({ updatedProfile: account });
  expect(user().topics).toEqual(['supertopic_health']);

  void user().handleTopic('supertopic_health', true);
  noteTopicsTold([]);
  await rememberEmptiedTopics();
  await updateProfile({ updatedProfile: account });
  expect(user().topics).toEqual([]);
});

it('whoever closed the app before their topics had come is not asked for them at the next start', async () => {
  vi.useRealTimers();
  useRuntimeStore.setState({ isConnected: true });
  const account = { ...profile, id: 414, queue: [] }; // never synced
  user().setProfile(account);
  await keyValue.set(getHomeSnapshotStorageKey('414', 'en'), JSON.stringify(homeSnapshot({ identity: '414' })));
  await ensureHomeIdentity('414', { locale: 'en' });
  vi.spyOn(SailthruClient, 'setUserLoggedIn').mockResolvedValue(true);
  vi.spyOn(SailthruClient, 'getLoggedInUserData').mockImplementation(async () => {
    await wait(100);
    return { supertopic_health: true };
  });
  const ask = vi.spyOn(NavigationService, 'navigateToTopics').mockReturnValue();
  await fetchDataAuthenticated();
  expect([user().topics, ask.mock.calls]).toEqual([['supertopic_health'], []]);
});
