import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { http } from '@/platform/http';
import { fetchTextOrNone } from './fetchText';
import { fetchSidecarTracks } from './sidecar';
import { getInitialSubtitleCode } from './subtitleChoice';

test('the subtitles a talk begins with', () => {
  const cases: [available: string[], selected: string | undefined, preferred: string | undefined, code: string][] = [
    [['en', 'fr'], 'fr', 'off', 'fr'],
    [['en', 'fr'], undefined, 'off', 'off'],
    [['en', 'de'], 'off', 'de', 'de'],
    [['zh-Hans'], undefined, 'zh-cn', 'zh-Hans'],
    [['pt_BR', 'en'], ' PT-br ', undefined, 'pt_BR'],
    [['fr', 'en'], 'xx', 'yy', 'en'],
    [['fr', 'de'], undefined, undefined, 'fr'],
    [[], 'fr', 'fr', 'off'],
  ];
  for (const [availableCodes, selectedSubtitle, preferredSubtitleLanguage, code] of cases)
    expect(getInitialSubtitleCode({ availableCodes, selectedSubtitle, preferredSubtitleLanguage })).toBe(code);
  const offline = { availableCodes: ['en'], preferredSubtitleLanguage: 'de', defaultOffWhenPreferredUnavailable: true };
  expect(getInitialSubtitleCode(offline)).toBe('off');
});

const answers = new Map<string, { status: number; text: string }>();

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(http, 'request').mockImplementation(({ url }) => {
    const answer = answers.get(url) ?? { status: 404, text: '' };
    return Promise.resolve({ ok: true, headers: {}, setCookie: '', url, ...answer });
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test.each([
  ['a file that is there', 200, 'WEBVTT', 'WEBVTT'],
  ['one that isn’t', 404, '', null],
  ['one that nobody may have', 403, '', null],
  ['a busy service', 429, '', 'no answer'],
  ['a failing service', 503, '', 'no answer'],
  ['the page of a hotel’s network', 200, '\n<!doctype html>', 'no answer'],
])('of %s one hears the truth', async (_case, status, text, heard) => {
  answers.set('file', { status, text });
  expect(await fetchTextOrNone({ url: 'file' }).catch(() => 'no answer')).toBe(heard);
});

test('a list names the languages whose files can be had safely', async () => {
  const subtitles = [
    { code: 'EN', webvtt: 'https://m/en.vtt' },
    { code: 'fr', webvtt: 'http://m/fr.vtt' },
    { webvtt: 'https://m/none.vtt' },
  ];
  answers.set('list', { status: 200, text: JSON.stringify({ subtitles }) });
  expect(await fetchSidecarTracks('list')).toEqual([{ language: 'en', uri: 'https://m/en.vtt' }]);
  expect(await fetchSidecarTracks('missing')).toBeNull();
});
