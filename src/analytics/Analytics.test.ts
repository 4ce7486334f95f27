/*
 * Checks what reaches the analytics client when the app logs events, describes the person or signs
 * somebody in, and what happens when the client fails or never answers. Importing `Analytics` sets
 * the client up, so the spies are put on that same instance afterwards and see the calls that the
 * module makes. All tests share these spies and the module's session source, so both are reset
 * before each one. The rejecting, throwing and never-ending answers are queued for one call only,
 * so they don't spill into later tests.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { cleverTap } from '@/platform/cleverTap';
import { Analytics, cleanEmpty } from './Analytics';
import { mixpanelDateConverter } from './dateConverter';
import { requireMixpanel } from './mixpanelSlot';

const client = requireMixpanel();
const track = vi.spyOn(client, 'track');
const identify = vi.spyOn(client, 'identify');
const people = {
  set: vi.spyOn(client.people, 'set'),
  union: vi.spyOn(client.people, 'union'),
  remove: vi.spyOn(client.people, 'remove'),
};
const logError = vi.spyOn(ErrorTracker, 'logError').mockReturnValue();
const recordEvent = vi.spyOn(cleverTap, 'recordEvent').mockReturnValue();

beforeEach(() => {
  // Forgets the recorded calls but keeps the implementations, so `logError` and `recordEvent` stay
  // silenced.
  vi.clearAllMocks();
  Analytics.setSessionSource();
});

const lastEvent = () => track.mock.lastCall;

// Only null and undefined count as empty. The object in `e` loses its `f` but stays as `{}`, since
// items are filtered before their own content is cleaned.
it('copies without empty values at every depth and leaves dates alone', () => {
  const date = new Date(0);
  const given = { a: null, b: { c: undefined, d: 1, e: [null, { f: null }] }, g: '', h: false, i: 0, date };
  const before = structuredClone(given);
  expect(cleanEmpty(given)).toEqual({ b: { d: 1, e: [{}] }, g: '', h: false, i: 0, date });
  expect(given).toEqual(before);
});

describe('a free-form event', () => {
  it('carries where the stay began, which build it is and the language, but the caller may name another', async () => {
    Analytics.setSessionSource('deeplink');
    // The caller's "fr" wins over the locale, while both "x" values lose to what the module itself
    // knows, and the null is dropped.
    await Analytics.logEvent('deeplink', {
      system_language: 'fr',
      session_source: 'x',
      dev_build_version: 'x',
      a: null,
    });
    expect(lastEvent()).toEqual([
      'deeplink',
      { system_language: 'fr', session_source: 'deeplink', dev_build_version: BUILD_VERSION },
    ]);
    Analytics.setSessionSource('');
    await Analytics.logEvent('app_resume');
    expect(lastEvent()?.[1]).toMatchObject({ session_source: 'direct', system_language: 'en' });
  });

  it('that fails is reported and nothing else', async () => {
    track.mockRejectedValueOnce(new Error('away'));
    await Analytics.logEvent('app_resume');
    // `logEvent` has already fulfilled by then, so the report may come later and has to be waited
    // for.
    await vi.waitFor(() => expect(logError).toHaveBeenCalledOnce());
    expect(logError.mock.lastCall?.[0]).toBe('Analytics.logEvent(app_resume)');
  });
});

describe('an event with a helper', () => {
  it('keeps null, drops what is absent and sends its date as a text, also to campaigns', async () => {
    // Unlike in a free-form event, null survives here. 86,400,000 ms is one day after the start of
    // 1970, hence January 2; the campaign's `payload` still has the number.
    const given = { talk_id: null, topic: undefined, video_post_date: 86_400_000 };
    await Analytics.logScreenViewEvent(given);
    const sent = { system_language: 'en', talk_id: null, video_post_date: '1970-01-02T00:00:00.000Z' };
    expect(lastEvent()).toEqual(['screen_view', sent]);
    expect(recordEvent).toHaveBeenCalledWith('screen_view', { payload: given, ...sent });
  });

  it('never fails outwards', async () => {
    // Throws straight away instead of rejecting, so a handler on the returned promise alone
    // wouldn't catch it.
    track.mockImplementationOnce(() => {
      throw new Error('no client');
    });
    await expect(Analytics.logDeepLinkEvent({ screen: 'VideoScreen' })).resolves.toBeUndefined();
    expect(logError).toHaveBeenCalledOnce();
  });

  it('keeps nobody waiting', async () => {
    // These promises never settle: if either call waited for the client, the test would time out.
    track.mockReturnValueOnce(new Promise(() => {}));
    people.set.mockReturnValueOnce(new Promise(() => {}));
    await Analytics.logTalkAddToLikeEvent({});
    await Analytics.setUserProperties();
  });

  it('can be called by its key', () => {
    Analytics.logMixpanelEvent('player_95_progress_time', {});
    // Read without awaiting anything, so the event has to reach `track` within the call itself.
    expect(lastEvent()?.[0]).toBe('player95_progress_time');
  });
});

// 0 gives nothing although it is a valid time, because every falsy value is turned away first. A
// text with a date alone is read as UTC, so the last row holds in any time zone.
it.each([
  [0, undefined],
  ['', undefined],
  ['soon', undefined],
  [new Date(Number.NaN), undefined],
  [{ toISOString: () => 'own' }, 'own'],
  [true, undefined],
  ['2020-02-03', '2020-02-03T00:00:00.000Z'],
])('reads %o as a date', (value, expected) => {
  expect(mixpanelDateConverter(value)).toBe(expected);
});

describe('the person', () => {
  it('gathers what was searched for, one value at a time', async () => {
    await Analytics.setUserProperties({
      sort_order: 'newest',
      content_discovery_topic_s: ['art', 'sea'],
      content_discovery_search_term_s: 'whales',
    });
    expect(people.set).toHaveBeenCalledExactlyOnceWith({ system_language: 'en', sort_order: 'newest' });
    // The search term comes first although it was given last, and each topic gets a call of its
    // own.
    expect(people.union.mock.calls).toEqual([
      ['content_discovery_search_term_s', ['whales']],
      ['content_discovery_topic_s', ['art']],
      ['content_discovery_topic_s', ['sea']],
    ]);
  });

  it('is reached by push, or no longer', async () => {
    await Analytics.logNotificationBannerReachableByEvent(['mobile push'], 'ADD');
    // The action is case-sensitive: "add" in lower case removes. `union` takes a list, `remove`
    // the bare value.
    await Analytics.logNotificationBannerReachableByEvent('mobile push', 'add');
    expect(people.union).toHaveBeenCalledExactlyOnceWith('reachable_by', ['mobile push']);
    expect(people.remove).toHaveBeenCalledExactlyOnceWith('reachable_by', 'mobile push');
  });

  it('is nobody without an id', async () => {
    await Analytics.setUserId('');
    expect(identify).not.toHaveBeenCalled();
  });
});
