/*
 * Keeps the accounts and their sessions in memory, starting with the samples. Three maps lead to
 * the accounts: by e-mail address, by session token and by session cookie. Accounts enter through
 * `create`, and `openSession` adds a token and a cookie for one; lookups by either then pass
 * through `active`, which hides deactivated accounts. Samples are swapped for fuller copies while
 * the store is built, before a session can hold the first object.
 */
import { randomUUID } from 'node:crypto';
import type { TalkRow } from '../catalogue/types';

export interface Account {
  readonly id: number;
  readonly email: string;
  /** Absent for someone who only ever came through Google or Apple. */
  password?: string;
  firstName: string;
  lastName: string;
  /** Talk ids, the oldest first. */
  favorites: string[];
  queue: string[];
  /** The latest first. */
  watched: { readonly id: string; readonly at: number }[];
  /** Episode id to 0 to 100. */
  readonly podcasts: Map<string, number>;
  isDeactivated: boolean;
  /** Profile variables that the marketing service starts with. */
  readonly marketing: Readonly<Record<string, unknown>>;
}

/**
 * The token and the cookie are separate keys to one account; either finds it alone.
 */
export interface Session {
  readonly token: string;
  readonly cookie: string;
  readonly account: Account;
}

export interface Accounts {
  all(): readonly Account[];
  byEmail(email: string): Account | undefined;
  /** The account's session token, or nothing once it is deactivated. */
  byToken(token: string | undefined): Account | undefined;
  byCookie(cookie: string | undefined): Account | undefined;
  create(details: { email: string; password?: string; firstName?: string; lastName?: string }): Account;
  openSession(account: Account): Session;
}

const DAY = 86_400_000;

/** The accounts to try the app with; the device page lists them. */
export const SAMPLE_ACCOUNTS = [
  {
    email: 'mara@vyk.example',
    password: 'harbour-lights',
    firstName: 'Mara',
    lastName: 'Lindqvist',
    note: 'three topics, saved and liked talks',
    topics: ['supertopic_science', 'supertopic_nature', 'supertopic_technology'],
  },
  {
    email: 'noor@vyk.example',
    password: 'paper-boats',
    firstName: 'Noor',
    lastName: 'Haddad',
    note: 'no topics yet',
    topics: [],
  },
  {
    email: 'ilya@vyk.example',
    password: 'winter-garden',
    firstName: 'Ilya',
    lastName: '',
    note: 'no last name',
    topics: ['supertopic_business'],
  },
  {
    email: 'june@vyk.example',
    password: undefined,
    firstName: 'June',
    lastName: 'Okafor',
    note: 'no password: only through Google',
    topics: ['supertopic_art_and_design', 'supertopic_psychology'],
  },
  {
    email: 'otto@vyk.example',
    password: 'long-evenings',
    firstName: 'Otto',
    lastName: 'Brandt',
    note: 'has watched every talk, over two years',
    topics: ['supertopic_science'],
  },
  {
    email: 'pilar@vyk.example',
    password: 'old-lanterns',
    firstName: 'Pilar',
    lastName: 'Ortega',
    note: 'a session from before the watch history asked for a signature',
    topics: ['supertopic_nature'],
  },
  {
    email: 'sam@vyk.example',
    password: 'lost-pages',
    firstName: 'Sam',
    lastName: 'Reyes',
    note: 'saved a talk that the catalogue lacks, and one that nobody knows',
    topics: ['supertopic_business'],
  },
] as const;

/**
 * The lists are cut from the talk ids in catalogue order. `slice(0, 3)` and `slice(2, 6)` overlap,
 * so the third talk is both a favorite and queued.
 */
type Past = Pick<Account, 'favorites' | 'queue' | 'watched'>;

/** What these have done before; the others begin with nothing. */
const PASTS: Readonly<Record<string, (ids: readonly string[], now: number) => Partial<Past>>> = {
  'mara@vyk.example': (ids, now) => ({
    favorites: ids.slice(0, 3),
    queue: ids.slice(2, 6),
    watched: ids.slice(0, 24).map((id, step) => ({ id, at: now - step * 9 * DAY })),
  }),
  'otto@vyk.example': (ids, now) => ({
    watched: ids.map((id, step) => ({ id, at: now - (step / ids.length) * 730 * DAY })),
  }),
  'pilar@vyk.example': (ids, now) => ({ watched: ids.slice(0, 5).map((id, step) => ({ id, at: now - step * DAY })) }),
  'sam@vyk.example': (ids) => ({ queue: [...ids.slice(0, 2), '71061', '99999'] }),
};

/** The cookie without which nobody is told of a watch history. */
export const SIGNATURE = '_zqw_iemp_hri';
/** Whose session lacks it. */
export const hasOldSession = ({ email }: Account): boolean => email === 'pilar@vyk.example';

export function createAccounts(talks: readonly TalkRow[]): Accounts {
  const byEmail = new Map<string, Account>();
  const byToken = new Map<string, Account>();
  const byCookie = new Map<string, Account>();
  // The seven samples take 40001 to 40007, so the first account created later gets 40008.
  let nextId = 40_001;

  const accounts: Accounts = {
    all: () => [...byEmail.values()],
    // Addresses are trimmed and lower-cased here and in `create`, so capitals or stray spaces
    // still find the account. A deactivated one is found too, unlike by token or cookie.
    byEmail: (email) => byEmail.get(email.trim().toLowerCase()),
    // Deactivation is checked at each lookup, so it takes effect on sessions already open without
    // removing them.
    byToken: (token) => active(byToken.get(token ?? '')),
    byCookie: (cookie) => active(byCookie.get(cookie ?? '')),
    create(details) {
      const email = details.email.trim().toLowerCase();
      const account: Account = {
        id: nextId++,
        email,
        password: details.password,
        firstName: details.firstName ?? '',
        lastName: details.lastName ?? '',
        favorites: [],
        queue: [],
        watched: [],
        podcasts: new Map(),
        isDeactivated: false,
        marketing: {},
      };
      // A second `create` for an address takes over its entry, while older sessions still lead to
      // the former object; look the address up first.
      byEmail.set(email, account);
      return account;
    },
    openSession(account) {
      const session = { token: randomUUID(), cookie: randomUUID(), account };
      byToken.set(session.token, account);
      byCookie.set(session.cookie, account);
      return session;
    },
  };

  // One moment for all samples. Watch times count back from it, the latest first: with four talks,
  // the account that has watched them all gets 0, 182.5, 365 and 547.5 days ago.
  const now = Date.now();
  const ids = talks.filter((talk) => talk.url !== '').map((talk) => talk.id);
  for (const { topics, ...sample } of SAMPLE_ACCOUNTS) {
    const account = accounts.create(sample);
    const marketing = { email: sample.email, ...Object.fromEntries(topics.map((topic) => [topic, 1])) };
    // `marketing` is readonly, so a copy replaces the created object. The key is already in the
    // map and keeps its place, so `all` lists the samples in their order. The address has to be
    // lower case in the sample, as `create` stored it that way.
    byEmail.set(sample.email, { ...account, marketing, ...PASTS[sample.email]?.(ids, now) });
  }
  return accounts;
}

function active(account: Account | undefined): Account | undefined {
  return account?.isDeactivated ? undefined : account;
}
