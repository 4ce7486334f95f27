import { toArabicIndicDigits } from './digits';
import { PLURAL_CATEGORIES } from './pluralization';
import { DEFAULT_LOCALE, getCurrentLocale, type LookupOptions, lookup } from './runtime';
import type { TextKey } from './textKeys';

/** Values for the placeholders of a text, beside what steers the look-up. */
export type TranslateOptions = LookupOptions & Readonly<Record<string, unknown>>;

const RUNTIME_OPTIONS: ReadonlySet<string> = new Set([
  'scope',
  'locale',
  'defaults',
  'defaultValue',
  'missingBehaviour',
  'missingTranslationPrefix',
]);

/** "%{name}" and "{{name}}" take the option of that name, "%1$s" the first value, whatever its name. */
const PLACEHOLDER = /%\{([^}]+)\}|\{\{([^}]+)\}\}|%(\d+)\$s/g;

/**
 * The text of a key in the current language; English where the language has none, and an empty text where English has
 * none either. A given `fallback` is returned instead of the English text, as it stands.
 */
export function t(key: TextKey, options?: TranslateOptions): string;
export function t<F>(key: TextKey, options: TranslateOptions | undefined, fallback: F): string | F;
export function t(key: string, options?: TranslateOptions, fallback?: unknown): unknown {
  const text = translate(key, options);
  if (!isMissing(text, key)) return text;
  if (fallback !== undefined) return fallback;
  if (getCurrentLocale() === DEFAULT_LOCALE) return '';
  const english = translate(key, { ...options, locale: DEFAULT_LOCALE });
  return isMissing(english, key) ? '' : english;
}

export default t;

function translate(key: string, options: TranslateOptions | undefined): unknown {
  const text = lookup(key, options);
  return typeof text === 'string' && options ? fill(text, options) : text;
}

/** One pass, so that a value is never taken for a placeholder. */
function fill(text: string, options: TranslateOptions): string {
  if (!text.includes('%') && !text.includes('{{')) return text;
  let values: readonly unknown[] | undefined;
  return text.replace(PLACEHOLDER, (placeholder, percentName, braceName, position) => {
    let value: unknown;
    if (position) {
      values ??= positionalValues(options);
      value = values[Number(position) - 1];
    } else {
      value = options[(percentName ?? braceName).trim()];
    }
    return value === undefined || value === null ? placeholder : String(value);
  });
}

function positionalValues(options: TranslateOptions): unknown[] {
  const isArabic = (options.locale ?? getCurrentLocale()) === 'ar';
  return Object.entries(options)
    .filter(([name]) => !RUNTIME_OPTIONS.has(name))
    .map(([name, value]) =>
      isArabic && name === 'count' && typeof value === 'number' ? toArabicIndicDigits(String(value)) : value,
    );
}

function isMissing(text: unknown, key: string): boolean {
  if (typeof text !== 'string' || !/\S/.test(text)) return true;
  if (text.charCodeAt(0) !== 0x5b) return false; // every mark of a missing text begins with "["
  return (
    text.startsWith('[missing') ||
    text === `[${key}]` ||
    PLURAL_CATEGORIES.some((category) => text === `[${key}.${category}]`)
  );
}
