/*
 * Runs the MP4 download against a local server that can pass off the front of a film as all of it,
 * and checks that such a file is refused and later completed. The mocked transfers module hands
 * every start to side.transfers, which the download tests set to the browser's or the phone's
 * implementation; under the latter, a small task made of fetch and Node's fs replaces
 * expo-file-system. Those tests steer the server through service and excess and read sent, so they
 * must run one after another. The last test asks isCutShort directly.
 */
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { files } from '@/platform/files';
import type { Transfers } from '@/platform/transfers/types';
import { film } from '../../services/media/film';
import { isCutShort } from './isCutShort';
import { downloadMp4Content } from './mp4';

/**
 * Vitest moves vi.mock above the imports, so the object that its factory refers to has to be
 * hoisted too. It is read at each start, which lets a test change the implementation after mp4 has
 * been loaded.
 */
const side = vi.hoisted(() => ({ transfers: undefined as Transfers | undefined }));

vi.mock('@/platform/transfers', () => ({
  transfers: { start: (...order: Parameters<Transfers['start']>) => side.transfers?.start(...order) },
}));
// The phone's own task, which takes whatever ended in good order for the whole file.
vi.mock('expo-file-system', async () => {
  const { existsSync, appendFileSync, rmSync, truncateSync, writeFileSync } = await import('node:fs');
  const { fileURLToPath } = await import('node:url');
  class File {
    constructor(readonly uri: string) {}
    get exists() {
      return existsSync(fileURLToPath(this.uri));
    }
    delete = () => rmSync(fileURLToPath(this.uri));
  }
  interface Options {
    readonly headers?: Record<string, string>;
    onProgress(progress: { readonly bytesWritten: number; readonly totalBytes: number }): void;
  }
  class DownloadTask {
    /**
     * The resume data is read as a plain number of bytes: "500" goes on with the range
     * "bytes=500-".
     */
    static fromSavable = (task: { url: string; fileUri: string; resumeData: string }, options: Options) =>
      new DownloadTask(task.url, new File(task.fileUri), options, Number(task.resumeData));
    constructor(
      readonly url: string,
      readonly file: File,
      readonly options: Options,
      readonly from = 0,
    ) {}
    async downloadAsync() {
      const range = this.from > 0 && { range: `bytes=${this.from}-` };
      const answer = await fetch(this.url, { headers: { ...this.options.headers, ...range } });
      if (!answer.ok) throw new Error(`The response has HTTP ${answer.status}`);
      // Only a 206 carries the rest alone. With a 200 the film comes from its first byte, so the
      // file has to start again at 0.
      const start = answer.status === 206 ? this.from : 0;
      const path = fileURLToPath(this.file.uri);
      // Creates the file if need be, since truncateSync fails on one that isn't there.
      if (start === 0) writeFileSync(path, '');
      // Cuts off whatever lies behind the point of resumption, so that the appended bytes land
      // exactly there.
      truncateSync(path, start);
      const bytes = new Uint8Array(await answer.arrayBuffer());
      appendFileSync(path, bytes);
      const bytesWritten = start + bytes.length;
      // Both numbers are what has arrived, so this progress can't show that anything is lacking.
      this.options.onProgress({ bytesWritten, totalBytes: bytesWritten });
    }
    resumeAsync = () => this.downloadAsync();
    release() {}
  }
  return { DownloadTask, File };
});

const destination = `${files.documentsUrl}71043`;
let server: Server;
let url: string;
let whole: Buffer;
/** What the service takes for the end of the film, and whether it tells so. */
let service = { end: 0, tellsLength: true };
/** How many bytes more it tells of before they are asked for. */
let excess = 0;
/**
 * Bytes of film sent in answer to anything but HEAD, which shows how much was fetched twice.
 */
let sent = 0;

async function bytesOf(rendition: string, durationSec: number): Promise<Buffer> {
  const body = film(rendition, durationSec)?.body;
  if (typeof body !== 'object' || body.kind !== 'bytes') throw new Error(`No film: ${rendition}`);
  const pieces: Uint8Array[] = [];
  // Copies the piece, so that a reader that uses its buffer again can't change what was collected.
  for await (const piece of body.read(0, body.size)) pieces.push(piece.slice());
  return Buffer.concat(pieces);
}

beforeAll(async () => {
  whole = await bytesOf('180k', 30);
  server = createServer(({ method, headers: { range } }, response) => {
    const { end, tellsLength } = service;
    // The first number of the range: "bytes=500-" gives 500, and no range gives 0.
    const from = Number(/\d+/.exec(range ?? '')?.[0] ?? 0);
    const told = method === 'HEAD' && !tellsLength ? whole.length + excess : end;
    response.setHeader('etag', '"1"').setHeader('content-type', 'video/mp4');
    // Without a length Node sends the body in chunks, and a film cut in half then ends like a
    // whole one.
    if (tellsLength || method === 'HEAD') response.setHeader('content-length', told - from);
    if (range) response.setHeader('content-range', from < end ? `bytes ${from}-${end - 1}/${end}` : `bytes */${end}`);
    response.writeHead(range ? (from < end ? 206 : 416) : 200);
    if (method === 'HEAD') return response.end();
    sent += Math.max(0, end - from);
    response.end(whole.subarray(from, end));
  }).listen(0);
  // Port 0 lets the system choose, so the address can be read only once the server listens.
  await new Promise((resolve) => server.once('listening', resolve));
  url = `http://127.0.0.1:${(server.address() as AddressInfo).port}/film.mp4`;
});
afterAll(() => {
  // Connections that fetch keeps open would otherwise hold up the closing of the server.
  server.closeAllConnections();
  server.close();
});
beforeEach(async () => {
  // A file left by another test could be resumed, and the count of bytes would be wrong.
  await files.remove(destination);
  await files.makeFolder(destination);
});

