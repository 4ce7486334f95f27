/*
 * Checks which stream is played for a choice of voice, first on the bare rule and then on a whole
 * session. `playDubbed` stands in for the provider's hook: it writes `session.dubbing` by hand and
 * touches the store, whereupon the session derives its address anew. The tests then read
 * `sourceUrl`, the cover over the picture, the analytics calls and the language picker.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Analytics } from '@/analytics/Analytics';
import { buildPlaylistItem } from '../playlistItems';
import { testTalk } from '../testTalks';
import { useVideoPickerStore } from '../videoPickerStore';
import { createVideoSession } from './createVideoSession';
import { resolveDubbedSource } from './dubbedAudio';
import type { DubbingInputs } from './types';

// The app's language decides which voice a first toggle picks; the rest of the module stays real.
vi.mock('@/i18n/runtime', async (original) => ({ ...(await original<object>()), getCurrentLocale: () => 'fr' }));

vi.mock('@/data/database/front', () => ({ getLiveStoreDatabase: async () => null }));

const STREAMS = { en: 'https://m/en', fr: 'https://m/fr', de: 'https://m/de' };

// The cover over the picture is lifted by a timer, which the tests move on by hand.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

// The columns are the loaded address, whether dubbing is on, the language and the address
// expected. A dubbed address leads back to the `en` one when dubbing is off, a missing language
// falls back to the base stream, and an address outside the list is left as it is.
test.each([
  ['off', 'https://m/en', false, 'fr', 'https://m/en'],
  ['on', 'https://m/en', true, 'fr', 'https://m/fr'],
  ['off, where the dubbed stream was loaded', 'https://m/fr', false, 'fr', 'https://m/en'],
  ['another language than the loaded one', 'https://m/fr', true, 'de', 'https://m/de'],
  ['a language that the talk lacks', 'https://m/en', true, 'ko', 'https://m/en'],
  ['a stream that nobody knows', 'https://m/other', true, 'en', 'https://m/other'],
])('the stream for dubbed audio: %s', (_name, source, isEnabled, language, expected) => {
  expect(resolveDubbedSource(source, STREAMS, isEnabled, language)).toBe(expected);
});

/** Talk 1 plays; what is chosen comes back to the session as the provider's hook would hand it over. */
function playDubbed(choice: Partial<DubbingInputs['preference']> = {}) {
  const session = createVideoSession();
  const { ui } = session;
  const choose = (change: Partial<DubbingInputs['preference']>) => {
    session.dubbing = { ...session.dubbing, preference: { ...session.dubbing.preference, ...change } };
    // An empty change still makes the store notify its listeners, and so the session reads the new
    // preference. Without it the record would have changed with no effect on the address.
    ui.setState({});
  };
  // Set before `start`, and for the same talk id 1, so that the streams are known from the moment
  // the talk loads.
  session.dubbing = {
    videoId: 1,
    data: { hasDubbedStreams: true, dubbedStreams: STREAMS, subtitlesMetadataUrl: 'https://m/list' },
    preference: {
      preferredLanguage: null,
      vocariEnabled: false,
      isFirstTime: true,
      isHydrated: true,
      switchLanguage: (preferredLanguage) => choose({ preferredLanguage }),
      // Any choice, also the one to turn it off, ends the first time.
      setVocariEnabled: (vocariEnabled) => choose({ vocariEnabled, isFirstTime: false }),
      ...choice,
    },
  };
  void ui.getState().start({ uri: STREAMS.en }, { videoId: 1 });
  return { ui, session };
}
const events = () => {
  const toggle = vi.spyOn(Analytics, 'logVocariToggleEvent').mockResolvedValue(undefined);
  const language = vi.spyOn(Analytics, 'logSetDubbedLanguageEvent').mockResolvedValue(undefined);
  return { toggle, language };
};

