/*
 * Checks what the devices client sends and how it reports the outcome. The platform's request
 * function is replaced by a spy, so paths, headers and the translation of answers run for real
 * above it. One table compares requests written as a single line, the other pairs raw answers with
 * the results that callers see. The last test covers the file names of downloads.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { http } from '@/platform/http';
import type { HttpAnswer } from '@/platform/http/types';
import { devicesApi } from './devicesApi';
import { DEVICES_API, DOWNLOAD_SERVICE } from './endpoints';

/**
 * Here ok means only that an answer arrived, so it stays true for a 404 or 502; the client judges
 * the status.
 */
const answer = (status: number, text: string): HttpAnswer => ({
  ok: true,
  status,
  text,
  headers: { 'x-served': 'yes' },
  setCookie: '',
  url: '',
});
const request = vi.spyOn(http, 'request');
// The void matters: the mock is itself a function, and a function returned from this hook would be
// called as its cleanup.
beforeEach(() => void request.mockReset().mockResolvedValue(answer(200, '{}')));

/**
 * The slash shows that the token travels unencoded in its header.
 */
const token = 'to/ken';
// Each row holds a name, the call, the expected "METHOD path body" and the token. An ampersand in
// a search text must arrive as %26, or the text could set its own limit; likewise the slash in an
// id becomes %2F and stays within its path segment.
it.each([
  ['search', () => devicesApi.search(), 'GET /v2/search?q=vyk&limit=10', undefined],
  [
    'a search text',
    () => devicesApi.search('a&limit=9 #$&', 5),
    'GET /v2/search?q=a%26limit%3D9%20%23%24%26&limit=5',
    undefined,
  ],
  [
    'a slug',
    () => devicesApi.getVideoById('jo_why-we_sing'),
    'GET /v2/videos/jo_why-we_sing/react_native_v2.json',
    undefined,
  ],
  [
    'an id that is none',
    () => devicesApi.getViewsById('../1?x='),
    'GET /v1/videos/..%2F1%3Fx%3D/viewcount/react_native_v1.json',
    undefined,
  ],
  ['a session', () => devicesApi.createSession(), 'POST /v1/users/session/new/react_native_v1.json {}', undefined],
  ['a list', () => devicesApi.addFavorite(7, token), 'POST /v1/favorites/t/7/react_native_v1.json {}', token],
  ['a list entry', () => devicesApi.removeQueue(7, token), 'DELETE /v1/queue/t/7/react_native_v1.json', token],
  ['sign-in', () => devicesApi.signIn(token), 'POST /v1/users/signin/react_native_v1.json', token],
  [
    'an account',
    () => devicesApi.setDeletedUser(token, 'u 1'),
    'POST /v1/users/u%201/deactivate/react_native_v1.json {}',
    token,
  ],
  ['an address', () => devicesApi.getVars('a+b@c.de'), 'GET /v1/sailthru/get_vars?email=a%2Bb%40c.de', undefined],
  [
    'recommendations',
    () => devicesApi.getPersonalizedContent('s', 'c&k', 3),
    'GET /v1/sailthru/get_personalized_content?sailthru_cookie=c%26k&section_id=s&talk_id=3',
    undefined,
  ],
] as const)('asks for %s', async (_case, ask, expected, sentToken) => {
  await ask();
  // The fallback makes a request that was never sent fail at the comparison below.
  const { method = 'GET', url, body, headers = {}, timeoutMs } = request.mock.calls[0]?.[0] ?? { url: '' };
  // A call without a JSON body adds nothing, which sets sign-in apart from the posts that send {}.
  const sent = body && 'json' in body ? ` ${JSON.stringify(body.json)}` : '';
  expect(`${method} ${url.replace(DEVICES_API.domain, '')}${sent}`).toBe(expected);
  // For unsigned calls the expected token is undefined, so the header must be missing.
  expect(headers['X-Access-Token']).toBe(sentToken);
  expect(headers).toMatchObject({
    'Cache-Control': 'no-cache',
    'X-VYK-app-version': expect.any(String),
    'X-VYK-build-number': expect.any(String),
  });
  expect(timeoutMs).toBe(10_000);
});

// A body that is not JSON is handed on as text, and a 304 counts as a failure. The rows without a
// status never reached an answer.
it.each([
  [answer(200, '{"value":3}'), { ok: true, status: 200, data: { value: 3 } }],
  [answer(204, ''), { ok: true, status: 204, data: '' }],
  [answer(404, '{"error":"gone"}'), { ok: false, status: 404, problem: 'CLIENT_ERROR', data: { error: 'gone' } }],
  [answer(502, '<html>'), { ok: false, status: 502, problem: 'SERVER_ERROR', data: '<html>' }],
  [answer(304, ''), { ok: false, status: 304, problem: 'UNKNOWN_ERROR' }],
  [
    { ok: false, reason: 'timeout', message: '' },
    { ok: false, problem: 'TIMEOUT_ERROR' },
  ],
  [
    { ok: false, reason: 'unreachable', message: '' },
    { ok: false, problem: 'CONNECTION_ERROR' },
  ],
  [
    { ok: false, reason: 'noNetwork', message: '' },
    { ok: false, problem: 'NETWORK_ERROR' },
  ],
  [
    { ok: false, reason: 'cancelled', message: '' },
    { ok: false, problem: 'CANCEL_ERROR' },
  ],
] as const)('tells what became of a request: %j', async (given, expected) => {
  request.mockResolvedValue(given);
  const result = await devicesApi.getVideoById(1, { timeoutMs: 3_000 });
  expect(result).toMatchObject(expected);
  // Checked separately, because a partial match would not notice a superfluous status.
  expect('status' in result).toBe(given.ok);
  expect(request.mock.calls[0]?.[0].timeoutMs).toBe(3_000);
});

it('names the file of a download', () => {
  // The comparison is exact, so lower-case "sd" gets the large file, as does no quality at all.
  const qualities = ['SD', 'HD', 'sd', undefined].map((quality) => DOWNLOAD_SERVICE.buildTalkUrl(7, quality));
  expect(qualities.map((url) => url.split('/').pop())).toEqual(['180k.mp4', '1200k.mp4', '1200k.mp4', '1200k.mp4']);
});
