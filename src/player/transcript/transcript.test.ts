import { expect, test, vi } from 'vitest';
import { queryPartly } from '@/data/services/queryOnce';
import { chooseSnapPoints, getSnapPoints } from './snapPoints';
import {
  findSpokenParagraph,
  formatTimecode,
  mapCuesWithDetailedTiming,
  parseWebVTT,
  resolveInitialTranscriptLanguage,
} from './transcriptCues';
import { askForTranslation } from './useTranscriptText';

vi.mock('@/data/services/queryOnce', () => ({ queryPartly: vi.fn() }));

test('a file gives its cues in seconds, in their order and with their markup, however its lines end', () => {
  // Covers a cue with a number, hours, a setting and markup, one without text, and one with two
  // lines. The first begins at 62.5 s, later than the others, which shows that nothing is sorted.
  const file = [
    'WEBVTT',
    '2\n00:01:02.500 --> 00:01:04.000 line:0\n<i>b</i>',
    '00:01.000 --> 00:02.000\n\n00:03.000 --> 00:04.000\na\nc',
  ].join('\n\n');
  const cues = [
    { startTime: 62.5, endTime: 64, text: '<i>b</i>' },
    { startTime: 1, endTime: 2, text: '' },
    { startTime: 3, endTime: 4, text: 'a\nc' },
  ];
  expect(parseWebVTT(file)).toEqual(cues);
  expect(parseWebVTT(file.replaceAll('\n', '\r\n'))).toEqual(cues);
});

test('the same words said twice get the two times; a paragraph lasts from its first to its last timed cue', () => {
  const said = (text: string, startTime: number) => ({ text, startTime, endTime: startTime + 1 });
  const paragraphs = [
    { cues: [{ text: 'unknown' }, { text: 'yes ' }, { text: 'no' }] },
    { cues: [{ text: 'yes' }] },
    { cues: [{ text: 'yes' }] },
  ];
  // Each timing is used once: the first paragraph takes 5 and 6 and so ends at 7, the second takes
  // the 'yes' at 7, and nothing is left for the third. 'unknown' matches nothing and stays without
  // times, yet doesn't stop its neighbours.
  const times = mapCuesWithDetailedTiming(paragraphs, [said('yes', 5), said('no', 6), said('yes', 7)]).map(
    ({ startTime, endTime, cues }) => [startTime, endTime, cues.map((cue) => cue.startTime)],
  );
  expect(times).toEqual([
    [5, 7, [undefined, 5, 6]],
    [7, 8, [7]],
    [undefined, undefined, [undefined]],
  ]);
  const spoken = [{ cues: [], startTime: 5, endTime: 8 }, { cues: [] }, { cues: [], startTime: 9, endTime: 12 }];
  // 8.5 falls in the pause after paragraph 0 and still gives 0; paragraph 1 has no times and is
  // passed over.
  expect([4, 5, 8.5, 9, 20].map((timeSec) => findSpokenParagraph(spoken, timeSec))).toEqual([-1, 0, 0, 2, 2]);
});

test.each([
  ['en', [], 'fr'],
  ['en', ['es', 'en'], 'es'],
  ['fr', ['es', 'fr'], 'fr'],
  ['fr', ['es', 'fr'], 'ja'],
])('opens in %s of %j for an app in %s', (expected, codes, appLocale) => {
  // English wins wherever it is offered, or when nothing is; then the app's own language. For 'ja'
  // the names decide: French sorts before Spanish, though by code 'es' would come first.
  const names: Record<string, string> = { en: 'English', es: 'Spanish', fr: 'French' };
  const languages = codes.map((code) => ({ languageCode: code, languageName: names[code] ?? '', endonym: '' }));
  expect(resolveInitialTranscriptLanguage(languages, appLocale)).toBe(expected);
});

test('half an answer tells nothing of a transcript, and a fault in something else takes none away', async () => {
  const ask = async (data: object | undefined, hasErrors: boolean) => {
    vi.mocked(queryPartly).mockResolvedValue({ data, hasErrors });
    // A rejection becomes a text, so that it can be told from null, which means a full answer
    // without a translation.
    return await askForTranslation('1', 'en').catch(() => 'no answer');
  };
  const translation = { id: '7' };
  expect(await ask({ translation, video: null }, true)).toBe(translation);
  expect(await ask({ translation: null, video: {} }, false)).toBeNull();
  expect(await ask({ translation: null, video: {} }, true)).toBe('no answer');
  expect(await ask(undefined, false)).toBe('no answer');
});

test('the sheet rests every 20 from 300 up to the picture, or in the little room there is', () => {
  // 800 - 60 - 80 - 225 - 6 leaves 429; six whole steps of 20 fit above 300, hence 420 as the
  // highest.
  expect(getSnapPoints(80, 60, 225, 800)).toEqual([300, 320, 340, 360, 380, 400, 420]);
  // The 6 makes up for the gap below the picture. Under 300 the room itself is the one height,
  // rounded down; with no room there is none.
  expect([250.5, 300, 0].map((available) => getSnapPoints(0, 0, 0, available + 6))).toEqual([[250], [300], []]);
  const bars = { header: 44, tabs: 50 };
  const highest = (width: number, height: number) => chooseSnapPoints({ ...bars, width, height }).at(-1);
  expect([highest(820, 1180), highest(1180, 820), highest(844, 390)]).toEqual([600, 300, undefined]);
  // 4503 s is 75 × 60 + 3, and 59.9 is cut rather than rounded up to a minute.
  expect([4_503, 59.9].map(formatTimecode)).toEqual(['75:03', '0:59']);
});
