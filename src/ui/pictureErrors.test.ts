/*
 * Checks which picture failures count as expected, and how picture addresses are moved to https.
 */
import { expect, it } from 'vitest';
import { fromHttpToHttps } from './fromHttpToHttps';
import { isExpectedPictureError } from './pictureErrors';

it('passes over the failures of bad connections, by their whole text or a part that tells', () => {
  const expected = [
    'cancelled',
    'Unable to resolve host "pixmill.vyk.example": No address associated with hostname',
    'javax.net.ssl.SSLException: I/O error during system call, Connection reset by peer',
    'Failed to connect to pixmill.vyk.example/10.0.0.1:443',
  ];
  // The first of these also occurs inside an expected message above, yet is reported: that message
  // passes for its "I/O error during system call", not for its ending.
  const reported = [
    'Connection reset by peer',
    'Failed to connect to other.example',
    'The picture could not be loaded',
  ];
  expect(expected.filter(isExpectedPictureError)).toEqual(expected);
  expect(reported.filter(isExpectedPictureError)).toEqual([]);
});

it('asks for pictures over a secure connection', () => {
  // Only http is rewritten; other schemes stay, and what is not a string becomes an empty one.
  const addresses = ['http://a.example/b.jpg', 'https://a.example/b.jpg', 'file:///b.jpg', '', undefined, 7];
  expect(addresses.map(fromHttpToHttps)).toEqual([
    'https://a.example/b.jpg',
    'https://a.example/b.jpg',
    'file:///b.jpg',
    '',
    '',
    '',
  ]);
});
