/*
 * Checks the auth client from its calls down to the requests it sends, with `http` replaced by a
 * mock. A test sets `service.answers` by path, calls an operation, then compares the recorded
 * requests, the result or the error. The mock's state and the configuration outlive a single test,
 * so `beforeEach` resets both. Paths without an answer succeed with a form token, which lets form
 * pages work without being set up.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import type { HttpAnswer, HttpFailure, HttpRequest } from '@/platform/http/types';

type Answer = Partial<HttpAnswer> & { readonly json?: unknown };
/**
 * `vi.mock` is moved above the imports, so what its factory uses has to be hoisted too.
 */
const service = vi.hoisted(() => ({
  requests: [] as HttpRequest[],
  /** By the path without its query; form pages answer by themselves. */
  answers: {} as Record<string, unknown>,
}));
vi.mock('@/platform/http', () => ({
  http: {
    async request(request: HttpRequest): Promise<HttpAnswer | HttpFailure> {
      service.requests.push(request);
      // Cuts off host and query, so a sign-up sent to `/users.json?cp=0` is looked up as
      // `/users.json`.
      const path = request.url.replace(/^https:\/\/[^/]+|\?.*$/g, '');
      const answer = service.answers[path] as Answer | HttpFailure | undefined;
      if (answer && 'reason' in answer) return answer;
      // The default applies to undefined only, so `json: null` really answers null. The plus in
      // the token shows whether the client escapes it.
      const { json = { authenticity_token: 't+1' }, ...rest } = (answer ?? {}) as Answer;
      const text = JSON.stringify(json);
      // `rest` comes last, so a test's own `text` replaces the JSON and can be something that
      // doesn't parse.
      return { ok: true, status: 200, headers: {}, setCookie: '', url: request.url, text, ...rest };
    },
  },
}));

import { AUTH_SERVICE } from '@/data/services/endpoints';
import {
  createPasswordResetRequest,
  logInWithCredentials,
  lookUp,
  signUpWithCredentials,
  updateAccount,
} from './client';
import { getConfig, resetConfig, setConfig } from './config';
import {
  CredentialsError,
  InvalidJsonError,
  NoSessionError,
  NoSignupError,
  UnexpectedResponseError,
  ValidationError,
  WebApiError,
} from './errors';
import { getAccount, TransportError } from './requests';
import { parseSetCookieHeader } from './setCookie';

const AUTHORIZE = '/api/v1/users/authorize/react_native_v1.json';
const ACCOUNT = { vyk_user_id: '7', email: 'a@b.example', flags: { password_set: 1 } };
const sent = () => service.requests.map(({ method = 'GET', url }) => `${method} ${url.replace(/^https:\/\//, '')}`);
const lastBody = () => service.requests.at(-1)?.body;

beforeEach(() => {
  service.requests = [];
  service.answers = {};
  resetConfig();
  setConfig({ ...AUTH_SERVICE, context: undefined });
});

// Commas part cookies, yet they also occur in dates and values. Only one that a new `name=`
// follows starts the next cookie, so `_x.y=a,b` stays whole.
test.each([
  [undefined, null],
  ['', null],
  ['nothing here', null],
  ['a=1; Path=/, b=2; Expires=Thu, 01 Jan 1970 00:00:01 GMT; Secure', 'a=1; b=2'],
  ['_x.y=a,b; HttpOnly,c=', '_x.y=a,b; c='],
])('the cookies of %o', (header, cookie) => {
  expect(parseSetCookieHeader(header)).toBe(cookie);
});

test('requests carry what was typed, and a form its own fresh token', async () => {
  service.answers = { '/users/status.json': { json: {} }, '/users.json': { json: ACCOUNT } };
  expect(await lookUp('a b+c@d.example')).toEqual({
    email: 'a b+c@d.example',
    hasAccount: false,
    hasPassword: false,
    hasGoogle: false,
  });
  expect(sent()).toEqual([
    'GET auth.vyk.example/users/new.json?cp=0',
    'GET auth.vyk.example/users/status.json?cp=0&authenticity_token=t%2B1&email=a%20b%2Bc%40d.example',
  ]);

  // Cleared so that the list shows a second visit to the form page: the token of the lookup isn't
  // used again.
  service.requests = [];
  await signUpWithCredentials({ email: 'a@b.example', password: 'p w&+', firstName: 'Zoë' });
  const back = encodeURIComponent(AUTH_SERVICE.emailReturnUrl());
  expect(sent()).toEqual([
    'GET auth.vyk.example/users/new.json?cp=0',
    `POST auth.vyk.example/users.json?cp=0&email=1&referer=${back}`,
  ]);
  // Field names keep their brackets while values are escaped, and an absent last name is sent
  // empty.
  expect(lastBody()).toEqual({
    text: 'authenticity_token=t%2B1&user[first_name]=Zo%C3%AB&user[last_name]=&user[email]=a%40b.example&user[password]=p%20w%26%2B',
    contentType: 'application/x-www-form-urlencoded',
  });

  service.answers = { '/v2/account.json': { json: ACCOUNT } };
  await updateAccount({ firstName: 'Z' }, 's=1');
  expect(service.requests.at(-1)).toMatchObject({ headers: { Cookie: 's=1' }, cookies: false });
  expect(lastBody()).toMatchObject({ text: 'user[first_name]=Z&_method=put' });
});