const load = () =>
  downloadMp4Content({ url, destination, isAborted: () => false, addTask: () => {}, onProgress: () => {} });

// By their names alone: the compiler would take the phone's libraries for the browser's.
const sides = { browser: '@/platform/transfers/index.node', phone: '@/platform/transfers/index.native' };

test.each([
  ['browser', 'with a length to match', true],
  ['phone', 'with a length to match', true],
  ['phone', 'in good order, though it had told of more', false],
] as const)('in the %s, half a film that comes %s is no film, and its rest follows', async (name, _, tellsLength) => {
  // Goes past the mock to the real implementation.
  side.transfers = (await vi.importActual<{ readonly transfers: Transfers }>(sides[name])).transfers;
  // The folder isn't emptied between the parts, so each try finds what the one before has left.
  for (const part of [0.001, 0.5, 0.9]) {
    service = { end: Math.floor(whole.length * part), tellsLength };
    await expect(load(), `${part} of it`).rejects.toThrow('MP4 download failed');
  }
  sent = 0;
  service = { end: whole.length, tellsLength: true };
  expect(await load()).toMatchObject({ totalBytes: whole.length });
  // After the try at 0.9 about a tenth is lacking. A limit of 0.11 leaves a little room, but none
  // for a second start from 0.
  expect(sent).toBeLessThan(0.11 * whole.length);
});

test('a whole film that a service tells too long is taken for whole with the next try, and comes once', async () => {
  side.transfers = (await vi.importActual<{ readonly transfers: Transfers }>(sides.phone)).transfers;
  service = { end: whole.length, tellsLength: false };
  // HEAD tells of 1,000 bytes more than the film has, so the first try fails though every byte has
  // come.
  excess = 1_000;
  sent = 0;
  await expect(load()).rejects.toThrow('MP4 download failed');
  expect(await load()).toMatchObject({ totalBytes: whole.length });
  // The sum of both tries is one film, so the second got no bytes of it again.
  expect(sent).toBe(whole.length);
  excess = 0;
});

test('a film is whole with its index before or behind its pictures, and lacks its end at any other length', async () => {
  const file = `${destination}/film.mp4`;
  const { writeFile } = await import('node:fs/promises');
  const { fileURLToPath } = await import('node:url');
  const isCut = async (bytes: Uint8Array) => {
    await writeFile(fileURLToPath(file), bytes);
    return isCutShort(file, bytes.length);
  };
  for (const rendition of ['180k', '1200k']) expect(await isCut(await bytesOf(rendition, 60))).toBe(false);

  // A box of an MP4 file starts with its size in four bytes, big-endian, and its type in the next
  // four. The rest stays zero.
  const box = (type: string, size: number) => {
    const bytes = Buffer.alloc(size);
    bytes.writeUInt32BE(size);
    bytes.write(type, 4, 'latin1');
    return bytes;
  };
  const longBox = box('mdat', 50);
  // A size of 1 means that the true one stands in eight bytes behind the type.
  longBox.writeUInt32BE(1);
  longBox.writeBigUInt64BE(50n, 8);
  const openBox = box('mdat', 50);
  // A size of 0 means that the box lasts until the end of the file.
  openBox.writeUInt32BE(0);
  const [ftyp, free, moov, mdat] = [box('ftyp', 24), box('free', 8), box('moov', 40), box('mdat', 50)];
  // Of pictures that last until the end of the file nobody knows how many there are.
  for (const [boxes, cuts] of [
    [
      [ftyp, moov, free, mdat],
      [10, 24, 30, 72, 121],
    ],
    [
      [ftyp, free, mdat, moov],
      [10, 24, 50, 82, 121],
    ],
    [
      [ftyp, longBox, moov],
      [24, 50, 74, 113],
    ],
    [
      [ftyp, moov, openBox],
      [24, 30, 64],
    ],
  ] as const) {
    const bytes = Buffer.concat(boxes);
    expect(await isCut(bytes)).toBe(false);
    // In the first layout the boxes end at 24, 64, 72 and 122. The cuts fall inside a box (10),
    // inside the head of one (30), between two (24 and 72) and one byte before the end (121).
    for (const end of cuts) expect(await isCut(bytes.subarray(0, end)), `${end} of ${bytes.length}`).toBe(true);
  }
  // Bytes that don't start with a box of this kind give no ground to call the file cut.
  expect(await isCut(Buffer.from('a film of another kind'))).toBe(false);
});
