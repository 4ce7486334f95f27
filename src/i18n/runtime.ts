import '@/core/globals';
import { languages } from './catalogues';
import type { Catalogue } from './catalogues/types';
import { type PluralRule, pluralization } from './pluralization';

/** Finds texts by key. Knows nothing of settings and devices. */

export const DEFAULT_LOCALE = 'en';

export interface LookupOptions {
  /** Read this locale instead of the current one. */
  readonly locale?: string;
  /** Chooses among the forms of a plural group. */
  readonly count?: unknown;
  /** The answer when no catalogue has the key. */
  readonly defaultValue?: unknown;
}

/** The nodes of a catalogue by their whole path. A name that itself holds a dot can't be reached, so it is left out. */
type Index = ReadonlyMap<string, string | Catalogue>;

const NOTHING: Index = new Map();

const indexes = new Map<string, Index>();
let currentLocale = DEFAULT_LOCALE;

export const getCurrentLocale = (): string => currentLocale;

export function setCurrentLocale(locale: string): void {
  currentLocale = locale;
}

function indexOf(locale: string): Index {
  const known = indexes.get(locale);
  if (known) return known;
  const language = languages.find(locale);
  if (!language) return NOTHING; // it may be there later
  const index = new Map<string, string | Catalogue>();
  collect(language.texts, '', index);
  indexes.set(locale, index);
  return index;
}

function collect(group: Catalogue, prefix: string, into: Map<string, string | Catalogue>): void {
  for (const [name, node] of Object.entries(group)) {
    if (name.includes('.')) continue;
    into.set(prefix + name, node);
    if (typeof node !== 'string') collect(node, `${prefix}${name}.`, into);
  }
}

const otherOnly: PluralRule = () => ['other'];

function find(locale: string, key: string, count: unknown): string | Catalogue | undefined {
  const node = indexOf(locale).get(key);
  if (typeof node !== 'object' || count === undefined || count === null) return node;
  const category = (pluralization[locale] ?? otherOnly)(Number(count)).find((name) => node[name] !== undefined);
  return category && node[category];
}

/**
 * The text as the catalogue has it, placeholders unfilled; the group when the key names one and there is no count;
 * a text that begins with "[missing" when there is neither.
 */
export function lookup(key: string, options?: LookupOptions): unknown {
  const locale = options?.locale ?? currentLocale;
  const count = options?.count;
  let found = find(locale, key, count);
  if (found === undefined && __PROD__ && locale !== DEFAULT_LOCALE) found = find(DEFAULT_LOCALE, key, count);
  return found ?? options?.defaultValue ?? `[missing "${locale}.${key}" translation]`;
}
