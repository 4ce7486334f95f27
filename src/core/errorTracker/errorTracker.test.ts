/*
 * Checks what ErrorTracker hands to the observability service, which a mock replaces with
 * functions that write their arguments into `sdk`. Errors must arrive with secrets redacted and
 * each property turned into text, breadcrumbs as finished lines, and users as a bare id. The
 * assertions follow the calls without waiting, because the tracker reaches the mock before its
 * first await.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';

/**
 * Vitest moves `vi.mock` above the imports, so the record its factory uses has to be hoisted too.
 */
const sdk = vi.hoisted(() => ({ errors: [] as unknown[][], breadcrumbs: [] as string[], ids: [] as string[] }));
vi.mock('@/platform/observability', () => ({
  observability: {
    logHandledError: async ({ message }: Error, properties?: unknown) => void sdk.errors.push([message, properties]),
    addBreadcrumb: async (text: string) => void sdk.breadcrumbs.push(text),
    logMessage: async () => true,
    setUserIdentifier: async (id: string) => void sdk.ids.push(id),
  },
}));

import { ErrorTracker } from './ErrorTracker';

beforeEach(() => {
  // The mock looks up `sdk.errors` at call time, so a new array is enough. `ids` is not emptied,
  // and one test alone writes to it.
  sdk.errors = [];
  sdk.breadcrumbs = [];
});

/**
 * JSON.stringify throws on this object, which leads `readable` to its plain-text fallback.
 */
const cycle: Record<string, unknown> = {};
cycle.self = cycle;
const response = { headers: { Cookie: 'c' }, status: 401, config: { data: [{ accessToken: 't' }] } };
const requestError = Object.assign(new Error('401 at https://a.example/x?key=1'), {
  response: { status: 401 },
  config: { headers: { Authorization: 'Bearer t' } },
  // JSON.stringify calls toJSON before the replacer sees the value, so the replacer has to look in
  // the holder to find the Error itself.
  toJSON: () => ({ config: requestError.config }),
});

describe('what leaves with an error', () => {
  test.each([
    [
      'secrets by key',
      { password: 'p', accessToken: 't', Email: 'e', session_source: 's', _bodyInit: 'b', userId: 7 },
      {
        password: '[redacted]',
        accessToken: '[redacted]',
        Email: '[redacted]',
        session_source: '[redacted]',
        _bodyInit: '[redacted]',
        userId: '7',
      },
    ],
    [
      'addresses',
      { url: 'GET https://a.example/x?key=1&b=2#top and "http://b.example/?c"' },
      {
        url: 'GET https://a.example/x?[redacted]#top and "http://b.example/?[redacted]"',
      },
    ],
    [
      'records',
      { response },
      {
        response: '{"headers":"[redacted]","status":401,"config":{"data":[{"accessToken":"[redacted]"}]}}',
      },
    ],
    [
      'errors that bring their request',
      { cause: requestError, nested: { requestError } },
      {
        cause: '{"name":"Error","message":"401 at https://a.example/x?[redacted]","status":401}',
        nested: '{"requestError":{"name":"Error","message":"401 at https://a.example/x?[redacted]","status":401}}',
      },
    ],
    ['cycles', { cycle }, { cycle: '[object Object]' }],
    ['lists', [1, { token: 't' }], { extra: '[1,{"token":"[redacted]"}]' }],
    ['nothing', {}, undefined],
  ])('%s', (_, properties, sent) => {
    ErrorTracker.logError(new Error('e'), properties as Record<string, unknown>);
    expect(sdk.errors).toEqual([['e', sent]]);
  });
});

test.each([
  [new Error('broken'), '[Place] broken'],
  ['a text', '[Place] a text'],
  [response, '[Place] {"headers":"[redacted]","status":401,"config":{"data":[{"accessToken":"[redacted]"}]}}'],
  [undefined, '[Place] undefined'],
  [Object.create(null), '[Place] {}'],
])('a tag with %o', (thrown, message) => {
  // An Error keeps its message behind the tag, while other values go through `readable`: undefined
  // has no JSON and becomes "undefined", and an object without a prototype becomes "{}".
  ErrorTracker.logError('Place', thrown);
  expect(sdk.errors).toEqual([[message, undefined]]);
});

test('breadcrumbs', () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  ErrorTracker.leaveBreadcrumb('');
  ErrorTracker.leaveBreadcrumb('opened', { id: 1 }, 'TALK');
  ErrorTracker.leaveNavigationBreadcrumb('', 'OnBoardedNav/HomeStack/HomeScreen');
  ErrorTracker.leaveNavigationBreadcrumb('a', 'b');
  ErrorTracker.leaveBreadcrumb('endless', cycle);
  expect(sdk.breadcrumbs).toEqual([
    '[TALK] opened {\n  "id": 1\n}',
    '[NAVIGATION] OnBoardedNav/HomeStack/HomeScreen STARTED',
    '[NAVIGATION] a ENDED',
    '[NAVIGATION] b STARTED',
    'endless',
  ]);
  // The cyclic data costs the breadcrumb its data but not its text, and the JSON failure is
  // reported as an error of its own.
  expect(sdk.errors).toHaveLength(1);
});

test('only the id of a user is passed on', () => {
  ErrorTracker.setUserInfo({ userVykId: '7', email: 'a@b.example', name: 'A' });
  ErrorTracker.setUserInfo({ email: 'a@b.example' });
  // A user without an id sends an empty text, which replaces the id set before.
  expect(sdk.ids).toEqual(['7', '']);
});
