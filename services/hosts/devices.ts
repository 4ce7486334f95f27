/*
 * Serves the app's own API: talks, search, sign-in, the profile with its lists, and marketing
 * content. Signing in opens a session that yields a token and a cookie; the token comes back in
 * the x-access-token header and leads to the account here, while the auth and graphql hosts go by
 * the cookie. Activity posts change the account's lists in place, and profileOf turns the same
 * lists into the next profile answer. Routes with an account id in their path go through
 * ownAccount first.
 */
import { json, refuse, route, type ServiceRequest } from '../http/service';
import { type Account, hasOldSession, SIGNATURE } from '../world/accounts';
import type { World } from '../world/world';
import { searchDocument } from './devicesSearch';
import { talkAnswer } from './devicesTalk';

const signedIn = ({ headers }: ServiceRequest, { accounts }: World) => accounts.byToken(headers['x-access-token']);

/** Only someone signed in may act on an account, and only on their own. */
function ownAccount(request: ServiceRequest, world: World): Account | undefined {
  const account = signedIn(request, world);
  // The id in the path is text and the account's is a number, so they are compared as text. Being
  // signed out and asking for someone else's account both give undefined, which the callers answer
  // with 403.
  return account && String(account.id) === request.params.id ? account : undefined;
}

/**
 * Accounts keep talk ids as text, but the profile gives numbers: '42' becomes { id: 42, type: 't'
 * }.
 */
const talks = (ids: readonly string[]) => ids.map((id) => ({ id: Number(id), type: 't' }));

/**
 * Shared by the profile route and the sign-in answer, so both have the same shape. Podcast
 * activities come out in the order of the account's map, the one heard last at the end.
 */
export function profileOf(account: Account) {
  return {
    id: account.id,
    userVykIdInt: account.id,
    userVykId: String(account.id),
    email: account.email,
    first_name: account.firstName,
    last_name: account.lastName,
    favorites: talks(account.favorites),
    queue: talks(account.queue),
    watched: talks(account.watched.map((each) => each.id)),
    podcast_activities: [...account.podcasts].map(([id, progress]) => ({ id, progress })),
  };
}

interface Operation {
  readonly op: string;
  readonly id: string | number;
  readonly progress?: number;
}

/**
 * Anything but an array counts as no operations, so a list left out of an activity stays as it
 * was. The entries themselves are not checked.
 */
const operations = (value: unknown) => (Array.isArray(value) ? (value as readonly Operation[]) : []);

/**
 * Each id is taken out first and put back only for 'add', so every other op removes it. Adding an
 * id again moves it to the end: ['1', '2'] with an add of 1 becomes ['2', '1'].
 */
function applyTo(list: readonly string[], changes: unknown): string[] {
  const result = new Set(list);
  for (const { op, id } of operations(changes)) {
    result.delete(String(id));
    if (op === 'add') result.add(String(id));
  }
  return [...result];
}

function applyActivity(account: Account, activity: Readonly<Record<string, unknown>>): void {
  account.favorites = applyTo(account.favorites, activity.favorited);
  account.queue = applyTo(account.queue, activity.queued);
  for (const { op, id } of operations(activity.watched)) {
    const others = account.watched.filter((each) => each.id !== String(id));
    // Watched talks run the other way from favorites and queue: the newest stands first. Watching
    // one again moves it to the front with a new time.
    account.watched = op === 'add' ? [{ id: String(id), at: Date.now() }, ...others] : others;
  }
  for (const { id, progress = 0 } of operations(activity.podcast_activities)) {
    // Setting a key that a Map already has keeps its old place, so it must be deleted first.
    account.podcasts.delete(String(id)); // the one heard last comes last
    account.podcasts.set(String(id), progress);
  }
}

/** Whoever signs in: by password, or by what the sheet of Google or Apple gave, `google:<email>` or `apple:<email>`. */
function whoSignsIn({ json: body }: ServiceRequest, { accounts }: World): Account | undefined {
  const social = /^(?:google|apple):(.+@.+)$/.exec(String(body.google_token ?? body.apple_token ?? ''));
  // The first social sign-in creates the account, without a password.
  if (social?.[1]) return accounts.byEmail(social[1]) ?? accounts.create({ email: social[1] });
  const account = accounts.byEmail(String(body.email ?? ''));
  // An account without a password must be ruled out first: its undefined would equal the undefined
  // of a body that sends none.
  return account?.password !== undefined && account.password === body.password ? account : undefined;
}

