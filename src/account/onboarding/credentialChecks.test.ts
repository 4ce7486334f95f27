/*
 * Checks the loose address pattern, which accepts an address inside a sentence, and the two ends
 * of the password scale.
 */
import { expect, it } from 'vitest';
import { emailValidation, scorePassword } from './credentialChecks';

it.each([
  ['mara@vyk.example', true],
  ['write to mara@vyk.example today', true],
  ['mara.vyk.example', false],
  ['mara @vyk.example', false],
  ['mara@vyk', false],
  ['mara@ vyk.example', false],
  ['mara@.example', false],
  [null, false],
])('%s has the form of an address: %s', (text, isAddress) => {
  expect(emailValidation(text)).toBe(isAddress);
});

it('knows common passwords for what they are', async () => {
  expect(await scorePassword('password1')).toBeLessThanOrEqual(1);
  // Four ordinary words together reach the top score, without digits or symbols.
  expect(await scorePassword('nine purple harbours sing')).toBe(4);
});
