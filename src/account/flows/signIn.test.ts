/*
 * Runs the real sign-in and sign-up flows through the user store, while the auth client, Google's
 * sheet and the data fetch after a stored session are mocks. A test sets the answers of the mocks
 * it needs, awaits the store's action, then reads the store, the loader and the reports. Store and
 * loader are shared between tests and put back before each one.
 */
import { beforeEach, expect, test, vi } from 'vitest';

/**
 * Mock factories are lifted above the imports, so what they hand out has to be hoisted with them;
 * a plain const would not be initialised yet when a factory runs.
 */
const auth = vi.hoisted(() => ({
  logInWithCredentials: vi.fn(),
  loginWithSocial: vi.fn(),
  signUpWithCredentials: vi.fn(),
  updateAccount: vi.fn(),
  lookUp: vi.fn(),
}));
vi.mock('@/account/auth/client', () => auth);
const google = vi.hoisted(() => ({
  failureCodes: { cancelled: 'C', inProgress: 'P', noPlayServices: 'N' },
  configure: vi.fn(),
  hasPreviousSignIn: async () => false,
  signOut: vi.fn(),
  signIn: vi.fn(),
  getTokens: vi.fn(),
}));
vi.mock('@/platform/googleSignIn', () => ({ googleSignIn: google }));

/**
 * Does nothing, not even take the loader down, so a successful sign-in can be seen to leave it up.
 */
const fetchDataAuthenticated = vi.hoisted(() => vi.fn(async (_options: FetchDataOptions) => {}));
vi.mock('./fetchData', () => ({ fetchDataAuthenticated }));

import { CredentialsError, UnexpectedResponseError, ValidationError } from '@/account/auth/errors';
import { useUserStore } from '@/account/stores/user';
import { type FetchDataOptions, setUserFlows } from '@/account/stores/userFlows';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { useAppAvailabilityStore } from '@/core/stores/appAvailabilityStore';
import { doSignIn } from './signIn';
import { doCompleteSocialSignUp, doSignUp } from './signUp';

const talks = (...ids: number[]) => ids.map((id) => ({ id, type: 't' }));
/**
 * The 3 stands twice in the queue to show what becomes of duplicates: 3, 4, 3 is expected as 4, 3,
 * so the last place counts. Favorites 1, 2 are expected turned round as 2, 1, while watched keeps
 * its order.
 */
const LISTS = { favorites: talks(1, 2), queue: talks(3, 4, 3), watched: talks(5, 6) };
const session = (token: string) => ({ token, cookie: `c-${token}`, id: 7, ...LISTS });
setUserFlows({ doSignIn, doSignUp, doCompleteSocialSignUp });

const logError = vi.spyOn(ErrorTracker, 'logError').mockReturnValue();
const state = () => useUserStore.getState();
const isLoading = () => useAppAvailabilityStore.getState().isGathering;
const email = (address: string) => state().doSignIn('email', { email: address, password: 'secret-word' });

beforeEach(() => {
  // This forgets the recorded calls but keeps the implementations: an answer set with
  // mockResolvedValue in one test still stands in the next.
  vi.clearAllMocks();
  state().clearUserData();
  useAppAvailabilityStore.getState().globalGatheringHide();
});

test('the session is stored, the record goes to the data fetch without it, and the loader stays', async () => {
  auth.logInWithCredentials.mockResolvedValue(session('t'));
  await email('a@b.example');
  expect(state()).toMatchObject({ accessToken: 't', cookie: 'c-t', isAuthenticated: true, loginError: false });
  // The fetch is waited for, since it need not have begun by the time the sign-in resolves.
  await vi.waitFor(() => expect(fetchDataAuthenticated).toHaveBeenCalledOnce());
  expect(fetchDataAuthenticated.mock.calls[0]?.[0]).toMatchObject({ isSigningIn: true, signInSource: 'email_sign_in' });
  const fetched = fetchDataAuthenticated.mock.calls[0]?.[0].fetchedProfile;
  expect(fetched).toEqual({ id: 7, favorites: [2, 1], queue: [4, 3], watched: [5, 6] });
  expect(isLoading()).toBe(true);
});

test('of two sign-ins the later one holds, whatever becomes of the first and whenever', async () => {
  const answers: ((value: unknown) => void)[] = [];
  auth.logInWithCredentials.mockImplementation(() => new Promise((resolve) => answers.push(resolve)));
  const [first, second, third] = [email('first'), email('second'), email('third')];
  // The newest attempt is answered first, then the two it replaced, one with a session and one
  // with a refusal. Both are stale by then, so neither may store its token or set an error, and
  // hiding their own overlays must leave the loader of the third up.
  answers[2]?.(session('third'));
  answers[0]?.(session('first'));
  answers[1]?.(Promise.reject(new CredentialsError()));
  await Promise.all([first, second, third]);
  expect(state()).toMatchObject({ accessToken: 'third', loginError: false });
  expect(isLoading()).toBe(true);
});

// The last column is the number of reports. A wrong password is the user's matter and gives 0, and
// a session lacking its token or cookie is passed over as quietly; a broken service or missing
// lists give 1.
test.each([
  ['a wrong password', () => Promise.reject(new CredentialsError()), 0],
  ['a broken service', () => Promise.reject(new UnexpectedResponseError('x')), 1],
  ['no cookie', async () => ({ ...session('t'), cookie: null }), 0],
  ['no token', async () => ({ ...session('t'), token: undefined }), 0],
  ['no lists', async () => ({ token: 't', cookie: 'c' }), 1],
])('%s signs nobody in', async (_, answer, reports) => {
  auth.logInWithCredentials.mockImplementation(answer);
  await email('a@b.example');
  expect(state()).toMatchObject({ accessToken: null, isAuthenticated: false, loginError: 'email_sign_in' });
  expect(isLoading()).toBe(false);
  expect(logError).toHaveBeenCalledTimes(reports);
});

