import type { LiveStoreDatabase } from '@/data/database/schema';
import { findVideoById, findVideosBySlugs, type VideoRecord } from '@/data/queries/videos';
import { LINK_HOSTS } from '@/platform/hosts';
import { parseUrl } from './trackedLinks';

/** Pages of the web site that stand where a talk's name would. */
const IGNORED_IDENTIFIERS: readonly string[] = ['browse', 'membership'];
/** A template that nobody filled in, and the app's name alone. */
const IGNORED_LINKS: readonly string[] = [`https://www.${LINK_HOSTS.site[0]}/talks/%5Bslug%5D`, 'vyk://'];

/** The talk's page reads these otherwise; a link may not set them. */
const OWN_PARAMS: ReadonlySet<string> = new Set([
  'replace',
  'startPlaying',
  'keepPlaying',
  'isNativeAutoAdvance',
  'fetchFromApi',
  'activeFilters',
  'forceTheme',
]);

export type LinkParams = Readonly<Record<string, string>>;

export interface TalkLink {
  readonly urlObj?: URL;
  /** An id or the first part of a slug; "" for none, "INVALID" for a link that leads nowhere. */
  readonly talkIdentifier: string;
  /** The first value of each name. */
  readonly searchParams: LinkParams;
}

const isOnSite = (url: URL): boolean =>
  /^https?:$/.test(url.protocol) && (LINK_HOSTS.site as readonly string[]).includes(url.hostname.toLowerCase());

/** Whether the app itself shows what a link leads to. The parsed host decides, never the text. */
export function isAppRoutableUrl(link: unknown): boolean {
  if (typeof link !== 'string') return false;
  if (/^vyk:\/\//i.test(link)) return true;
  const url = parseUrl(link);
  return url !== undefined && isOnSite(url) && /^\/talks\//i.test(url.pathname);
}

export function getInfoFromDeeplinkUrl(link: string): TalkLink {
  const urlObj = parseUrl(link);
  if (!urlObj) return { talkIdentifier: '', searchParams: {} };
  const path = isOnSite(urlObj) ? urlObj.pathname.replace(/^\/talks\//i, '/') : urlObj.pathname;
  const [, identifier = ''] = /\/(\w+)/.exec(path) ?? [];
  const isIgnored = IGNORED_IDENTIFIERS.includes(identifier) || IGNORED_LINKS.includes(link);
  return { urlObj, talkIdentifier: isIgnored ? 'INVALID' : identifier, searchParams: paramsOf(urlObj) };
}

function paramsOf({ searchParams }: URL): LinkParams {
  const params = new Map<string, string>();
  for (const [name, value] of searchParams) {
    if (!params.has(name) && !OWN_PARAMS.has(name)) params.set(name, value);
  }
  return Object.fromEntries(params);
}

/** What analytics hears of a link's parameters: some names belong to its client, and would send the event elsewhere. */
export const reportedParams = (params: LinkParams): LinkParams =>
  Object.fromEntries(Object.entries(params).filter(([name]) => !/^(\$.*|token|time)$/s.test(name)));

/**
 * The number at the end of a "vyk://videos" link, such as "…/how-rivers-remember-70101". Older links carry it behind a
 * "?"; there it is looked for only when the path has none.
 */
export function talkNumberOf(link: string): number | undefined {
  const [path = ''] = link.split(/[?#]/, 1);
  for (const text of [path, link]) {
    const end = text.includes('-') ? text.slice(text.lastIndexOf('-') + 1).trim() : undefined;
    if (end !== undefined && /^\d*$/.test(end)) return Number(end);
  }
  return undefined;
}

export async function findVideoByIdOrSlug(
  database: LiveStoreDatabase,
  field: 'id' | 'slug',
  value: string,
): Promise<VideoRecord | null> {
  if (field === 'id') return findVideoById(database, value);
  const [video] = await findVideosBySlugs(database, [value]);
  return video ?? null;
}
