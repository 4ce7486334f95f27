/*
 * Covers both separators, script codes, and capitals; a missing code means "Off", and an unknown
 * one comes back in capitals, its underscore kept.
 */
import { expect, test } from 'vitest';
import { resolveSubtitleLabel } from './subtitleLabel';

test('a bare code gets the name of its language', () => {
  const codes = ['fr', 'fr_CA', 'pt_BR', 'zh-Hant', 'xx_yy', 'OFF', '', undefined];
  expect(codes.map(resolveSubtitleLabel)).toEqual([
    'French',
    'French (Canada)',
    'Portuguese (Brazil)',
    'Chinese (Traditional)',
    'XX_YY',
    'Off',
    'Off',
    'Off',
  ]);
});
