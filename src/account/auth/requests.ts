/** One operation for each request to the auth service, and the readers of its answers. */
import { http } from '@/platform/http';
import type { HttpAnswer, HttpFailure, HttpRequest } from '@/platform/http/types';
import { getConfig } from './config';
import {
  CredentialsError,
  InvalidJsonError,
  NoSessionError,
  NoSignupError,
  SessionNotDestroyedError,
  UnexpectedResponseError,
  ValidationError,
} from './errors';
import { parseSetCookieHeader } from './setCookie';

/**
 * A default only: send() spreads the request after it, so a `timeoutMs` in the request wins.
 */
const TIMEOUT_MS = 15_000; // the service may be slow while it sends an e-mail
const AUTHORIZE_PATH = '/api/v1/users/authorize/react_native_v1.json';
const LOGOUT_PATH = '/session/logout';
const ACCOUNT_PATH = '/v2/account.json';

export interface AccountDetails {
  readonly id: number;
  readonly email: string;
  readonly firstName: string;
  readonly lastName: string;
  readonly avatarUrl: string;
  readonly isEmailVerified: boolean;
  readonly isPasswordSet: boolean;
}

/**
 * `hasGoogle` is fixed to false, since getLookup() reads nothing about it from the answer.
 */
export interface LookupResult {
  readonly email: string;
  readonly hasAccount: boolean;
  readonly hasPassword: boolean;
  readonly hasGoogle: false;
}

type JsonRecord = Readonly<Record<string, unknown>>;

/** The user's record with the session: `token`, and `cookie` as it is to be sent. */
export interface AuthorizeResult extends JsonRecord {
  readonly token?: string;
  readonly cookie: string | null;
}

export interface SignUpDetails {
  readonly email?: string;
  readonly password?: string;
  readonly firstName?: string;
  readonly lastName?: string;
  /** Where the link in the confirming e-mail leads. */
  readonly returnTo?: string;
}

export type AccountChanges = Pick<SignUpDetails, 'password' | 'firstName' | 'lastName'>;

/** No answer came; what the HTTP layer knows of it. */
export class TransportError extends Error {
  override readonly name = 'TransportError';
  readonly reason: HttpFailure['reason'];

  constructor({ message, reason }: HttpFailure) {
    super(message);
    this.reason = reason;
  }
}

/**
 * `ok` tells only that an answer came, whatever its status: a 401 or 422 returns normally from
 * here, and the check functions below judge it. Callers thus see a TransportError for silence and
 * the classes of ./errors for a refusal.
 */
async function send(request: HttpRequest): Promise<HttpAnswer> {
  const answer = await http.request({ timeoutMs: TIMEOUT_MS, ...request });
  if (!answer.ok) throw new TransportError(answer);
  return answer;
}

/**
 * The path may already hold a query: with the context "vyk.app/talks@www", "/session/new.json"
 * gains "?context=vyk.app%2Ftalks%40www", while "/users/new.json?cp=0" gains the same with "&".
 */
function withContext(path: string): string {
  const context = getConfig('context');
  if (!context) return path;
  return `${path}${path.includes('?') ? '&' : '?'}context=${encodeURIComponent(context)}`;
}

/** Form pages and accounts; the cookies of the host tie a form's page to its post. */
const sendToAuth = (path: string, options: Omit<HttpRequest, 'url'> = {}): Promise<HttpAnswer> =>
  send({ cookies: true, isUncached: true, ...options, url: getConfig('authBaseUrl') + withContext(path) });

/** Signs in. The session is the caller's to keep, so no cookie goes into the device's own store. */
const sendToDevices = (json: JsonRecord): Promise<HttpAnswer> =>
  send({ url: getConfig('devicesBaseUrl') + withContext(AUTHORIZE_PATH), method: 'POST', body: { json } });