test('a report tells the kind of failure, never the answer', async () => {
  // The address sits in both the text and the url, the two places from which it could slip into a
  // report. The expected properties are compared whole, so any further one with a value would fail
  // the test.
  const response = { ok: true, status: 500, headers: {}, setCookie: '', text: 'a@b.example', url: '?email=a' } as const;
  auth.logInWithCredentials.mockRejectedValue(new UnexpectedResponseError('x', { response }));
  await email('a@b.example');
  const told = { class: 'UnexpectedResponseError', code: 'unexpectedResponse', status: 500 };
  expect(logError).toHaveBeenCalledWith(expect.any(Error), told);
});

test('each of Google’s tokens is tried once, until one is taken', async () => {
  google.signIn.mockResolvedValue({ type: 'success', data: { idToken: 'id' } });
  google.getTokens.mockResolvedValue({ accessToken: 'access', idToken: 'id' });
  // The access token is refused and the id token taken. Google hands out the id token twice, from
  // the sheet and from getTokens, yet it may be sent only once; the refusal on the way is no
  // failure to report.
  auth.loginWithSocial.mockRejectedValueOnce(new CredentialsError()).mockResolvedValueOnce(session('t'));
  await state().doSignIn('google', {});
  expect(auth.loginWithSocial.mock.calls).toEqual([
    ['google_token', 'access'],
    ['google_token', 'id'],
  ]);
  expect(state().accessToken).toBe('t');
  expect(logError).not.toHaveBeenCalled();
});

/**
 * Returns a function, so that the rejection comes into being only when the sheet is opened and not
 * while the table is built.
 */
const failure = (code: string) => () => Promise.reject(Object.assign(new Error(code), { code }));
test.each([
  ['closed', async () => ({ type: 'cancelled' }), undefined],
  ['closed, told as a failure', failure('C'), undefined],
  ['closed, told by an older system', failure('-1'), undefined],
  ['gone without a word', async () => null, undefined],
  ['without any token', async () => ({ type: 'success' }), 'google'],
  ['broken', failure('N'), 'google'],
])('a Google sheet %s', async (_, answer, loginError) => {
  google.signIn.mockImplementation(answer);
  // An empty string and null both have to count as no token, or the case without any token would
  // send one of them to the service.
  google.getTokens.mockResolvedValue({ accessToken: '', idToken: null });
  await state().doSignIn('google', {});
  expect(state()).toMatchObject({ loginError, isAuthenticated: false });
  expect(isLoading()).toBe(false);
  expect(logError).toHaveBeenCalledTimes(loginError ? 1 : 0);
});

test('a new account signs in at once; one that can’t is told so', async () => {
  // The answer to the sign-up holds no session, so the token expected below can only come from the
  // sign-in that follows it.
  auth.signUpWithCredentials.mockResolvedValue({});
  auth.logInWithCredentials.mockResolvedValue(session('t'));
  const payload = { email: 'a@b.example', password: 'secret-word', firstName: 'A', lastName: 'B' };
  await state().doSignUp('email', payload);
  expect(state().accessToken).toBe('t');
  auth.signUpWithCredentials.mockRejectedValue(new UnexpectedResponseError('x'));
  await state().doSignUp('email', payload);
  expect(state().loginError).toBe('email_sign_up');
});

test.each([
  ['the sign-in failed', () => auth.logInWithCredentials.mockRejectedValueOnce(new UnexpectedResponseError('x'))],
  ['the answer was lost', () => auth.signUpWithCredentials.mockReset().mockRejectedValueOnce(new Error('late'))],
])('a new account is signed in by the next try where %s', async (_, goWrong) => {
  const taken = new ValidationError('', { messages: { email: ['taken'] } });
  auth.signUpWithCredentials.mockReset().mockResolvedValueOnce({});
  auth.logInWithCredentials.mockReset();
  // One-time answers are used up before the lasting ones set below. So the first try meets the
  // failure; the second is told that the address is taken, signs in with the same password and
  // gets its session.
  goWrong();
  auth.signUpWithCredentials.mockRejectedValue(taken);
  auth.logInWithCredentials.mockResolvedValue(session('t'));
  const signUp = () => state().doSignUp('email', { email: 'new@b.example', password: 'secret-word', firstName: 'A' });
  await signUp();
  expect(state().loginError).toBe('email_sign_up');
  await signUp();
  expect(state()).toMatchObject({ accessToken: 't', loginError: false });

  // The address of somebody else.
  state().clearUserData();
  // The address is still taken, but now the password doesn't fit it. The user was signing up, so
  // the error has to be that of the sign-up and not of the sign-in tried behind it.
  auth.logInWithCredentials.mockRejectedValue(new CredentialsError());
  await signUp();
  expect(state()).toMatchObject({ isAuthenticated: false, loginError: 'email_sign_up' });
});

test('missing names need a session', async () => {
  await state().doCompleteSocialSignUp({ firstName: ' A ', lastName: 'B', socialNetwork: 'google' });
  // The names arrive trimmed, and undefined stands where a session would be. The mock itself
  // doesn't fail, so the error expected next comes from the flow.
  expect(auth.updateAccount).toHaveBeenCalledWith({ firstName: 'A', lastName: 'B' }, undefined);
  expect(state().loginError).toBe('social_name_update');
});
