/*
 * Runs the Mixpanel client with its real SDK and queue against a faked http.request, whose answer
 * the variable service decides. The tests share one client and build on each other in order: the
 * first registers the super properties that the second finds on its events, and the second leaves
 * the service reachable for the third.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { http } from '../http';
import type { HttpAnswer, HttpFailure, HttpRequest } from '../http/types';
import { keyValue } from '../keyValue';
import { createMixpanel } from './index.ts';
import type { MixpanelClient } from './types';

type Sent = { event?: string; $set?: object; properties?: Record<string, unknown>; $distinct_id?: string };

const TOKEN = 'token';
const away: HttpFailure = { ok: false, reason: 'unreachable', message: 'away' };
const taken: HttpAnswer = { ok: true, status: 200, text: '1', headers: {}, setCookie: '', url: '' };

const delivered: Record<string, Sent[]> = { '/track/': [], '/engage/': [] };
let service: HttpAnswer | HttpFailure = away;
let client: MixpanelClient;

beforeAll(async () => {
  // The rounds of the SDK are left out: a test says when to send. The clock is moved past a rest.
  vi.useFakeTimers({ toFake: ['Date', 'setInterval'] });
  // Batches count as delivered while the service takes them, sorted by the path they were posted
  // to. setTimeout stays real, so the delivery can free its endpoint.
  vi.spyOn(http, 'request').mockImplementation(async ({ url, body }: HttpRequest) => {
    if (service === taken && body && 'form' in body) {
      delivered[new URL(url).pathname]?.push(...JSON.parse(body.form.data ?? '[]'));
    }
    return service;
  });
  // Has to be stored before the client is created, which starts reading at once.
  await keyValue.set(`MIXPANEL_${TOKEN}_SUPER_PROPERTIES`, '{"kept":1}');
  const superProperties = { product: 'app' };
  client = createMixpanel({ token: TOKEN, serverUrl: 'https://events.example', superProperties, isLogging: false });
});
afterAll(() => void vi.useRealTimers());

it('keeps what was stored, and what is told before that was read', async () => {
  // Not awaited, so it is told before the stored properties are read; it must be added to them and
  // not be overwritten.
  void client.registerSuperProperties({ early: 2 });
  expect(await client.getSuperProperties()).toEqual({ kept: 1, product: 'app', early: 2 });
});

it('keeps the last 500 events of a long time without a service, and delivers each once', async () => {
  const set = vi.spyOn(keyValue, 'set');
  await Promise.all(Array.from({ length: 700 }, (_, index) => client.track(`event ${index}`, { index })));
  // Queues of up to 50 are written at once and longer ones gathered, so 700 events need far fewer
  // than 700 writes.
  expect(set.mock.calls.filter(([key]) => key.endsWith('_QUEUE')).length).toBeLessThan(100); // not whole at each event
  await client.flush();
  await client.flush();
  const stored = JSON.parse((await keyValue.get(`MIXPANEL_${TOKEN}_/track/_QUEUE`)) ?? '[]');
  expect(stored).toHaveLength(500);

  service = taken;
  // Ten minutes exceed the longest rest of five, so the delivery asks the service again.
  vi.setSystemTime(Date.now() + 600_000);
  void client.track('last', {});
  await client.flush();
  await client.flush();
  // flush starts the sending but doesn't wait for its end.
  await vi.waitFor(() => expect(delivered['/track/']?.at(-1)?.event).toBe('last'));
  const names = (delivered['/track/'] ?? []).map(({ event }) => event);
  // The event "last" makes the queue 501 long, so one older event gives way and 500 remain.
  expect(names).toHaveLength(500);
  expect(new Set(names).size).toBe(500);
  expect(new Set(delivered['/track/']?.map(({ properties }) => properties?.$insert_id)).size).toBe(500);
  expect(names).toContain('event 699');
  expect(delivered['/track/']?.[0]?.properties).toMatchObject({ kept: 1, product: 'app', early: 2 });
});

it('tells of a person once it knows who that is', async () => {
  await client.people.set({ theme: 'dark' });
  await client.flush();
  // The update waits in the queue without an identity, although the service would take it.
  expect(delivered['/engage/']).toEqual([]);
  await client.identify('42');
  await client.flush();
  await vi.waitFor(() => expect(delivered['/engage/']).toHaveLength(1));
  expect(delivered['/engage/']?.[0]).toMatchObject({ $set: { theme: 'dark' }, $distinct_id: '42' });
});