/** The names stand as they are: the service reads the brackets in them. */
function form(fields: readonly (readonly [name: string, value: string | undefined])[]): HttpRequest['body'] {
  // Only values are encoded: ['user[password]', 'a&b'] becomes "user[password]=a%26b". A value
  // left undefined is sent as an empty one, so a caller that wants a field left out must filter it
  // first.
  const text = fields.map(([name, value = '']) => `${name}=${encodeURIComponent(value)}`).join('&');
  return { text, contentType: 'application/x-www-form-urlencoded' };
}

/**
 * Gives the same answer back, so that checks can be nested around a request. The innermost runs
 * first, and a more specific check must come before this one, which turns every status outside 200
 * to 299 into the same error.
 */
export function checkResponseStatus(response: HttpAnswer): HttpAnswer {
  const { status } = response;
  if (status >= 200 && status < 300) return response;
  const message = `An unexpected response (${status}) was received from the VYK Auth service.`;
  throw new UnexpectedResponseError(message, { response });
}

const invalidJson = (response: HttpAnswer) =>
  new InvalidJsonError('An invalid JSON response was received from the VYK Auth service.', { response });

/**
 * An empty body fails here as well, but a bare `null` or a number is valid JSON and passes;
 * readRecord() is for callers that need fields.
 */
export function convertResponseToJson(response: HttpAnswer): unknown {
  try {
    return JSON.parse(response.text);
  } catch {
    throw invalidJson(response);
  }
}

/**
 * Arrays pass too. The null test is needed because typeof null is also 'object', and reading a
 * field of it would throw.
 */
const isRecord = (value: unknown): value is JsonRecord => typeof value === 'object' && value !== null;

function readRecord(response: HttpAnswer): JsonRecord {
  const body = convertResponseToJson(response);
  if (!isRecord(body)) throw invalidJson(response);
  return body;
}

/**
 * Has to run before checkResponseStatus(), which would report a 401 as an unexpected response
 * instead of wrong credentials.
 */
export function checkCredentialsResponse(response: HttpAnswer): HttpAnswer {
  if (response.status === 401) throw new CredentialsError('The username or password is incorrect.');
  return response;
}

/**
 * Anything but a 422 passes through untouched, left to the status check in
 * extractAccountDetails(). A 422 never returns: it ends in one of the errors below, or in
 * InvalidJsonError if its body is no record.
 */
export function checkSignUpResponse(response: HttpAnswer): HttpAnswer {
  if (response.status !== 422) return response;
  const { errors } = readRecord(response);
  const { recaptcha_message, email, password, first_name, last_name } = isRecord(errors) ? errors : {};
  // Comes before the field messages: when a RECAPTCHA is demanded, correcting the fields would not
  // help.
  if (recaptcha_message) {
    const host = getConfig('authBaseUrl').replace('https://', '');
    throw new NoSignupError(`RECAPTCHA is required by the VYK Auth service. The user must sign up at ${host}.`);
  }
  // Renamed to the keys of ValidationMessages. One message that isn't empty is enough for a
  // ValidationError; with none, or without `errors` at all, the reason counts as unknown.
  const messages = { email, password, firstName: first_name, lastName: last_name };
  if (Object.values(messages).some(Boolean)) throw new ValidationError('User input failed validation.', { messages });
  throw new UnexpectedResponseError('User signup failed for an unknown reason.', { response });
}

/**
 * Missing and null values become '' rather than the words "undefined" and "null".
 */
const text = (value: unknown) => (value ? String(value) : '');
/**
 * Gives undefined for anything that has no fields, so nested calls can walk down a path such as
 * images, avatar, url without a test at each step.
 */
const member = (value: unknown, name: string) => (isRecord(value) ? value[name] : undefined);

