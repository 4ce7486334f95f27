import { expect, test, vi } from 'vitest';
import { createVideoSession } from '../session/createVideoSession';
import { offerSubtitles } from '../session/subtitles';
import { resolveAvailableSubtitlesWithLabels } from '../subtitles/subtitleChoice';
import { chooseViewLanguages } from './useTextTracks';

vi.mock('../subtitles/subtitleChoice', async (original) => ({
  ...(await original<object>()),
  resolveAvailableSubtitlesWithLabels: vi.fn(),
}));

test.each<[string, readonly string[], readonly string[] | undefined, readonly string[], readonly string[] | undefined]>(
  [
    ['a stream with tracks', ['en', 'fr'], undefined, ['en', 'fr'], ['en', 'fr']],
    ['a stream without any', [], undefined, [], undefined],
    [
      'a download that lists more than came with it',
      ['en', 'de', 'pt-BR'],
      ['en', 'pt-br'],
      ['en', 'pt-BR'],
      ['en', 'pt-BR'],
    ],
    ['a download whose files nobody lists', [], ['en'], ['en'], ['en']],
    ['a download without files', ['en'], [], [], []],
    ['a download with other files', ['de'], ['en'], [], undefined],
  ],
)('subtitles of %s', (_name, languages, offered, atLoad, later) => {
  expect(chooseViewLanguages({ languages, isLoad: true }, offered)).toEqual(atLoad);
  expect(chooseViewLanguages({ languages, isLoad: false }, offered)).toEqual(later);
});

test('subtitles that somebody turned off stay off with another voice, until another talk begins', async () => {
  const session = createVideoSession();
  const { ui } = session;
  const offer = async (codes: readonly string[]) => {
    const availableSubtitles = codes.map((code) => ({ code, label: code }));
    vi.mocked(resolveAvailableSubtitlesWithLabels).mockResolvedValue({ availableSubtitles, selectedCode: 'fr' });
    offerSubtitles(session, codes);
    await expect.poll(() => ui.getState().availableSubtitles).toBe(availableSubtitles);
    return ui.getState().selectedSubtitle;
  };
  void ui.getState().start({ uri: 'https://media/1' }, { videoId: 1 });
  expect(await offer(['fr'])).toBe('fr');
  ui.getState().setSelectedSubtitle('off');
  expect(await offer(['fr', 'de'])).toBe('off');
  void ui.getState().start({ uri: 'https://media/2' }, { videoId: 2 });
  expect(await offer(['fr'])).toBe('fr');
});

test('a list that arrives late leaves alone what was chosen meanwhile, and another talk altogether', async () => {
  const { ui, ...session } = createVideoSession();
  const answer = { availableSubtitles: [{ code: 'fr', label: 'French' }], selectedCode: 'fr' };
  vi.mocked(resolveAvailableSubtitlesWithLabels).mockResolvedValue(answer);
  offerSubtitles({ ui, ...session }, ['fr']);
  ui.getState().setSelectedSubtitle('de');
  await expect.poll(() => ui.getState().availableSubtitles).toBe(answer.availableSubtitles);
  expect(ui.getState().selectedSubtitle).toBe('de');

  vi.mocked(resolveAvailableSubtitlesWithLabels).mockResolvedValue({ availableSubtitles: [], selectedCode: 'off' });
  offerSubtitles({ ui, ...session }, [])();
  await Promise.resolve();
  expect(ui.getState().availableSubtitles).toBe(answer.availableSubtitles);
});
