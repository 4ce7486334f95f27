/**
 * Addresses of the image-resizing service. It fetches a picture from a host that it knows, and sizes, crops and
 * recompresses it as the query says.
 */
import { HOSTS } from '@/platform/hosts';

/**
 * Read anew at each call, so a change takes effect from the next address on. `host` includes the
 * scheme, because addresses are built by putting `/r/` straight behind it.
 */
export const config = {
  /** Whether the default options apply where a call does not say. */
  defaults: true,
  host: HOSTS.pixmill as string,
};

/**
 * Lets callers pass loose values, which `toNumber` settles: `'20'` counts as 20, `true` as the
 * option's standard value, and null or false as if nothing was given.
 */
type Numeric = number | string | boolean | null | undefined;

export interface PixmillOptions {
  readonly width?: Numeric;
  readonly height?: Numeric;
  readonly quality?: Numeric;
  /** Fills width and height, cutting what hangs over. */
  readonly fit?: boolean;
  /** The side that stays when something is cut. */
  readonly align?: 'top' | 'left' | 'center' | 'middle' | 'right' | 'bottom';
  /**
   * With neither `x` nor `y` only the size is sent; with one of them the other becomes 0.
   * `afterResize` decides which parameter carries the crop.
   */
  readonly crop?: {
    readonly width?: Numeric;
    readonly height?: Numeric;
    readonly x?: Numeric;
    readonly y?: Numeric;
    readonly afterResize?: boolean;
  };
  /**
   * A bare number is the sigma, with radius 0.
   */
  readonly blur?: Numeric | { readonly radius?: Numeric; readonly sigma?: Numeric };
  /**
   * A bare number goes out alone; an object goes out as three values, with 1 for each colour left
   * out.
   */
  readonly gamma?: Numeric | { readonly red?: Numeric; readonly green?: Numeric; readonly blue?: Numeric };
  readonly grayscale?: Numeric;
  readonly greyscale?: Numeric;
  /**
   * `true` takes the standard values, an object replaces single ones, and `false` switches off the
   * sharpening that the defaults bring.
   */
  readonly unsharp?:
    | boolean
    | { readonly radius?: Numeric; readonly sigma?: Numeric; readonly amount?: Numeric; readonly threshold?: Numeric };
  /** Further parameters, passed on as they are. */
  readonly query?: Readonly<Record<string, string | number>>;
  /**
   * Decides for this call alone; only when it is left out does `config.defaults` count.
   */
  readonly defaults?: boolean;
  /** A member of an option can stand by itself: `crop-width` for `crop: {width}`. */
  readonly [member: `${string}-${string}`]: unknown;
}

/**
 * The order shows in the address, since parameters are written in the order in which options are
 * met.
 */
const DEFAULT_OPTIONS: PixmillOptions = { fit: true, unsharp: true, quality: 82 };

/** The hosts whose pictures the service accepts. */
export const imageHosts: readonly string[] = [
  ...['www', 'staging', 'images', 'storage', 'assets-www', 'assets-www-staging', 'salon', 'live', 'live-staging'],
  ...['conference', 'conference-staging', 'pa', 'pb', 'pc', 'pd', 'pe', 'pf', 'pg', 'ph', 'talkstar-assets'],
  ...['talkstar-photos', 'pa-alias', 'pb-alias', 'pc-alias', 'blog', 'ideas-blog'],
]
  .map((name) => `${name}.vyk.example`)
  .concat(
    ...['buckets.cloud-storage.example', 'eu.buckets.cloud-storage.example', 'vyk-cms.buckets.cloud-storage.example'],
    ...['vyk-cms-staging.buckets.cloud-storage.example', 'users.subtitles.example', 'files.upload.example'],
  );

/** Under these names the service itself answers, besides the host in `config`. */
const SERVICE_ALIASES = ['img.vyk.example', 'img-ssl.vyk.example', 'pixmill-alias.vyk.example'];

