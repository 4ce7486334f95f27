// A shared podcast link carries a code alone. The landing page behind it names the episode and its show.
import { decode } from 'html-entities';
import { LINK_HOSTS } from '@/platform/hosts';
import { http } from '@/platform/http';
import { parseUrl } from './trackedLinks';

const LIMIT_MS = 8_000;
const MAX_LENGTH = 2_000_000;
const { application: APPLICATION, short: SHORT } = LINK_HOSTS.podcasts;

/** By host, the whole path of an accepted link. */
const PATHS: ReadonlyMap<string, RegExp> = new Map([
  [APPLICATION, /^\/listen_links\/([a-z0-9]+)\/?$/i],
  [SHORT, /^\/([a-z0-9]+)\/?$/i],
]);

export type PodcastLinkFallback =
  | 'unsupported_url'
  | 'timeout'
  | 'http_error'
  | 'response_too_large'
  | 'network_error'
  | 'missing_metadata';

export type PodcastLinkResolution =
  | { readonly podcastTitle: string; readonly episodeTitle: string; readonly fallbackReason?: undefined }
  | { readonly fallbackReason: PodcastLinkFallback };

const fallback = (fallbackReason: PodcastLinkFallback): PodcastLinkResolution => ({ fallbackReason });

/** Only https, without a user, a port or a character that another reader of the link could take differently. */
function parseHttpsUrl(text: unknown): URL | null {
  // biome-ignore lint/suspicious/noControlCharactersInRegex: those are what it looks for
  if (typeof text !== 'string' || /[\\\u0000-\u0020\u007f]/.test(text)) return null;
  const url = parseUrl(text);
  const isPlain = url && !url.username && !url.password && (url.port === '' || url.port === '443');
  return isPlain && url.protocol === 'https:' ? url : null;
}

function canonicalMagellanUrl(link: unknown): string | null {
  const url = parseHttpsUrl(link);
  const [, code] = PATHS.get(url?.hostname.toLowerCase() ?? '')?.exec(url?.pathname ?? '') ?? [];
  return code ? `https://${APPLICATION}/listen_links/${code}` : null;
}

export const isMagellanPodcastUrl = (link: unknown): boolean => canonicalMagellanUrl(link) !== null;

/** The titles that a listen link stands for, or why there are none. Never rejects. */
export async function resolveMagellanPodcastLink(link: unknown): Promise<PodcastLinkResolution> {
  const url = canonicalMagellanUrl(link);
  return url ? readLandingPage(url) : fallback('unsupported_url');
}

async function readLandingPage(url: string): Promise<PodcastLinkResolution> {
  const answer = await http.request({ url, timeoutMs: LIMIT_MS, maxLength: MAX_LENGTH });
  if (!answer.ok) return fallback(FAILURES[answer.reason] ?? 'network_error');
  if (answer.status < 200 || answer.status > 299) return fallback('http_error');
  const tags = readOpenGraph(answer.text);
  const episodeTitle = tags.get('og:title');
  const podcastTitle = /^Listen to (.+)$/.exec(tags.get('og:description') ?? '')?.[1]?.trim();
  return episodeTitle && podcastTitle ? { podcastTitle, episodeTitle } : fallback('missing_metadata');
}

const FAILURES: Readonly<Record<string, PodcastLinkFallback>> = { timeout: 'timeout', tooLarge: 'response_too_large' };

const ATTRIBUTE = /\s([a-z:-]+)\s*=\s*(?:"([^"]*)"|'([^']*)'|([^\s"'=<>`]+))/gi;

/** The page's OpenGraph properties; null for one that is given with different contents. */
export function readOpenGraph(html: string): ReadonlyMap<string, string | null> {
  const table = new Map<string, string | null>();
  for (const tag of metaTags(html)) {
    const attributes = new Map<string, string>();
    for (const [, name = '', double, single, bare] of tag.matchAll(ATTRIBUTE)) {
      attributes.set(name.toLowerCase(), decode(double ?? single ?? bare, { scope: 'attribute' }).trim());
    }
    const property = attributes.get('property');
    const content = attributes.get('content');
    if (!property?.startsWith('og:') || content === undefined) continue;
    table.set(property, !table.has(property) || table.get(property) === content ? content : null);
  }
  return table;
}

const COMMENT_END = '-->';
/** A comment's begin, or the name of an element whose begin counts here. */
const BEGIN = /<(?:!--|(script|style|meta)\b)/gi;

/** One forward scan, whatever the page holds: what has no end is looked for once and then passed over. */
function* metaTags(html: string): Generator<string> {
  const lost = new Set<string>();
  const begin = new RegExp(BEGIN);
  for (let match = begin.exec(html); match; match = begin.exec(html)) {
    const kind = match[1]?.toLowerCase() ?? COMMENT_END;
    if (lost.has(kind)) continue;
    const end = kind === 'meta' ? endOfTag(html, begin.lastIndex) : endOf(kind, html, begin.lastIndex);
    if (end === NO_END) lost.add(kind);
    if (end < 0) continue;
    if (kind === 'meta') yield html.slice(begin.lastIndex, end);
    begin.lastIndex = end;
  }
}

const NO_END = -1;
const BROKEN = -2;

function endOf(kind: string, html: string, from: number): number {
  if (kind === COMMENT_END) {
    const at = html.indexOf(COMMENT_END, from);
    return at < 0 ? NO_END : at + COMMENT_END.length;
  }
  const close = new RegExp(`</${kind}\\s*>`, 'gi');
  close.lastIndex = from;
  return close.exec(html) ? close.lastIndex : NO_END;
}

/** Where the tag's ">" stands outside of quotes. */
function endOfTag(html: string, from: number): number {
  const piece = /[<>"']/g;
  piece.lastIndex = from;
  for (let match = piece.exec(html); match; match = piece.exec(html)) {
    const [sign] = match;
    if (sign === '>') return match.index;
    if (sign === '<') return BROKEN;
    const close = html.indexOf(sign, piece.lastIndex);
    if (close < 0) return BROKEN;
    piece.lastIndex = close + 1;
  }
  return NO_END;
}
