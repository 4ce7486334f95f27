/** Reads and rewrites the few lines of HLS playlists that a kept stream needs; all others pass through untouched. */

export interface Variant {
  /** Bits per second, 0 when nobody tells. */
  readonly bandwidth: number;
  readonly uri: string;
}

export interface Rendition {
  /**
   * Empty when the line doesn't tell, as are the name and the group.
   */
  readonly language: string;
  readonly name: string;
  /**
   * As the service calls it. writeMasterPlaylist doesn't use it and names groups of its own.
   */
  readonly groupId: string;
  readonly uri: string;
}

export interface AudioRendition extends Rendition {
  readonly isDefault: boolean;
  readonly isAutoselect: boolean;
}

/**
 * The lists keep the order of the playlist, which decides between equals in selectVariant and
 * chooseAudio.
 */
export interface MasterPlaylist {
  readonly variants: readonly Variant[];
  readonly subtitles: readonly Rendition[];
  readonly audioTracks: readonly AudioRendition[];
}

const HD_BANDWIDTH = 1_200_000;
const MEDIA = '#EXT-X-MEDIA:';
const MAP = '#EXT-X-MAP:';

/**
 * The name has to stand at the start or behind a colon or comma, so BANDWIDTH isn't found inside
 * AVERAGE-BANDWIDTH. A quoted value may hold commas; a plain one ends at the next. An empty quoted
 * value gives '', a missing attribute undefined.
 */
function attributeOf(line: string, name: string): string | undefined {
  const [, quoted, plain] = new RegExp(`(?:^|[:,])${name}=(?:"([^"]*)"|([^\\s",][^\\s,]*)(?=,|$))`).exec(line) ?? [];
  return quoted ?? plain;
}

/**
 * Trimming takes off the carriage return, which would keep a plain value at the end of a line from
 * being found. Without empty lines, the next entry is the next line that says something.
 */
const linesOf = (text: string): readonly string[] =>
  text
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean);

/** Addresses stand on the line behind the tag that describes them. */
const addressBehind = (lines: readonly string[], index: number): string | undefined => {
  // Undefined as well behind the last line, so a tag at the end of a cut playlist has no address.
  const next = lines[index + 1];
  return next?.startsWith('#') ? undefined : next;
};

