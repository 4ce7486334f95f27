import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { AddressInfo, Socket } from 'node:net';
import { setImmediate } from 'node:timers/promises';
import { afterAll, beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { hastenClock } from '@/downloads/testPhone';
import { pageState } from '../appState/pageState';
import { connectivity } from '../connectivity';
import { files } from '../files';
import { NoRoomError } from '../files/noRoom';
import { transfers } from './index';
import { createTransfers } from './transfer';

const CONTENT = Array.from({ length: 5_000 }, (_, index) => `line ${index}`).join('\n');
const file = `${files.documentsUrl}film.mp4`;

let server: Server;
let url: string;
let answers: ((request: IncomingMessage, response: ServerResponse) => void)[] = [];
let ranges: (string | undefined)[] = [];
/** What the service calls its file. */
let name: string | undefined;
let cut: { readonly at: number; readonly socket: Socket } | undefined;

beforeAll(async () => {
  server = createServer((request, response) => {
    ranges.push(request.headers.range);
    if (name) response.setHeader('etag', name);
    answers.shift()?.(request, response);
  }).listen(0);
  await new Promise((resolve) => server.once('listening', resolve));
  url = `http://127.0.0.1:${(server.address() as AddressInfo).port}/film.mp4`;
});
afterAll(() => {
  server.closeAllConnections();
  server.close();
});
beforeEach(async () => {
  ranges = [];
  cut = undefined;
  name = undefined;
  await files.remove(file);
});

type Handler = (typeof answers)[number];
const start = ({ headers }: IncomingMessage) => Number(/\d+/.exec(headers.range ?? '')?.[0] ?? 0);
const whole: Handler = (_, response) => response.writeHead(200, { 'content-length': CONTENT.length }).end(CONTENT);
const rest: Handler = (request, response) => {
  const body = CONTENT.slice(start(request));
  response.writeHead(206, { 'content-length': body.length }).end(body);
};
const cutAfter =
  (bytes: number): Handler =>
  (request, response) => {
    const from = start(request);
    response.writeHead(from > 0 ? 206 : 200, { 'content-length': CONTENT.length - from });
    response.write(CONTENT.slice(from, from + bytes));
    cut = { at: from + bytes, socket: request.socket };
  };
/** The connection breaks once all of it has arrived: a client may drop what it had not looked at. */
const follow = (written: number) => {
  if (cut && written >= cut.at) cut.socket.destroy();
};

test.each<[string, readonly Handler[], string | undefined, readonly (string | undefined)[]]>([
  ['from the last byte on the device', [cutAfter(9_000), cutAfter(70), rest], '"1"', ['bytes=9000-', 'bytes=9070-']],
  ['from the start when the file has changed', [cutAfter(9_000), whole], '"1"', ['bytes=9000-']],
  ['from the start when nothing tells one file from another', [cutAfter(9_000), whole], undefined, [undefined]],
])('a broken transfer goes on by itself, %s', async (_, given, etag, asked) => {
  answers = [...given];
  name = etag;
  const reports: string[] = [];
  const onProgress = (written: number, expected: number) => {
    reports.push(`${written}/${expected}`);
    follow(written);
  };
  const end = await transfers.start({ url, file, onBegin: () => {}, onProgress }).ended;
  expect([200, 206]).toContain(end?.status);
  expect(await files.readText(file)).toBe(CONTENT);
  expect(ranges).toEqual([undefined, ...asked]);
  expect(reports.at(-1)).toBe(`${CONTENT.length}/${CONTENT.length}`);
});

test('a file that was whole when the app was killed does not come again', async () => {
  await files.writeText(file, CONTENT);
  const nothing: Handler = (_, response) =>
    response.writeHead(416, { 'content-range': `bytes */${CONTENT.length}` }).end();
  answers = [nothing, whole];
  const onProgress = vi.fn();
  await transfers.start({ url, file, etag: '"1"', onProgress }).ended;
  expect(ranges).toHaveLength(1);
  expect(await files.readText(file)).toBe(CONTENT);
  expect(onProgress).toHaveBeenCalledWith(CONTENT.length, CONTENT.length);
});

test('it gives up when ten more tries bring nothing new, at once when it never began or there is no network', async () => {
  const clock = hastenClock();
  onTestFinished(clock.reset);
  // Nothing tells one file from another, so that it begins anew each time; the third time it gets further than before.
  answers = Array.from({ length: 20 }, (_, index) => cutAfter(index === 2 ? 20 : 10));
  await expect(transfers.start({ url, file, onProgress: follow }).ended).rejects.toThrow();
  expect(ranges).toHaveLength(3 + 10);
  ranges = [];

  answers = [(request) => request.socket.destroy(), whole];
  await expect(transfers.start({ url, file }).ended).rejects.toThrow();

  answers = [cutAfter(10), whole];
  const lost = transfers.start({ url, file, onProgress: follow }).ended;
  const state = vi
    .spyOn(connectivity, 'current')
    .mockReturnValue({ isConnected: false, type: 'none', isExpensive: false });
  await expect(lost).rejects.toThrow();
  state.mockRestore();
  expect(ranges).toHaveLength(2);
});

test('an error answer is an end of which nothing is kept, and so is a cancel', async () => {
  answers = [(_, response) => response.writeHead(404).end('<p>There is no such film</p>')];
  expect(await transfers.start({ url, file }).ended).toEqual({ status: 404 });
  expect(await files.read(file)).toMatchObject({ exists: false });

  answers = [(_, response) => response.writeHead(200).write(CONTENT)];
  const transfer = transfers.start({ url, file, onProgress: () => transfer.cancel() });
  expect(await transfer.ended).toBeUndefined();
});

test('a connection that falls silent gives way to a new one', async () => {
  const clock = hastenClock();
  onTestFinished(clock.reset);
  let loads = 0;
  const stalled = createTransfers(async ({ onProgress, signal }) => {
    loads += 1;
    if (loads === 3) return 200;
    onProgress(loads, 9);
    await new Promise((_, reject) => signal.addEventListener('abort', () => reject(new Error('aborted'))));
    return 0;
  });
  expect(await stalled.start({ url, file }).ended).toEqual({ status: 200 });
});

test('it ends on a device that says nothing more, and tells a full one', async () => {
  vi.useFakeTimers();
  const silent = createTransfers(() => new Promise(() => {}));
  const cancelled = silent.start({ url, file });
  cancelled.cancel();
  const hung = silent.start({ url, file }).ended.catch((error) => error.message);
  await vi.advanceTimersByTimeAsync(62_000);
  vi.useRealTimers();
  expect(await cancelled.ended).toBeUndefined();
  expect(await hung).toBe('No byte for 60 s');

  const full = createTransfers(async ({ onProgress }) => {
    onProgress(1, 2);
    throw new Error('write failed: ENOSPC (No space left on device)');
  });
  await expect(full.start({ url, file }).ended).rejects.toBeInstanceOf(NoRoomError);
});

test('cancelled before it has asked for anything, it asks for nothing', async () => {
  const load = vi.fn(() => new Promise<number>(() => {}));
  const transfer = createTransfers(load).start({ url, file, etag: '"1"' });
  transfer.cancel();
  expect(await transfer.ended).toBeUndefined();
  expect(load).not.toHaveBeenCalled();
});

test('a phone that is locked just after a break or a cancel has no timers, and needs none', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'setInterval'] });
  let loads = 0;
  const broken = createTransfers(async ({ onProgress }) => {
    onProgress(1, 2);
    loads += 1;
    if (loads === 1) throw new Error('reset');
    return 200;
  });
  const silent = createTransfers(() => new Promise(() => {}));
  const [one, other] = [broken.start({ url, file }), silent.start({ url, file })];
  await setImmediate();
  other.cancel();
  await setImmediate();
  pageState.set('background');
  const ends = Promise.all([one.ended, other.ended]);
  for (let moment = 0; moment < 9; moment++) await setImmediate();
  vi.useRealTimers();
  pageState.set('active');
  expect(await Promise.race([ends, setImmediate('held up')])).toEqual([{ status: 200 }, undefined]);
});
