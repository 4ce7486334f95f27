/*
 * Checks two pure helpers that read route parameters: the toggle's state and the campaign text. No
 * mocks are set up, as neither helper waits for anything.
 */
import { expect, it } from 'vitest';
import { getToggleState, processCTAImpressionContent } from './routeContext';

/**
 * Must match the constant in routeContext.ts, which isn't exported; otherwise the rows that expect
 * 'on' would get 'off'.
 */
const TOGGLE = 'Home: [homepage-translation-toggle]';

it.each([
  [TOGGLE, 'VideoScreen', undefined, 'on'],
  ['Home: [newest]', 'VideoScreen', 'on', 'off'],
  [TOGGLE, 'SurpriseMeScreen', 'off', 'off'],
  [TOGGLE, 'SurpriseMeScreen', undefined, 'on'],
  ['Discover', 'SurpriseMeScreen', 'on', undefined],
  [undefined, 'HomeScreen', undefined, undefined],
])('from %o on %s with %o the toggle was %o', (sourceContext, name, toggleState, expected) => {
  expect(getToggleState(sourceContext, { name, params: { toggleState } })).toBe(expected);
});

it('names a campaign only when the link named all of it', () => {
  const campaign = { utm_campaign: 'a b', utm_medium: 'mail', utm_source: 'news' };
  expect(processCTAImpressionContent(campaign)).toBe('utm_campaign=a b&utm_medium=mail&utm_source=news');
  // An empty parameter counts as missing, and one missing part drops the whole text.
  expect(processCTAImpressionContent({ ...campaign, utm_source: '' })).toBeUndefined();
});
