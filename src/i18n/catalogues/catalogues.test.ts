/*
 * Holds each catalogue against the English one, then checks how whole counted phrases come out.
 * `textsOf` flattens a catalogue into pairs of path and text, and each text is reduced to its
 * sorted placeholders, so both sides become plain records that one comparison covers. The
 * differences allowed in `DIFFERENT` are laid over the English record first.
 */
import { expect, test } from 'vitest';
import { setAppLocale, t } from '../locale';
import { PLURAL_CATEGORIES, pluralization } from '../pluralization';
import { languages } from '.';
import en from './en.json';
import type { Catalogue } from './types';

/** Where a catalogue differs from the English one on purpose: a text that it lacks, or placeholders of its own. */
const DIFFERENT: Readonly<Record<string, Readonly<Record<string, string | undefined>>>> = {
  ca: {
    'player/unavailable': undefined,
    'search/couldNotFind': undefined,
    show_only_talks_with_language_subtitles: '{language}',
  },
  fr: { 'en/new_talk_language': '', 'en/discover_talk_your_language': '' },
  hi: { show_only_talks_with_language_subtitles: '{language}' },
  id: { show_only_talks_with_language_subtitles: '{language}' },
  it: {
    'format/number/billions': '{{value}}',
    'format/number/millions': '{{value}}',
    'format/number/thousands': '{{value}}',
    'format/time/hours': '{{value}}',
    'format/time/minutes': '{{value}}',
    'format/time/seconds': '{{value}}',
    'player/unavailable': '{{language}}',
    'search/couldNotFind': '{{keywords}}',
  },
};

const PLACEHOLDER = /%\d\$s|%\{\w+\}|\{\{\w+\}\}|\{\w+\}|\[(?:language|talk title)\]/g;
/**
 * Sorted, since a translation may need its placeholders in another order than English.
 */
const placeholdersOf = (text: string) => (text.match(PLACEHOLDER) ?? []).sort().join(' ');

/**
 * One name that is no plural category makes it an ordinary group, whose texts are then checked one
 * by one.
 */
const hasForms = (node: Catalogue) =>
  Object.keys(node).every((name) => PLURAL_CATEGORIES.some((category) => category === name));

/** The texts by path; the forms of a plural group by category. */
function textsOf(group: Catalogue, prefix = ''): [string, string | Catalogue][] {
  return Object.entries(group).flatMap(([name, node]): [string, string | Catalogue][] =>
    typeof node === 'string' || hasForms(node) ? [[prefix + name, node]] : textsOf(node, `${prefix}${name}/`),
  );
}

/**
 * In a plural group the form "other" speaks for the English placeholders.
 */
const english = Object.fromEntries(
  textsOf(en).map(([path, text]) => [path, placeholdersOf(typeof text === 'string' ? text : String(text.other))]),
);

test.each(languages.codes)('%s has every text, its placeholders and its plural forms', (locale) => {
  const expected: Record<string, string | undefined> = { ...english, ...DIFFERENT[locale] };
  const counts = Array.from({ length: 130 }, (_, i) => i + 1);
  // The categories that the language's own rule gives for 1 to 130, so a catalogue needs just the
  // forms that these counts call for.
  const forms = new Set(counts.map((count) => pluralization[locale]?.(count)[0]));

  const own = textsOf(languages.find(locale)?.texts ?? {}).map(([path, text]) => {
    if (typeof text === 'string') return [path, text.trim() ? placeholdersOf(text) : expected[path]]; // else English shows
    const found = Object.values(text).map((form) => placeholdersOf(String(form)));
    const lacking = [...forms].filter((form) => !form || !text[form]);
    // Forms that agree shrink to one entry, as in English. A lacking one makes the texts differ:
    // "{{count}} and few" is not "{{count}}".
    return [path, [...new Set(found), ...lacking].join(' and ')];
  });
  // `toEqual` treats an undefined property like an absent one, which is how `undefined` in
  // `DIFFERENT` allows a text to be lacking.
  expect(Object.fromEntries(own)).toEqual(expected);
});

// 21 tells the rules apart: Russian takes the form of 1 again, Polish the form of 5.
test.each([
  ['ru', '0 выпусков, 1 выпуск, 2 выпуска, 5 выпусков, 11 выпусков, 21 выпуск, 100 выпусков'],
  ['pl', '0 odcinków, 1 odcinek, 2 odcinki, 5 odcinków, 11 odcinków, 21 odcinków, 100 odcinków'],
  ['cs', '0 epizod, 1 epizoda, 2 epizody, 5 epizod, 11 epizod, 21 epizod, 100 epizod'],
  ['ar', '٠ حلقة, ١ حلقة, ٢ حلقتان, ٥ حلقات, ١١ حلقة, ٢١ حلقة, ١٠٠ حلقة'],
])('episodes are counted as one counts in %s', (locale, texts) => {
  setAppLocale(locale);
  const counted = [0, 1, 2, 5, 11, 21, 100].map((count) => t('myLibrary.keepListening.headerCount', { count }));
  expect(counted.join(', ')).toBe(texts);
});
