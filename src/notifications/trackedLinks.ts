// Links in the maker's mails lead over a host that counts the click and redirects. The app finds the destination inside
// the link itself, and has the click counted beside it.
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { LINK_HOSTS } from '@/platform/hosts';
import { http } from '@/platform/http';

const MAX_DEPTH = 5;
const KINDS: readonly string[] = ['click', 'external'];

/** Fetched when they open the app, so that the click counts. */
export const TRACKED_LINK_HOSTS: readonly string[] = [`www.${LINK_HOSTS.site[0]}`, ...LINK_HOSTS.tracked];
/** Claimed, but not fetched. */
export const UNTRACKED_CLAIMED_LINK_HOSTS: readonly string[] = [];

/** Far more than a mail wraps. A phone takes seconds to read what a hostile page can send. */
const LONGEST_LINK = 16_000;

export function parseUrl(link: unknown): URL | undefined {
  if (typeof link !== 'string' || link.length > LONGEST_LINK) return undefined;
  try {
    return new URL(link);
  } catch {
    return undefined;
  }
}

/** Its error leaves the link out, unlike a phone's own. */
function readUrl(link: string): URL {
  const url = parseUrl(link);
  if (!url) throw new Error('Invalid link');
  return url;
}

const hostOf = (url: URL | undefined): string => url?.hostname.toLowerCase() ?? '';
const isWrapping = (url: URL | undefined): boolean => (LINK_HOSTS.tracked as readonly string[]).includes(hostOf(url));

/** The destination of a tracked link, any other link as it is, or null for one that can't be unwrapped. */
export function decodeSailthruUrl(link: string): string | null {
  try {
    let current = link;
    for (let depth = 0; isWrapping(readUrl(current)); depth++) {
      if (depth === MAX_DEPTH) throw new Error('Too many nested Sailthru links');
      current = unwrap(current);
    }
    return current;
  } catch (error) {
    logFailure('decodeSailthruUrl', link, error);
    return null;
  }
}

function unwrap(link: string): string {
  const { pathname } = readUrl(decodeURIComponent(link).replace(/\s/g, ''));
  const [kind = '', , encoded] = pathname.split('/').filter(Boolean);
  if (!KINDS.includes(kind) || !encoded) throw new Error('Invalid Sailthru link');
  const base64 = encoded.replaceAll('-', '+').replaceAll('_', '/');
  const destination = atob(base64.padEnd(Math.ceil(base64.length / 4) * 4, '='));
  const url = parseUrl(destination);
  if (!url || (/^https?:$/.test(url.protocol) && !url.hostname)) throw new Error('Invalid Sailthru destination');
  return destination;
}

export const isTrackedLinkUrl = (link: unknown): boolean => {
  const url = parseUrl(link);
  return url !== undefined && /^https?:$/.test(url.protocol) && TRACKED_LINK_HOSTS.includes(hostOf(url));
};

/** Has the click counted. Nobody waits for it. */
export function requestTrackedLink(link: unknown): void {
  if (typeof link !== 'string' || !isTrackedLinkUrl(link)) return;
  void http.request({ url: link }).then((answer) => {
    if (!answer.ok) logFailure('requestTrackedLink', link, new Error(`The click was not counted: ${answer.reason}`));
  });
}

/** A link for the error log: what it leads to may name a person. */
export function redactLinkForLog(link: unknown): string | null {
  const url = parseUrl(link);
  if (!url) return null;
  if (!isWrapping(url)) return url.host + url.pathname;
  const [, kind = '', second = ''] = url.pathname.split('/');
  return KINDS.includes(kind) && second ? `${url.host}/${kind}/${second}` : url.host;
}

function logFailure(method: string, link: string, error: unknown): void {
  const context = { component: 'DeepLinksHandler', method, url: redactLinkForLog(link) };
  ErrorTracker.logError(error instanceof Error ? error : new Error(String(error)), { context });
}