test('a context goes along with every request; an invalid one is refused alone', async () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  setConfig({ context: 'vyk.app/x@www' });
  // The bad context is dropped with one warning, but the base URL beside it counts, as the
  // requests below show.
  setConfig({ context: 'Bad Context', authBaseUrl: 'https://other.example' });
  expect([getConfig('context'), warn.mock.calls.length]).toEqual(['vyk.app/x@www', 1]);
  await createPasswordResetRequest('a@b.example');
  expect(sent()).toEqual([
    'GET other.example/account/password/new.json?context=vyk.app%2Fx%40www',
    'POST other.example/account/password.json?context=vyk.app%2Fx%40www',
  ]);
});

test('a sign-in answers the record with the session, whose cookie stays out of the device’s own store', async () => {
  const setCookie = 's=1; Expires=Fri, 31 Dec 2100 23:59:59 GMT, u=7; Path=/';
  service.answers = { [AUTHORIZE]: { json: { token: 't', id: 7 }, setCookie } };
  expect(await logInWithCredentials('a@b.example', 'pw')).toEqual({ token: 't', id: 7, cookie: 's=1; u=7' });
  // One request means that the devices branch of `logInWithCredentials` ran; the other would first
  // ask for the account in `logOut`.
  expect(service.requests).toHaveLength(1);
  expect(service.requests[0]?.cookies).toBeFalsy();
  expect(lastBody()).toEqual({ json: { email: 'a@b.example', password: 'pw', rememberMe: true } });
});

describe('failures', () => {
  const signIn = () => logInWithCredentials('a', 'b');
  const signUp = () => signUpWithCredentials({ email: 'a' });
  // Without an argument `errors` is undefined and `JSON.stringify` leaves it out, which gives the
  // case with no errors at all.
  const refusal = (errors?: unknown) => ({ '/users.json': { status: 422, json: { errors } } });
  // A 401 decides before the body is parsed, so HTML with it is a wrong password, while HTML with
  // a 200 is invalid JSON. In the robot case the captcha message outranks the field error beside
  // it.
  test.each([
    ['a wrong password', signIn, { [AUTHORIZE]: { status: 401, text: '<html>' } }, CredentialsError, 'incorrect'],
    ['a broken service', signIn, { [AUTHORIZE]: { status: 500 } }, UnexpectedResponseError, '(500)'],
    ['no JSON', signIn, { [AUTHORIZE]: { text: '<html>' } }, InvalidJsonError, 'invalid JSON'],
    ['no answer', signIn, { [AUTHORIZE]: { ok: false, reason: 'timeout', message: 'late' } }, TransportError, 'late'],
    ['an empty lookup', () => lookUp('a'), { '/users/status.json': { json: null } }, InvalidJsonError, 'invalid JSON'],
    ['a robot', signUp, refusal({ recaptcha_message: 'x', email: ['y'] }), NoSignupError, 'at auth.vyk.example.'],
    ['an address in use', signUp, refusal({ email: ['taken'] }), ValidationError, 'validation'],
    ['no reason', signUp, refusal({}), UnexpectedResponseError, 'unknown reason'],
    ['no errors at all', signUp, refusal(), UnexpectedResponseError, 'unknown reason'],
  ])('%s', async (_, operation, answers, type, message) => {
    service.answers = answers;
    // Turns the rejection into a value. An operation that succeeds gives undefined and fails the
    // type check instead of passing unseen.
    const failure = await operation().then(
      () => undefined,
      (error: unknown) => error,
    );
    expect(failure).toBeInstanceOf(type);
    expect(String(failure)).toContain(message);
  });

  test('carry what the service says of each field', async () => {
    service.answers = refusal({ first_name: ["can't be blank"] });
    await expect(signUp()).rejects.toMatchObject({
      type: 'authError',
      details: 'badSignup',
      messages: { firstName: ["can't be blank"] },
    });
    expect(new WebApiError('').message).toBe('[VYK Auth WebAPI] An error occurred');
  });

  // An account whose id is 0 is logged out before the error reaches the caller, while a null
  // answer is followed by no further request.
  test.each([
    [{ vyk_user_id: 0 }, ['/v2/account.json', '/session/logout']],
    [null, ['/v2/account.json']],
  ])('an account answer of %o leaves no half session open', async (json, paths) => {
    service.answers = { '/v2/account.json': { json } };
    await expect(getAccount()).rejects.toBeInstanceOf(NoSessionError);
    expect(sent()).toEqual(paths.map((path) => `GET auth.vyk.example${path}`));
  });
});
