/** Where the client signs in through a web session it runs inside a page, which has to be one of the maker's own. */
import { hostingPage } from '@/platform/hostingPage';
import { HOSTS } from '@/platform/hosts';
import { NoCookiesError, NoCorsError, NoFetchError, UnapprovedHostError } from './errors';

const WEB_DOMAIN = HOSTS.www.replace(/^https:\/\/(?:www\.)?/, '');
const HINT = '_vyk_user_id';

export async function canFetch(): Promise<true> {
  if (typeof fetch !== 'function') throw new NoFetchError('The fetch facility is missing.');
  return true;
}

export async function canCors(): Promise<true> {
  if (typeof Request !== 'function' || !('mode' in Request.prototype)) {
    throw new NoCorsError('Cross-origin requests are not supported.');
  }
  return true;
}

export async function canCookie(): Promise<true> {
  if (!hostingPage.acceptsCookies()) throw new NoCookiesError('Cookies are disabled.');
  return true;
}

export async function checkEnvironment(): Promise<true> {
  await canFetch();
  await canCors();
  await canCookie();
  const hostname = hostingPage.hostname();
  if (hostname === WEB_DOMAIN || hostname.endsWith(`.${WEB_DOMAIN}`)) return true;
  const message = `The host "${hostname}" is not approved for interactions with the VYK Auth service.`;
  throw new UnapprovedHostError(message, { hostname });
}

/** The id of the user who is probably signed in: a cookie that says so, without any rights. */
export function getHint(): number | null {
  const [, id] = new RegExp(`(?:^|;\\s)${HINT}=(\\d+)`).exec(hostingPage.cookies()) ?? [];
  return id === undefined ? null : Number(id);
}

export function clearHint(): void {
  hostingPage.setCookie(`${HINT}=; domain=.${WEB_DOMAIN}; expires=Thu, 01 Jan 1970 00:00:01 GMT`);
}
