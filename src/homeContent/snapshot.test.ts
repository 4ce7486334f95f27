/*
 * Pins down when a stored home record is accepted, when it falls due, which key it gets and what a
 * new account starts with. Cases change only the fields they are about, on records from the test
 * helpers. Only the parsing test sets the clock, because the parser reads the time itself.
 */
import { expect, it, vi } from 'vitest';
import {
  createLoginSnapshot,
  getHomeSnapshotStorageKey,
  type HomeSnapshot,
  isHomeSnapshotDue,
  normalizeHomeLocale,
  parseHomeSnapshot,
  pendingStorageKey,
} from './snapshot';
import { homeData, homeSnapshot, talk } from './testHome';

const HOUR_MS = 3_600_000;

it('takes back what it stored, and nothing that is damaged or somebody else’s', () => {
  vi.useFakeTimers({ now: 1_000_000 });
  const whole = homeSnapshot();
  expect(parseHomeSnapshot(JSON.stringify(whole), 'anonymous', 'en')).toEqual(whole);
  // With the clock at 1,000,000, an appliedAt of 1,000,001 lies one millisecond ahead and is
  // refused.
  const damaged: readonly Record<string, unknown>[] = [
    { schemaVersion: 2 },
    { identity: '412' },
    { locale: 'fr' },
    { appliedAt: 1_000_001 },
    { appliedAt: -1 },
    { appliedAt: null },
    { maxAgeKind: 'long' },
    { data: null },
    { data: { ...whole.data, ribbonContents: { newest: [] } } },
    { data: { ...whole.data, ribbonContents: { ...whole.data.ribbonContents, 60: [{ id: 3 }] } } },
    { data: { ...whole.data, videosFromNewest: [null] } },
  ];
  for (const change of damaged) {
    expect(parseHomeSnapshot(JSON.stringify({ ...whole, ...change }), 'anonymous', 'en'), JSON.stringify(change)).toBe(
      null,
    );
  }
  // The empty text is turned away before parsing, the cut-off one throws inside it, and "null" and
  // "[]" parse but are no records.
  for (const text of [null, undefined, '', 'null', '{"schema', '[]'])
    expect(parseHomeSnapshot(text, 'anonymous', 'en')).toBe(null);
  vi.useRealTimers();
});

// The limit itself counts as due: 2 × 24 = 48 hours for short, 7 × 24 = 168 for normal.
it.each<[HomeSnapshot['maxAgeKind'], number, boolean]>([
  ['short', 47, false],
  ['short', 48, true],
  ['normal', 167, false],
  ['normal', 168, true],
])('%s content is due after its time: %i hours', (maxAgeKind, hours, isDue) => {
  expect(isHomeSnapshotDue(homeSnapshot({ maxAgeKind, appliedAt: 0 }), hours * HOUR_MS)).toBe(isDue);
});

it('keeps readers and languages apart, whatever their names', () => {
  expect(getHomeSnapshotStorageKey('anonymous', 'en')).toBe('@home_snapshot_v3:anonymous:en');
  expect(pendingStorageKey('412', normalizeHomeLocale('pt_BR'))).toBe('@home_snapshot_v3:412:pt-br:pending');
  // Unescaped, the colon would let this key read as reader "4" with locale "en:fr".
  expect(getHomeSnapshotStorageKey('4:en', 'fr')).toBe('@home_snapshot_v3:4%3Aen:fr');
});

it('gives a new account the general part alone, for a short time', () => {
  const data = homeData({ userRecommendedVideos: [talk('9')], recommendationTokens: { 9: 'a' } });
  // The tokens key has to be absent, since toStrictEqual tells a missing key from an undefined
  // one.
  const { recommendationTokens: _, ...general } = { ...data, userRecommendedVideos: [] };
  expect(createLoginSnapshot('412', 'en', 5, data)).toStrictEqual(
    homeSnapshot({ identity: '412', appliedAt: 5, maxAgeKind: 'short', data: general }),
  );
});
