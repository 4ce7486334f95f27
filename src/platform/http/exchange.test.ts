import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { text } from 'node:stream/consumers';
import { setTimeout as setTimeoutAsync } from 'node:timers/promises';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { http } from './index';

let server: Server;
let origin: string;

beforeAll(async () => {
  server = createServer(async (request, response) => {
    const path = request.url ?? '';
    if (path === '/moved') return response.writeHead(302, { location: '/echo' }).end();
    if (path === '/half') return response.writeHead(200).write('the beginning');
    if (path === '/slow') {
      response.writeHead(200);
      for (const piece of 'slowly') {
        response.write(piece);
        await setTimeoutAsync(150);
      }
      return response.end();
    }
    if (path === '/cut') return request.socket.destroy();
    if (path === '/torn') {
      response.writeHead(200, { 'content-length': 100 }).write('{"half":');
      return setTimeout(() => request.socket.destroy(), 20);
    }
    if (path === '/split') {
      const [first, second] = Buffer.from('ü');
      response.writeHead(200).write(Buffer.of(first ?? 0));
      return setTimeout(() => response.end(Buffer.of(second ?? 0)), 20);
    }
    const { cookie, 'content-type': type } = request.headers;
    response.writeHead(path === '/wrong' ? 422 : 200, [
      ['Set-Cookie', 'a=1; Path=/'],
      ['Set-Cookie', 'b=2; Expires=Wed, 01 Jan 2031 00:00:00 GMT'],
    ] as never);
    response.end(JSON.stringify({ method: request.method, cookie, type, body: await text(request) }));
  }).listen(0);
  await new Promise((resolve) => server.once('listening', resolve));
  origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
});
afterAll(() => {
  server.closeAllConnections();
  server.close();
});

test('an answer brings status, text, cookies and its final address, also when it is an error', async () => {
  const answer = await http.request({
    url: `${origin}/wrong`,
    headers: { Cookie: 'session=x' },
    body: { form: { q: 'a&b=ü' } },
  });
  expect(answer).toMatchObject({
    ok: true,
    status: 422,
    setCookie: 'a=1; Path=/, b=2; Expires=Wed, 01 Jan 2031 00:00:00 GMT',
  });
  expect(answer.ok && JSON.parse(answer.text)).toEqual({
    method: 'POST',
    cookie: 'session=x',
    type: 'application/x-www-form-urlencoded',
    body: 'q=a%26b%3D%C3%BC',
  });
  expect(await http.request({ url: `${origin}/moved` })).toMatchObject({ url: `${origin}/echo` });
  expect(await http.request({ url: `${origin}/split` })).toMatchObject({ text: 'ü' });
});

test('a limit for silence lets a large body take its time', async () => {
  const outcomes = await Promise.all(
    ['slow', 'half'].map((path) => http.request({ url: `${origin}/${path}`, silenceMs: 750 })),
  );
  expect(outcomes).toMatchObject([{ text: 'slowly' }, { ok: false, reason: 'timeout' }]);
});

test('failures are told apart, and the time limit covers the body', async () => {
  const controller = new AbortController();
  const cancelled = http.request({ url: `${origin}/half`, signal: controller.signal });
  setTimeout(() => controller.abort(), 20);
  const outcomes = await Promise.all([
    http.request({ url: `${origin}/half`, timeoutMs: 60 }),
    http.request({ url: `${origin}/cut` }),
    http.request({ url: `${origin}/torn` }),
    http.request({ url: 'no address' }),
    http.request({ url: origin, signal: AbortSignal.abort() }),
    cancelled,
  ]);
  expect(outcomes.map((outcome) => !outcome.ok && outcome.reason)).toEqual([
    'timeout',
    'unreachable',
    'unreachable',
    'unreachable',
    'cancelled',
    'cancelled',
  ]);
});