export async function extractAccountDetails(response: HttpAnswer): Promise<AccountDetails> {
  const body = convertResponseToJson(checkResponseStatus(response));
  // The id decides whether somebody is signed in. 42 and "42" both give 42; 0, "" and "abc" fail
  // the comparison. The typeof test keeps out `true`, which Number() would turn into 1.
  const id = member(body, 'vyk_user_id');
  if ((typeof id === 'number' || typeof id === 'string') && Number(id) > 0) {
    return {
      id: Number(id),
      email: text(member(body, 'email')),
      firstName: text(member(body, 'first_name')),
      lastName: text(member(body, 'last_name')),
      avatarUrl: text(member(member(member(body, 'images'), 'avatar'), 'url')),
      isEmailVerified: Boolean(member(member(body, 'flags'), 'email_verified')),
      isPasswordSet: Boolean(member(member(body, 'flags'), 'password_set')),
    };
  }
  // An answer with content but no user may have left a session behind, so it is ended before the
  // error goes out. A body of `null` skips that.
  if (body) await endHalfSession();
  throw new NoSessionError('Authentication failed: the user is not signed in.');
}

/**
 * `cookie` is spread last, so a field of that name in the body can't replace the one from the
 * headers. "a=1; Path=/, b=2" is kept as "a=1; b=2"; without cookies it is null.
 */
export function extractCookieAndConvertToJson(response: HttpAnswer): AuthorizeResult {
  const cookie = parseSetCookieHeader(response.setCookie);
  return { ...readRecord(response), cookie };
}

const readAuthorization = (response: HttpAnswer): AuthorizeResult =>
  extractCookieAndConvertToJson(checkResponseStatus(checkCredentialsResponse(response)));

/** A session that the service has begun without a signed-in user must not stay open. */
async function endHalfSession(): Promise<void> {
  // A failure is swallowed because both callers are about to throw an error of their own, which
  // must not be replaced by this one.
  await sendToAuth(LOGOUT_PATH).catch(() => {});
}

/** Good for one post, together with the cookie that came with it. */
export async function getAuthenticityToken(path: string): Promise<string> {
  // The status goes first, so that an error page in HTML is reported by its status and not as
  // invalid JSON.
  const page = readRecord(checkResponseStatus(await sendToAuth(path)));
  return String(page.authenticity_token);
}
export const getNewUsersAuthenticityToken = () => getAuthenticityToken('/users/new.json?cp=0');
export const getNewSessionAuthenticityToken = () => getAuthenticityToken('/session/new.json');

/**
 * The mere presence of `password_set` means that the account exists; its value tells whether it
 * has a password. {"password_set": false} is thus an account without one, and {} is no account.
 */
export async function getLookup(email: string): Promise<LookupResult> {
  const token = await getNewUsersAuthenticityToken();
  const query = `authenticity_token=${encodeURIComponent(token)}&email=${encodeURIComponent(email)}`;
  const status = readRecord(checkResponseStatus(await sendToAuth(`/users/status.json?cp=0&${query}`)));
  return { email, hasAccount: 'password_set' in status, hasPassword: Boolean(status.password_set), hasGoogle: false };
}

/**
 * The token is fetched while the form is being built, hence before the post that it belongs to. A
 * user is returned only if the answer also carries a valid id.
 */
export async function sendCredentials(email: string, password: string, rememberMe = true): Promise<AccountDetails> {
  const body = form([
    ['authenticity_token', await getNewSessionAuthenticityToken()],
    ['user[email]', email],
    ['user[password]', password],
    ['user[remember_me]', rememberMe ? '1' : ''],
  ]);
  const response = await sendToAuth('/session.json', { method: 'POST', body });
  return extractAccountDetails(checkCredentialsResponse(response));
}

export async function sendCredentialsDevices(
  email: string,
  password: string,
  rememberMe = true,
): Promise<AuthorizeResult> {
  return readAuthorization(await sendToDevices({ email, password, rememberMe }));
}

/** Signs in with what the sheet of Google or Apple gave. */
export async function sendToken(field: string, token: string, extras: JsonRecord = {}): Promise<AuthorizeResult> {
  // `field` becomes the key of the token in the JSON. The extras are spread after it, so one of
  // the same name would win.
  return readAuthorization(await sendToDevices({ [field]: token, ...extras }));
}