export const devices = [
  route('GET', '/api/v2/videos/:talk/react_native_v2.json', ({ params }, { catalogue }) => {
    const talk = catalogue.talk(params.talk ?? '');
    return talk && json(talkAnswer(talk, catalogue));
  }),
  route('GET', '/api/v1/videos/:talk/viewcount/react_native_v1.json', ({ params }, { catalogue }) => {
    const talk = catalogue.talk(params.talk ?? '');
    return talk && json({ value: catalogue.facts(talk.id).views });
  }),
  route('GET', '/api/v2/search', ({ query }, { catalogue }) =>
    json(searchDocument(catalogue, query.get('q') ?? '', Number(query.get('limit') ?? 10))),
  ),

  route('GET', '/api/v1/profile/react_native_v1.json', (request, world) => {
    const account = signedIn(request, world);
    return account ? json(profileOf(account)) : refuse(401, 'not signed in');
  }),
  route('POST', '/api/v3/activity/react_native_v1.json', (request, world) => {
    const account = signedIn(request, world);
    if (!account) return refuse(401, 'not signed in');
    applyActivity(account, request.json);
    return json({ ok: true });
  }),

  route('POST', '/api/v1/users/authorize/react_native_v1.json', (request, world) => {
    const account = whoSignsIn(request, world);
    if (!account || account.isDeactivated) return refuse(401, 'wrong e-mail or password');
    // The profile travels with the token, so the app needs no second request. The signature cookie
    // is left out for accounts with an old session; graphql looks for it before it reads the
    // session cookie and otherwise answers as for a guest.
    const { token, cookie } = world.accounts.openSession(account);
    return json(
      { token, ...profileOf(account) },
      {
        setCookies: [
          `_vyk_session=${cookie}; Path=/; Expires=Fri, 31 Dec 2100 23:59:59 GMT; HttpOnly; Secure`,
          `_vyk_user_id=${account.id}; Path=/; Secure`,
          ...(hasOldSession(account) ? [] : [`${SIGNATURE}=${cookie}; Path=/; HttpOnly; Secure`]),
        ],
      },
    );
  }),
  route('POST', '/api/v1/users/session/new/react_native_v1.json', () =>
    json({ session: crypto.randomUUID(), state: crypto.randomUUID() }),
  ),
  route('GET', '/api/v1/users/:id/deactivated/react_native_v1.json', (request, world) => {
    const account = ownAccount(request, world);
    return account ? json({ deactivated: false }) : refuse(403, 'not your account');
  }),
  route('POST', '/api/v1/users/:id/deactivate/react_native_v1.json', (request, world) => {
    const account = ownAccount(request, world);
    if (!account) return refuse(403, 'not your account');
    // From now on signing in is refused, and the status check on the auth host answers as if the
    // address were unknown.
    account.isDeactivated = true;
    return json({ ok: true });
  }),

  route('GET', '/api/v1/sailthru/get_vars', ({ query }, { accounts }) => {
    const account = accounts.byEmail(query.get('email') ?? '');
    return account ? json({ keys: { cookie: marketingCookie(account) } }) : refuse(404, 'unknown address');
  }),
  route('GET', '/api/v1/sailthru/get_personalized_content', ({ query }, world) => {
    const account = world.accounts.all().find((each) => marketingCookie(each) === query.get('sailthru_cookie'));
    // Everyone gets a mix of their own: each third talk, from a place of their own.
    const talksForThem = world.catalogue
      .talks()
      .filter((talk, index) => talk.url && index % 3 === (account?.id ?? 0) % 3);
    // At most twelve talks, with the time turned from milliseconds into whole seconds.
    return json(
      talksForThem.slice(0, 12).map((talk) => ({
        url: `https://www.vyk.example/talks/${talk.slug}`,
        date: Math.floor(talk.published_timestamp / 1000),
      })),
    );
  }),
  route('DELETE', '/api/v1/sailthru/delete_user/:id/react_native_v1.json', (request, world) => {
    const account = ownAccount(request, world);
    if (!account) return refuse(403, 'not your account');
    world.marketing.delete(account.email);
    return json({ ok: true });
  }),
];

/**
 * Stands below the routes that use it, which works because their handlers run only after the
 * module has loaded.
 */
const marketingCookie = (account: Account) => `marketing-${account.id}`;