/** The address at which the service gives the picture as wished; a picture that it does not accept keeps its own. */
export function plimp(address: string, options: PixmillOptions | string = {}): string {
  // Unwrapping first keeps wrappers from piling up and drops the options of an earlier call.
  const original = unplimp(address);
  // The unwrapped address goes back, so a foreign picture that came in wrapped leaves without its
  // wrapper.
  if (!plimpable(original)) return original;
  if (typeof options === 'string') {
    console.warn('Sending Pixmill options as a query string is deprecated. Please use the object format.');
  }
  // A ready-made query string is used word for word; defaults are added only to an options object.
  const query = typeof options === 'string' ? options : serialise(toParameters(withDefaults(options)));
  const path = original.slice(original.lastIndexOf('//') + 2);
  // An empty query leaves no lone `?` behind. `encodeURIComponent` lets `(`, `)` and `'` through,
  // and the picture's path isn't encoded at all, so they are escaped here over the whole address:
  // `(` becomes `%28`.
  return `${config.host}/r/${original.includes('//') ? path : original}${query && `?${query}`}`.replace(
    /[()'"]/g,
    (character) => `%${character.charCodeAt(0).toString(16)}`,
  );
}

/** The picture's own address again, however often it was wrapped. */
export function unplimp(address: string): string {
  // Built at each call because `config.host` can change.
  const prefixes = [hostOf(config.host), ...SERVICE_ALIASES].map((host) => `//${host}/r/`);
  let unwrapped = address;
  // An inner wrapper has no `//` before it until the outer one is gone, so each round removes one
  // layer. It ends because every round shortens the address.
  for (;;) {
    const prefix = prefixes.find((candidate) => unwrapped.includes(candidate));
    if (!prefix) return unwrapped;
    // Only the first occurrence is removed; later ones are joined back in for the next round.
    const [before = '', ...embedded] = unwrapped.split(prefix);
    unwrapped = `${before}//${embedded.join(prefix).split('?')[0]}`;
  }
}

/**
 * The host has to match exactly: a subdomain, a port or capital letters make it a foreign one.
 */
export function plimpable(address: string): boolean {
  return imageHosts.includes(hostOf(address));
}

function hostOf(address: string): string {
  // An address without `//` is taken to begin with its host, so `images.vyk.example/1.jpg` is
  // accepted too.
  const start = address.lastIndexOf('//');
  return (start < 0 ? address : address.slice(start + 2)).split('/')[0] ?? '';
}

/**
 * Maps keep the order of insertion, and overwriting a value keeps its place; the order of the
 * finished query rests on both.
 */
type Options = Map<string, unknown>;
type Query = Map<string, unknown>;
type Members = Readonly<Record<string, unknown>>;

const isMembers = (value: unknown): value is Members => typeof value === 'object' && value !== null;

function withDefaults(options: PixmillOptions): Options {
  const defaults = options.defaults ?? config.defaults ?? true;
  const merged: Options = new Map();
  // The caller's value replaces a default but stays at the default's place, so `fit`, `unsharp`
  // and `quality` still come first. `defaults` itself passes through too and is ignored later,
  // having no case of its own.
  for (const [name, value] of Object.entries({ ...(defaults && DEFAULT_OPTIONS), ...options })) {
    // Splits at the first run of hyphens: `crop-width` gives `crop` and `width`. A name without a
    // hyphen doesn't match and is stored as it is.
    const [, group, member] = /^(.*?)-+(.*)$/.exec(name) ?? [];
    if (group === undefined || member === undefined) merged.set(name, value);
    else {
      const known = merged.get(group);
      // Collects members one by one: `crop-width: 10` and then `crop-x: 5` give `{ width: 10, x: 5
      // }`. A plain value such as the default `unsharp: true` gives way to the object.
      merged.set(group, { ...(isMembers(known) && known), [member]: value });
    }
  }
  return merged;
}

/**
 * `center`, `middle` and unknown words have no entry and fall back to `c` where this is read.
 */
const GRAVITY: Readonly<Record<string, string>> = { top: 'n', left: 'w', right: 'e', bottom: 's' };

function toParameters(options: Options): Query {
  const parameters: Query = new Map();
  // Several options can write the same parameter; the one met last wins.
  for (const [name, value] of options) {
    const members = isMembers(value) ? value : {};
    switch (name) {
      case 'width':
      case 'height':
        parameters.set(name.charAt(0), toNumber(value, 0));
        break;
      case 'quality':
        parameters.set('quality', toNumber(value, 0));
        break;
      case 'fit':
        // Filling an area needs both sides. If one is absent or 0, only the side that was given is
        // sent.
        if (!value || !options.get('width') || !options.get('height')) break;
        parameters
          .set('op', '^')
          .set('c', `${toNumber(options.get('width'), 0)},${toNumber(options.get('height'), 0)}`);
        // Without this test a `fit` that comes after `align` would overwrite the side that the
        // caller chose.
        if (!options.get('align')) parameters.set('gravity', 't');
        break;
      case 'align':
        parameters.set('gravity', GRAVITY[String(value)] ?? 'c');
        break;
      case 'crop': {
        // One coordinate is enough: width 10, height 20 and x 5 give `10,20,5,0`.
        const hasCorner = members.x !== undefined || members.y !== undefined;
        const sides = [members.width, members.height, ...(hasCorner ? [members.x, members.y] : [])];
        // `c` is also what `fit` writes, so a crop after resizing replaces the area set there if
        // it comes later.
        parameters.set(members.afterResize ? 'c' : 'precrop', sides.map((side) => toNumber(side, 0)).join(','));
        break;
      }
      case 'blur':
        parameters.set(
          'blur',
          isMembers(value) ? `${toNumber(value.radius, 0)},${toNumber(value.sigma, 2)}` : `0,${toNumber(value, 2)}`,
        );
        break;
      case 'gamma':
        parameters.set(
          'gamma',
          isMembers(value)
            ? [value.red, value.green, value.blue].map((colour) => toNumber(colour, 1)).join(',')
            : toNumber(value, 1),
        );
        break;
      case 'grayscale':
      case 'greyscale':
        // Takes a fraction and sends a percentage: 0.5 becomes 50, and `true` becomes 100.
        parameters.set('grayscale', 100 * toNumber(value, 1));
        break;
      case 'unsharp':
        if (!value) break;
        // Stays an object until `serialise` writes it out as `u[r]`, `u[s]` and so on.
        parameters.set('u', {
          r: toNumber(members.radius, 2),
          s: toNumber(members.sigma, 0.5),
          a: toNumber(members.amount, 0.8),
          t: toNumber(members.threshold, 0.03),
        });
        break;
      case 'query':
        // Names are taken unchecked, so a further parameter can replace one that an earlier option
        // has set.
        for (const [key, parameter] of Object.entries(members)) parameters.set(key, parameter);
    }
  }
  return parameters;
}

function toNumber(value: unknown, fallback: number): number {
  // `true` means the standard value, or 1 where that is 0: `blur: true` gives sigma 2, `width:
  // true` gives 1.
  if (value === true) return fallback || 1;
  if (value === undefined || value === null || value === false) return fallback;
  const number = Number(value);
  // Stops `NaN` and infinity here, before they become text in an address; callers of `plimp` get
  // the error.
  if (!Number.isFinite(number)) throw new Error(`"${value}" is not a finite number`);
  return number;
}

function serialise(parameters: Iterable<[string, unknown]>): string {
  // Goes down into objects, adding each member in brackets: `u` with `{ r: 2 }` becomes `u[r]`,
  // then `u%5Br%5D=2`. Encoding waits for the innermost value, so the brackets are encoded only
  // once.
  const pairs = (name: string, value: unknown): string[] =>
    isMembers(value)
      ? Object.entries(value).flatMap(([member, inner]) => pairs(`${name}[${member}]`, inner))
      : [`${encodeURIComponent(name)}=${encodeURIComponent(String(value))}`];
  return [...parameters].flatMap(([name, value]) => pairs(name, value)).join('&');
}
