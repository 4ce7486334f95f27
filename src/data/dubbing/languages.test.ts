/*
 * Checks the language table and the reading of player data together, since streams are filed under
 * the codes that the table's normalising gives. Plain values go in and results are compared, with
 * no database or stored state.
 */
import { expect, test } from 'vitest';
import { DUBBED_LANGUAGES, getLanguageMeta, getSortedVocariLanguages, normalizeDubbedStreamKeys } from './languages';
import { deriveSubtitlesMetadataUrl, sanitizeVocariPlayerData, type VocariPlayerData } from './playerData';

test('codes of any spelling lead to one language', () => {
  // `en-US` has no alias and is only lowercased. `constructor` is a name that plain objects
  // inherit, so it must come back as an unknown code and not find a built-in function.
  const codes = ['PT-BR', 'ZH-Hant', 'cmn', 'arb', 'en-US', undefined, 'constructor'];
  expect(codes.map((code) => getLanguageMeta(code).code)).toEqual([
    'pt',
    'zh-cn',
    'zh-cn',
    'ar',
    'en-us',
    '',
    'constructor',
  ]);
  expect(getLanguageMeta('pt-br')).toEqual(DUBBED_LANGUAGES.pt);
  expect(getLanguageMeta('xx')).toEqual({ code: 'xx', label: 'XX', endonym: 'XX' });
  // Both spellings fold into `pt`, and the later entry wins whichever spelling it has.
  expect(normalizeDubbedStreamKeys({ 'pt-br': 'first', pt: 'second' })).toEqual({ pt: 'second' });
  expect(normalizeDubbedStreamKeys({ pt: 'first', 'pt-br': 'second' })).toEqual({ pt: 'second' });
  // A row that repeats a code would replace the earlier one and lower this count.
  expect(Object.keys(DUBBED_LANGUAGES)).toHaveLength(69);
});

test('the sheet lists main languages in their order, then the others, the original among them', () => {
  const listed = (offered: string[]) =>
    getSortedVocariLanguages(offered, 'en').map(({ code, isOriginal }) => (isOriginal ? `${code}*` : code));
  // The two Portuguese spellings appear once. Hindi is not a main language, so it follows Turkish,
  // the last of those.
  expect(listed(['tr', 'hi', 'ar', 'pt-br', 'pt'])).toEqual(['ar', 'en*', 'pt', 'tr', 'hi']);
  // Neither Hindi nor Swedish has a main place, so their codes decide: `hi` before `sv`.
  expect(listed(['sv', 'hi'])).toEqual(['en*', 'hi', 'sv']);
  expect(listed([])).toEqual(['en*']);
});

test('player data gives streams by language, secure addresses only', () => {
  const hls = (stream: unknown) => ({ resources: { hls: { stream } } });
  // In the second case the talk's own Portuguese stream replaces the dub under the same code.
  // Addresses with http and values that aren't text are dropped, and null is the result when none
  // remain. A single own address without dubs also gives null, but a map in its place is read by
  // language.
  const cases: [VocariPlayerData | null, object | null][] = [
    [
      { dubbedVideoStreams: { ar: 'https://ar', 'pt-br': 'https://pt' }, ...hls('https://own') },
      { ar: 'https://ar', pt: 'https://pt', en: 'https://own' },
    ],
    [
      { nativeLanguage: 'pt-BR', dubbedVideoStreams: { pt: 'https://dub' }, ...hls('https://own') },
      { pt: 'https://own' },
    ],
    [{ dubbedVideoStreams: { ar: 'http://ar', de: 5 } }, null],
    [{ dubbedVideoStreams: { ar: 'https://ar' } }, { ar: 'https://ar' }],
    [hls({ en: 'https://en', fr: 'http://fr' }), { en: 'https://en' }],
    [hls('https://own'), null],
    [null, null],
  ];
  for (const [playerData, streams] of cases) expect(sanitizeVocariPlayerData(playerData)).toEqual(streams);
});

test('the list of subtitles lies beside the playlist', () => {
  // Only the file name is swapped, so the query stays on the address.
  expect(deriveSubtitlesMetadataUrl('https://m/7/manifest.m3u8?v=2')).toBe('https://m/7/metadata.json?v=2');
  expect(deriveSubtitlesMetadataUrl('file:///talk.mp4')).toBeNull();
});
