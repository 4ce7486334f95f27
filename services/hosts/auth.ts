/*
 * Answers the account forms, and reads or changes the account that is signed in. A GET of a form
 * page issues a token and sets the visitor cookie; the status check and the form posts bring both
 * back and pass through withToken before their handler runs. The /v2/account.json routes take no
 * token and find the account by the _vyk_session cookie instead. Their changes are written
 * straight into the account object that the lookup returns.
 */
import { type Answer, json, refuse, route, type ServiceRequest } from '../http/service';
import type { Account } from '../world/accounts';
import type { World } from '../world/world';

// Accounts: every form first fetches a page that gives it a token, good for one request with the same cookie.

const VISITOR = '_vyk_auth';

function formPage({ cookies }: ServiceRequest, { formTokens }: World): Answer {
  const { token, session } = formTokens.issue(cookies[VISITOR]);
  return json({ authenticity_token: token }, { setCookies: [`${VISITOR}=${session}; Path=/; HttpOnly; Secure`] });
}

/**
 * The token may come in the query, as with the GET of the status, or in the form body; the query
 * wins. It is used up before the handler runs, so a sign-up answered with 422 has spent its token
 * and needs a new one.
 */
function withToken(handle: (request: ServiceRequest, world: World) => Answer) {
  return (request: ServiceRequest, world: World) => {
    const token = request.query.get('authenticity_token') ?? request.form.get('authenticity_token');
    return world.formTokens.use(token, request.cookies[VISITOR])
      ? handle(request, world)
      : refuse(403, 'the form token was used before or belongs to another visitor');
  };
}

const accountAnswer = (account: Account): Answer =>
  json({
    vyk_user_id: account.id,
    email: account.email,
    first_name: account.firstName,
    last_name: account.lastName,
    images: { avatar: { url: `https://images.vyk.example/speakers/u${account.id}.jpg` } },
    flags: { email_verified: true, password_set: account.password !== undefined },
  });

function signUp({ form }: ServiceRequest, { accounts }: World): Answer {
  // A missing field becomes an empty string, so the checks below treat missing and blank alike.
  // The password is read apart and not trimmed: its spaces count towards the length.
  const value = (name: string) => form.get(`user[${name}]`)?.trim() ?? '';
  const email = value('email');
  const password = form.get('user[password]') ?? '';
  // A check that finds nothing wrong spreads a falsy value, which adds no key. Both e-mail errors
  // use the same key, so the later one replaces the earlier.
  const errors = {
    ...(!/^\S+@\S+\.\S+$/.test(email) && { email: ['is invalid'] }),
    ...(accounts.byEmail(email) && { email: ['has already been taken'] }),
    ...(password.length < 8 && { password: ['is too short (minimum is 8 characters)'] }),
    ...(!value('first_name') && { first_name: ["can't be blank"] }),
  };
  if (Object.keys(errors).length > 0) return json({ errors }, { status: 422 });
  return accountAnswer(
    accounts.create({ email, password, firstName: value('first_name'), lastName: value('last_name') }),
  );
}

const signedIn = ({ cookies }: ServiceRequest, { accounts }: World) => accounts.byCookie(cookies._vyk_session);

export const auth = [
  route('GET', '/users/new.json', formPage),
  route('GET', '/session/new.json', formPage),
  route('GET', '/account/password/new.json', formPage),
  route('GET', '/account/confirmation/new.json', formPage),
  route(
    'GET',
    '/users/status.json',
    withToken(({ query }, { accounts }) => {
      const account = accounts.byEmail(query.get('email') ?? '');
      // An unknown address and a deactivated account get the same empty object.
      return json(account && !account.isDeactivated ? { password_set: account.password !== undefined } : {});
    }),
  ),
  route('POST', '/users.json', withToken(signUp)),
  // The same answer whether or not there is such an account.
  route(
    'POST',
    '/account/password.json',
    withToken(() => json({})),
  ),
  route(
    'POST',
    '/account/confirmation.json',
    withToken(() => json({})),
  ),
  route('GET', '/v2/account.json', (request, world) => {
    const account = signedIn(request, world);
    // Being signed out is an ordinary answer here, null, while the POST below refuses it with 401.
    return account ? accountAnswer(account) : json(null);
  }),
  route('POST', '/v2/account.json', (request, world) => {
    const account = signedIn(request, world);
    if (!account) return refuse(401, 'not signed in');
    const { form } = request;
    // Only a missing field keeps the old value; a name sent empty replaces it.
    account.firstName = form.get('user[first_name]') ?? account.firstName;
    account.lastName = form.get('user[last_name]') ?? account.lastName;
    account.password = form.get('user[password]') ?? account.password;
    return accountAnswer(account);
  }),
  route('GET', '/session/logout', () => json({}, { setCookies: ['_vyk_session=; Path=/; Max-Age=0'] })),
];