export function resolveUrl(uri: string, baseUrl: string): string {
  if (/^https?:\/\//.test(uri)) return uri;
  if (!uri.startsWith('/')) return baseUrl.slice(0, baseUrl.lastIndexOf('/') + 1) + uri;
  const [origin] = /^https?:\/\/[^/]*/.exec(baseUrl) ?? [''];
  return origin + uri;
}

/** What a file is called on the device. A query becomes part of the name, since it may tell two files apart. */
export function getFilename(url: string): string {
  const last = url.slice(url.lastIndexOf('/') + 1);
  const mark = last.indexOf('?');
  if (mark < 0) return last;
  const name = last.slice(0, mark);
  // "v=2&q=7" becomes "v_2_q_7". Other signs are dropped, so two queries can end in the same name;
  // createNames in downloadHls tells those apart.
  const query = last
    .slice(mark + 1)
    .replace(/[=&]/g, '_')
    .replace(/[^A-Za-z0-9_.-]/g, '');
  // The query goes in front of the last dot: "seg-1.m4s?v=2" becomes "seg-1_v_2.m4s" and keeps its
  // ending.
  const dot = name.lastIndexOf('.');
  return dot < 0 ? `${name}_${query}` : `${name.slice(0, dot)}_${query}${name.slice(dot)}`;
}

export function parseMasterPlaylist(text: string, baseUrl: string): MasterPlaylist {
  const lines = linesOf(text);
  const variants: Variant[] = [];
  const subtitles: Rendition[] = [];
  const audioTracks: AudioRendition[] = [];
  for (const [index, line] of lines.entries()) {
    if (line.startsWith('#EXT-X-STREAM-INF:')) {
      const address = addressBehind(lines, index);
      // A missing or unreadable number gives NaN, which becomes 0.
      const bandwidth = Number.parseInt(attributeOf(line, 'BANDWIDTH') ?? '', 10) || 0;
      if (address) variants.push({ bandwidth, uri: resolveUrl(address, baseUrl) });
      continue;
    }
    // A rendition without an address has no playlist of its own to fetch, so it is passed over.
    const uri = line.startsWith(MEDIA) && attributeOf(line, 'URI');
    if (!uri) continue;
    const read = (name: string) => attributeOf(line, name) ?? '';
    const isYes = (name: string) => read(name).toUpperCase() === 'YES';
    const rendition = {
      language: read('LANGUAGE'),
      name: read('NAME'),
      groupId: read('GROUP-ID'),
      uri: resolveUrl(uri, baseUrl),
    };
    if (line.includes('TYPE=SUBTITLES')) subtitles.push(rendition);
    else if (line.includes('TYPE=AUDIO'))
      audioTracks.push({ ...rendition, isDefault: isYes('DEFAULT'), isAutoselect: isYes('AUTOSELECT') });
  }
  return { variants, subtitles, audioTracks };
}

export function parseMediaPlaylist(
  text: string,
  baseUrl: string,
): { readonly segments: readonly { readonly uri: string }[] } {
  const lines = linesOf(text);
  const segments = lines.flatMap((line, index) => {
    const address = line.startsWith('#EXTINF:') && addressBehind(lines, index);
    return address ? [{ uri: resolveUrl(address, baseUrl) }] : [];
  });
  return { segments };
}

/** The piece that a player needs before all others. */
export function extractMapUri(text: string, baseUrl: string): string | null {
  for (const line of linesOf(text)) {
    const uri = line.startsWith(MAP) && attributeOf(line, 'URI');
    if (uri) return resolveUrl(uri, baseUrl);
  }
  return null;
}

export function selectVariant(variants: readonly Variant[], resolution: string): Variant | null {
  // For SD the lowest bandwidth is the nearest. Every other resolution counts as HD and takes what
  // lies closest to 1,200,000, above or below.
  const distance = ({ bandwidth }: Variant) => (resolution === 'SD' ? bandwidth : Math.abs(bandwidth - HD_BANDWIDTH));
  return variants.reduce<Variant | null>(
    (best, variant) => (best && distance(best) <= distance(variant) ? best : variant),
    null,
  );
}

/** The same playlist with the names of the files that lie beside it. */
export function rewriteMediaPlaylist(text: string, baseUrl: string, nameOf = getFilename): string {
  // Splits the raw text instead of using linesOf, so that empty lines and the space around tags
  // are kept.
  return text
    .split('\n')
    .map((line) => {
      const tag = line.trim();
      if (tag.startsWith(MAP)) {
        const uri = attributeOf(tag, 'URI');
        // Given as a function, because a "$" in a plain replacement text could be read as a
        // pattern. Only the address changes, so a BYTERANGE in the same tag stays.
        return uri ? tag.replace(/URI="[^"]*"/, () => `URI="${nameOf(resolveUrl(uri, baseUrl))}"`) : line;
      }
      // Any line that is neither empty nor a tag is an address. nameOf has to give the name under
      // which that address was saved, or the playlist points to nothing.
      return tag === '' || tag.startsWith('#') ? line : nameOf(resolveUrl(tag, baseUrl));
    })
    .join('\n');
}

/** For a kept stream whose parts lie at fixed places beside it. */
export function writeMasterPlaylist(
  { bandwidth }: Variant,
  subtitles: readonly (Rendition & { readonly path: string })[],
  audioTracks: readonly (AudioRendition & { readonly path: string })[],
): string {
  const yes = (value: boolean) => (value ? 'YES' : 'NO');
  // There is one picture and at most one group of each kind, so fixed group names are enough. The
  // stream line names a group only if it has members, since a player would look for it in vain.
  return [
    '#EXTM3U',
    '#EXT-X-VERSION:3',
    ...subtitles.map(
      ({ name, language, path }) =>
        `${MEDIA}TYPE=SUBTITLES,GROUP-ID="subs",NAME="${name}",DEFAULT=${yes(language === 'en')},AUTOSELECT=YES,` +
        `FORCED=NO,LANGUAGE="${language}",URI="${path}"`,
    ),
    ...audioTracks.map(
      ({ name, language, path, isDefault, isAutoselect }) =>
        `${MEDIA}TYPE=AUDIO,GROUP-ID="audio",NAME="${name}",DEFAULT=${yes(isDefault)},` +
        `AUTOSELECT=${yes(isAutoselect)},LANGUAGE="${language}",URI="${path}"`,
    ),
    `#EXT-X-STREAM-INF:BANDWIDTH=${bandwidth}` +
      (audioTracks.length > 0 ? ',AUDIO="audio"' : '') +
      (subtitles.length > 0 ? ',SUBTITLES="subs"' : ''),
    'video_segments.m3u8',
  ].join('\n');
}
