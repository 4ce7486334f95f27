/*
 * Drives the Apollo client and its links for real, with only the platform's `http.request`
 * stubbed, so the tests see exactly what would leave the app and what the cache makes of an
 * answer. The client, its cache and the cookie source are shared by the whole module: the hooks
 * reset the stub and the cookie source before or after each test, while the cache lives on until
 * `resetGraphQLClient` is called. Tests that depend on remembered results therefore fill or clear
 * the cache themselves.
 */
import { gql } from '@apollo/client';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { http } from '@/platform/http';
import type { HttpAnswer } from '@/platform/http/types';
import { client, resetGraphQLClient } from './graphql';
import { queryOnce } from './queryOnce';
import { setUserCookieSource } from './userCookie';

const query = gql`
  query Talk($id: ID!) {
    video(id: $id) {
      id
      title
    }
  }
`;
/**
 * The body travels as text because `send` builds its `Response` from `text`, and Apollo parses the
 * JSON from there.
 */
const answer = (body: unknown, status = 200): HttpAnswer => ({
  ok: true,
  status,
  text: JSON.stringify(body),
  headers: { 'content-type': 'application/json' },
  setCookie: '',
  url: '',
});
/**
 * `__typename` and `id` let the cache file each answer under the same entity, so a later title
 * replaces the earlier one instead of standing beside it.
 */
const talk = (title: string) => ({ data: { video: { __typename: 'Video', id: '1', title } } });
const request = vi.spyOn(http, 'request');
const logged = vi.spyOn(console, 'error');

// Resetting drops recorded calls and queued one-time answers, so `mock.calls[0]` is the running
// test's own first request. The default answer has to be given again after it.
beforeEach(() => {
  request.mockReset().mockResolvedValue(answer(talk('One')));
  logged.mockReset().mockReturnValue();
});
// The source is module state; without this the signed-in case would hand its cookie to later
// tests.
afterEach(() => setUserCookieSource(() => null));

describe('a request', () => {
  it.each([
    ['of a guest', null, 'caller=1'],
    ['of a signed-in user', 'session=1', 'session=1'],
  ])('%s carries the right cookie and the version', async (_case, userCookie, expected) => {
    setUserCookieSource(() => userCookie);
    // The caller's spelling differs on purpose: `send` adds `Cookie` with a capital, so a
    // lower-case `cookie` would survive beside it if names were compared exactly.
    const headers = { cookie: 'caller=1', 'X-VYK-app-version': 'forged', 'x-own': 'kept' };
    await client.query({ query, variables: { id: '1' }, context: { headers } });
    const sent = request.mock.calls[0]?.[0];
    // Pairs rather than an object, because an object would hide two headers whose names differ
    // only in case.
    const byName = Object.entries(sent?.headers ?? {}).map(([name, value]) => [name.toLowerCase(), value]);
    expect(byName.filter(([name]) => name === 'cookie')).toEqual([['cookie', expected]]);
    expect(Object.fromEntries(byName)).toMatchObject({
      'content-type': 'application/json',
      'x-own': 'kept',
      'x-vyk-app-version': expect.not.stringContaining('forged'),
      'x-vyk-build-number': expect.any(String),
    });
    // A substring of the serialised JSON is compared, so the order of `operationName` and
    // `variables` counts.
    expect(sent?.body).toEqual({ text: expect.stringContaining('"operationName":"Talk","variables":{"id":"1"}') });
  });

  it('brings data and errors together; only a dead connection makes it fail', async () => {
    // The client's `all` error policy for queries is what lets a partial answer resolve with both
    // parts.
    request.mockResolvedValueOnce(answer({ ...talk('One'), errors: [{ message: 'no speaker', path: ['video'] }] }));
    const { data, errors } = await client.query({ query, variables: { id: '1' } });
    expect([data.video.title, errors?.[0]?.message]).toEqual(['One', 'no speaker']);
    // `send` turns this failure into a thrown `TypeError` with the same message, which Apollo
    // treats as a network error.
    request.mockResolvedValueOnce({ ok: false, reason: 'noNetwork', message: 'offline' });
    await expect(client.query({ query, variables: { id: '1' } })).rejects.toThrow('offline');
    // Comparing only the text before the first colon leaves the details free, but requires exactly
    // one line of each kind, in this order.
    expect(logged.mock.calls.map(([line]) => String(line).split(':')[0])).toEqual([
      '[GraphQL error]',
      '[Network error]',
    ]);
  });
});

it('shows what it knows, then what is new; nothing is known after a reset', async () => {
  await client.query({ query, variables: { id: '1' } });
  const titles = async () => {
    const seen: unknown[] = [];
    const watching = client
      .watchQuery({ query, variables: { id: '1' } })
      .subscribe(({ data }) => data?.video && seen.push(data.video.title));
    // The cached title arrives before the network's, so the wait ends on the new one and `seen`
    // holds both by then.
    await vi.waitFor(() => expect(seen).toContain('New'));
    watching.unsubscribe();
    return seen;
  };
  request.mockResolvedValue(answer(talk('New')));
  expect(await titles()).toEqual(['One', 'New']);
  await resetGraphQLClient();
  // With the store cleared there is no cached `One` to emit first, so the network's title is the
  // only one seen.
  expect(await titles()).toEqual(['New']);
});

it('what is asked for everybody is not lost to a sign-out', async () => {
  // The 50 ms delay keeps the request in flight while the reset runs. `setTimeout` passes its
  // third argument on to `resolve`.
  request.mockReturnValueOnce(new Promise((resolve) => setTimeout(resolve, 50, answer(talk('One')))));
  // Deliberately not awaited: Apollo's `clearStore` rejects its own running queries, and this one
  // has to outlive that.
  const asked = queryOnce(query, { id: '1' });
  await resetGraphQLClient();
  expect(await asked).toEqual(talk('One').data);
});