test('turned on for the first time, a talk goes on in the app’s language, and the change is covered for 4 s at most', () => {
  const { toggle } = events();
  const { ui } = playDubbed();
  ui.getState().setVocariAnalyticsGetter(() => ({ talk_id: '1' }));
  // On a first toggle the stored language is passed over for the app's: `fr` is among the talk's
  // streams, so it is stored, turned on and loaded.
  ui.getState().toggleVocari(true);
  expect(ui.getState()).toMatchObject({ sourceUrl: STREAMS.fr, vocariEnabled: true, isSwitchingLanguage: true });
  expect(toggle.mock.lastCall).toEqual([
    { talk_id: '1', vocari_toggle_state: true, vocari_toggle_previous_state: false, dubbed_language: 'fr' },
  ]);
  vi.advanceTimersByTime(4_000);
  expect(ui.getState().isSwitchingLanguage).toBe(false);
  // The original counts as a language with dubbing off, so this turns the voice off and returns to
  // the talk's own stream.
  ui.getState().commitLanguage('en');
  expect(ui.getState()).toMatchObject({ sourceUrl: STREAMS.en, vocariEnabled: false });
});

test('a language chosen in the sheet turns dubbed audio on; where the app’s isn’t offered the sheet opens', () => {
  const { toggle, language } = events();
  const { ui, session } = playDubbed();
  ui.getState().commitLanguage('de');
  expect(ui.getState()).toMatchObject({ sourceUrl: STREAMS.de, selectedLanguage: 'de' });
  // Dubbing was off before, so choosing `de` reports both the toggle and the language.
  expect([toggle.mock.calls.length, language.mock.lastCall]).toEqual([1, [{ dubbed_language: 'de' }]]);

  const { fr: _, ...withoutFrench } = STREAMS;
  // Set back to a first time by hand, as the choice above ended it. With `fr` gone from the
  // streams, the app's language can't be picked without asking.
  session.dubbing = {
    ...session.dubbing,
    data: { hasDubbedStreams: true, dubbedStreams: withoutFrench, subtitlesMetadataUrl: null },
    preference: { ...session.dubbing.preference, isFirstTime: true, preferredLanguage: null },
  };
  ui.setState({});
  ui.getState().toggleVocari(true);
  expect(useVideoPickerStore.getState().showVocariLanguagePicker).toBe(true);
});

test('the address changes with the talk in one update; a talk on the device has one voice', () => {
  const { ui } = playDubbed({ vocariEnabled: true, preferredLanguage: 'fr' });
  expect(ui.getState().sourceUrl).toBe(STREAMS.fr);
  const seen = new Set<string>();
  ui.subscribe(({ sourceUrl, videoData }) => seen.add(`${videoData?.videoId} ${sourceUrl}`));
  void ui.getState().start({ uri: 'https://m/2' }, { videoId: 2 });
  expect([...seen]).toEqual(['2 https://m/2']);
  // The dubbing data is about talk 1 again, so the local address alone is what rules the other
  // voices out.
  void ui.getState().start({ uri: 'http://127.0.0.1:81/1/video.m3u8' }, { videoId: 1 });
  expect(ui.getState()).toMatchObject({ hasDubbedStreams: false, sourceUrl: 'http://127.0.0.1:81/1/video.m3u8' });
});

test('while the next talk’s address is looked for, the ended one keeps its voice, and so doesn’t begin anew', async () => {
  const { ui, session } = playDubbed({ vocariEnabled: true, preferredLanguage: 'fr' });
  const item = buildPlaylistItem(testTalk('2', { url: 'https://m/2' }), {
    recommendedList: [],
    isAuthenticated: false,
  });
  session.following.next = { data: { id: '2', url: 'https://m/2' }, item };
  const isThere = ui.getState().watchNext();
  // The new talk's id is there, but the source is still the one left behind. Derived plainly, talk
  // 2 would have no known voices and the address would fall from `fr` to `en`, which would load
  // the ended talk again.
  expect(ui.getState()).toMatchObject({ videoData: { videoId: 2 }, sourceUrl: STREAMS.fr });
  await isThere;
  expect(ui.getState().sourceUrl).toBe('https://m/2');
  // An empty source must empty the address too, and not count as the source left behind.
  ui.getState().setSource(undefined);
  expect(ui.getState().sourceUrl).toBeUndefined();
});
