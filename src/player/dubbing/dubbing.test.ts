/*
 * Checks the pure rules behind the dubbing controls: how the pill looks, how a sentence is cut,
 * where the download card stands, and when the introduction is pending. The last test also goes
 * through the key-value store and a spy on the analytics, so it depends on the order of its steps.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { Analytics } from '@/analytics/Analytics';
import { keyValue } from '@/platform/keyValue';
import { placeDownloadTooltip } from './downloadTooltipPlace';
import { dismissVocariFeatureTooltip, isOnboardingPending, readDismissed } from './featureTooltip';
import { type PillPhase, resolvePillLook } from './pill/pillLook';
import { splitIntoRuns, splitTemplate } from './splitTemplate';

afterEach(() => void vi.restoreAllMocks());

test('the pill fades step by step until somebody taps the picture; then it comes and goes with the controls', () => {
  // Starts from a talk that is ready, playing and untouched, so each expectation names just what
  // differs, and folds the two flags of the result into one word.
  const look = (phase: PillPhase, change: object = {}, isExpandedByUser = false) => {
    const playing = {
      enabled: true,
      playbackReady: true,
      controlsVisible: false,
      isPaused: false,
      userInteracted: false,
    };
    const { visible, expanded } = resolvePillLook({ ...playing, ...change }, phase, isExpandedByUser);
    return visible ? (expanded ? 'whole' : 'wordmark') : 'gone';
  };
  expect([look('full'), look('collapsed'), look('hidden')]).toEqual(['whole', 'wordmark', 'gone']);
  // Pausing brings back the whole pill from the hidden phase, and so does the user's own
  // expanding.
  expect([look('hidden', { isPaused: true }), look('hidden', {}, true)]).toEqual(['whole', 'whole']);
  const touched = { userInteracted: true };
  // After a tap the phase no longer counts: even 'full' is gone while the controls are hidden.
  expect([look('full', touched), look('full', { ...touched, controlsVisible: true })]).toEqual(['gone', 'whole']);
  expect([look('full', { enabled: false }), look('full', { playbackReady: false, isPaused: true })]).toEqual([
    'gone',
    'gone',
  ]);
});

test('a sentence is cut at its known placeholders, and no space is lost', () => {
  // `year` is not among the given names, so its braces stay in the text.
  const parts = splitTemplate('With {partner} in {year}. {learnMore}.', ['partner', 'learnMore']);
  expect(parts.map((part) => (part.type === 'text' ? part.value : [part.name]))).toEqual([
    'With ',
    ['partner'],
    ' in {year}. ',
    ['learnMore'],
    '.',
  ]);
  expect(splitTemplate('', ['partner'])).toEqual([]);
  expect(splitIntoRuns(' in two ').join('|')).toBe('\u00a0in\u00a0|two\u00a0');
  expect(splitIntoRuns(' ')).toEqual(['\u00a0']);
});

test('the card below a download button stays on the screen and points at the button, in both directions', () => {
  const anchor = { x: 300, y: 100, width: 40, height: 20 };
  const phone = { windowWidth: 390, isRtl: false };
  // The centre of the button is 320, so the card starts at 320 - 260 + 40 = 100 and the arrow at
  // 320 - 100 = 220.
  expect(placeDownloadTooltip(anchor, phone)).toEqual({ width: 260, top: 128, start: 100, arrowStart: 220 });
  // The centre is 70 and the left edge 30. Counted from the right, the card starts at 390 - 30 -
  // 260 = 100, and the arrow at 260 - 40 less its full width of 16.
  expect(placeDownloadTooltip({ ...anchor, x: 50 }, { ...phone, isRtl: true })).toEqual({
    width: 260,
    top: 128,
    start: 100,
    arrowStart: 204,
  });
  // The wanted left edge is negative and is raised to the margin of 16. The arrow would stand at
  // 20 - 16 = 4 and is raised to 16 as well.
  expect(placeDownloadTooltip({ ...anchor, x: 0 }, { ...phone, windowWidth: 280 })).toMatchObject({
    width: 248,
    start: 16,
    arrowStart: 16,
  });
});

test('the tooltip about dubbed audio is pending until it was seen, and "Got it" is kept and told once', async () => {
  const log = vi.spyOn(Analytics, 'logEvent').mockResolvedValue();
  const state = { dismissed: false, shownThisSession: false, visibleCount: 0 };
  // Being shown in this session ends the pending state only once the visible count is back at 0.
  expect([
    isOnboardingPending(state),
    isOnboardingPending({ ...state, shownThisSession: true, visibleCount: 1 }),
    isOnboardingPending({ ...state, shownThisSession: true }),
    isOnboardingPending({ ...state, dismissed: true }),
  ]).toEqual([true, true, false, false]);

  // A stored 1 is not accepted as true, so the tooltip still counts as not dismissed and the calls
  // below have something to change.
  await keyValue.set('vyk_vocari_feature_tooltip', '{"dismissed":1}');
  expect(await readDismissed()).toBe(false);
  dismissVocariFeatureTooltip();
  dismissVocariFeatureTooltip();
  expect(await readDismissed()).toBe(true);
  expect(await keyValue.get('vyk_vocari_feature_tooltip')).toBe('{"dismissed":true}');
  expect(log).toHaveBeenCalledExactlyOnceWith('feature_tooltip_dismissed', { event_interaction_context: 'VYK Vocari' });
});
