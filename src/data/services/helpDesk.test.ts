/*
 * Sends one deletion ticket through the real help desk and REST clients, with the platform's HTTP
 * replaced by a recorder, and compares the whole outgoing request.
 */
import { expect, test, vi } from 'vitest';
import type { HttpRequest } from '@/platform/http/types';

/**
 * Vitest lifts `vi.mock` above the imports, so the array that its factory uses has to be lifted
 * too.
 */
const sent = vi.hoisted(() => [] as HttpRequest[]);
vi.mock('@/platform/http', () => ({
  http: {
    async request(request: HttpRequest) {
      sent.push(request);
      return { ok: true, status: 201, headers: {}, setCookie: '', text: '{"ticket":{"id":1}}', url: request.url };
    },
  },
}));

import { helpDeskClient } from './helpDesk';

test('a ticket tells who asks, from where and when; without a credential no header pretends to one', async () => {
  // Freezes `Date.now()`, which ends up as text in the last custom field: `1700000000000`.
  vi.useFakeTimers({ now: 1_700_000_000_000 });
  await helpDeskClient.createAccountDeleteTicket('Ada L', 'ada@b.example', '42');
  expect(sent[0]).toMatchObject({ method: 'POST', url: 'https://help.vyk.example/api/v2/tickets.json' });
  // An exact comparison, so an `authorization` header would fail it; it holds only where the build
  // has no credential set.
  expect(sent[0]?.headers).toEqual({ 'Cache-Control': 'no-cache' });
  expect(sent[0]?.body).toEqual({
    json: {
      ticket: {
        subject: `[${ENV_STR.toUpperCase()}] VYK data deletion request - from Ada L`,
        comment: { body: 'Delete request by Ada L - ada@b.example' },
        requester: { name: 'Ada L', email: 'ada@b.example' },
        custom_fields: [
          { id: '6584515534103', value: '42' },
          { id: '9070181716631', value: `${APP_VERSION} (${BUILD_VERSION})` },
          { id: '9070314408855', value: '1700000000000' },
        ],
        tags: ['from_vyk_app'],
      },
    },
  });
  // Fake timers would otherwise stay in force for any test added below.
  vi.useRealTimers();
});
