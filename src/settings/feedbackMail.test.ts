/*
 * Builds a mail link, parses it back with `URL` and compares subject and body with what went in.
 * The body is spelled out in full, so a changed label, order or blank line in the diagnostics
 * fails the test.
 */
import { expect, it } from 'vitest';
import { type Diagnostics, diagnosticsBlock, mailLink } from './feedbackMail';

/**
 * Several values are edge cases: a version of 0 prints as nothing, a missing subtitle name as
 * "off", and null recommendations as "null".
 */
const FACTS: Diagnostics = {
  nowMs: 1_700_000_000_000,
  packageName: 'example.vyk',
  appVersion: '1.2',
  buildNumber: '34',
  deviceName: "Ada's phone",
  model: 'M',
  osName: 'Android',
  osVersion: '15',
  brand: 'b',
  networkType: 'wifi',
  ipAddress: '',
  currentLocale: 'fr',
  appLocale: 'system',
  subtitleName: undefined,
  subtitleSetting: 'off',
  systemLocale: 'fr',
  videoSyncVersion: 1_699_999_999_999,
  translationSyncVersion: 0,
  newRecommendations: null,
  allTalks: 'Trending',
  isAuthenticated: false,
  email: null,
};

it('writes below the text what support asks for, and keeps every character of both', () => {
  // Left unencoded, the `&` would end the parameter and the `#` would start the fragment, cutting
  // the text short.
  const text = 'Sound & picture? 100% é\nsecond line #1';
  const link = new URL(mailLink('App & feedback', text + diagnosticsBlock({ ...FACTS, email: 'ada@vyk.example' })));
  expect(link.searchParams.get('subject')).toBe('App & feedback');
  expect(link.searchParams.get('body')).toBe(`${text}


------------------------------------------

Timestamp: 1700000000000
Package Name: example.vyk
App Version: 1.2
Build Number: 34
Device: Ada's phone
Model: M
OS Name: Android
SDK Version: 15
Brand: b
Network Type: wifi
IP Address: 
Language - App: fr (system)
Language - Subtitle: off off
Language - System: fr
Video Version: 1699999999999
Translation Version: 
Notification - Recommendations: null
Notifications - New Talks: Trending
Authenticated: no
Email: ada@vyk.example
`);
  // Without an email its line is empty but keeps its newline, hence two at the end.
  expect(diagnosticsBlock(FACTS).endsWith('Authenticated: no\n\n')).toBe(true);
});