export async function sendSignUp(details: SignUpDetails): Promise<AccountDetails> {
  const body = form([
    ['authenticity_token', await getNewUsersAuthenticityToken()],
    ['user[first_name]', details.firstName],
    ['user[last_name]', details.lastName],
    ['user[email]', details.email],
    ['user[password]', details.password],
  ]);
  // Encoded as a whole, because the address may have a query of its own whose "&" would otherwise
  // end the parameter.
  const referer = details.returnTo ? `&referer=${encodeURIComponent(details.returnTo)}` : '';
  const response = await sendToAuth(`/users.json?cp=0&email=1${referer}`, { method: 'POST', body });
  return extractAccountDetails(checkSignUpResponse(response));
}

/** With a cookie the request speaks for that session, else for the one of the device's cookie store. */
export async function sendAccountUpdate(changes: AccountChanges, cookie?: string): Promise<AccountDetails> {
  // `_method` always has a value, so it survives the filter below: { firstName: 'Ann' } goes out
  // as "user[first_name]=Ann&_method=put". An empty string is sent too; only undefined leaves a
  // field out.
  const fields = [
    ['user[password]', changes.password],
    ['user[first_name]', changes.firstName],
    ['user[last_name]', changes.lastName],
    ['_method', 'put'],
  ] as const;
  // `cookies: false` overrides the default of sendToAuth(), so that the device's own cookies don't
  // mix with the header given here. An empty cookie string counts as none.
  const response = await sendToAuth(ACCOUNT_PATH, {
    method: 'POST',
    body: form(fields.filter(([, value]) => value !== undefined)),
    ...(cookie && { headers: { Cookie: cookie }, cookies: false }),
  });
  return extractAccountDetails(checkSignUpResponse(response));
}

/**
 * `page` is the form whose token and cookie admit the post to `path`. True means no more than a
 * status in the 200s.
 */
async function postAddress(page: string, path: string, email: string): Promise<true> {
  const body = form([
    ['authenticity_token', await getAuthenticityToken(page)],
    ['user[email]', email],
  ]);
  checkResponseStatus(await sendToAuth(path, { method: 'POST', body }));
  return true;
}
export const sendPasswordResetRequestCreation = (email: string) =>
  postAddress('/account/password/new.json', '/account/password.json', email);
export const sendVerificationRequestCreation = (email: string) =>
  postAddress('/account/confirmation/new.json', '/account/confirmation.json', email);

export const getAccount = async (): Promise<AccountDetails> => extractAccountDetails(await sendToAuth(ACCOUNT_PATH));

/**
 * The answer to the log-out isn't examined; the proof is that the account can no longer be read
 * afterwards. If the log-out gets no answer at all, its TransportError goes to the caller and
 * nothing is checked.
 */
export async function sendSessionDestroy(): Promise<true> {
  await sendToAuth(LOGOUT_PATH);
  const isOpen = await getAccount().then(
    () => true,
    () => false,
  );
  if (isOpen) throw new SessionNotDestroyedError('Log out failed: the authentication session is still open.');
  return true;
}

/**
 * The URL is complete and is used as it stands, without base or context. A bad status also ends
 * the session at the auth service, whereas a TransportError leaves before that step.
 */
export async function applicationCallback(url: string): Promise<true> {
  const response = await send({ url, cookies: true, isUncached: true });
  const { status } = response;
  if (status >= 200 && status < 300) return true;
  await endHalfSession();
  const message = `An unexpected response (${status}) was received from the application callback URL "${url}"`;
  throw new UnexpectedResponseError(message, { response });
}

/** All at once; done when all are. */
export async function applicationCallbacks(urls: readonly string[]): Promise<void> {
  // Promise.all would reject at the first failure while other requests were still running. Here
  // the error waits for them all, and it is the first by order in the list, not by time.
  const results = await Promise.allSettled(urls.map(applicationCallback));
  const failed = results.find((result) => result.status === 'rejected');
  if (failed) throw failed.reason;
}
export const sessionInitCallbacks = () => applicationCallbacks(getConfig('sessionInitUrls'));
