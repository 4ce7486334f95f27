import { appendFileSync, existsSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { expect, test, vi } from 'vitest';
import { files } from '../files';
import { NoRoomError } from '../files/noRoom';
import type { Transfers } from './types';

// The phone's side, whose own tasks tell nothing of an answer's head.

const FILM = 'the film of this evening';
const device = vi.hoisted(() => ({ head: {} as Record<string, string>, tasks: [] as string[] }));

vi.mock('../http', () => ({
  http: { request: async () => ({ ok: true, status: 200, headers: device.head }) },
}));
vi.mock('expo-file-system', () => {
  class File {
    readonly path: string;
    constructor(readonly uri: string) {
      this.path = fileURLToPath(uri);
    }
    get exists() {
      return existsSync(this.path);
    }
    get size() {
      return statSync(this.path).size;
    }
    delete = () => rmSync(this.path);
    open = () => ({ readBytes: () => new Uint8Array(), close() {} });
  }
  class DownloadTask {
    static fromSavable = ({ fileUri, resumeData }: { readonly fileUri: string; readonly resumeData: string }) =>
      new DownloadTask('', new File(fileUri), {}, Number(resumeData));
    constructor(
      _url: string,
      readonly file: File,
      _options: unknown,
      readonly from = 0,
    ) {}
    async downloadAsync() {
      device.tasks.push('all');
      writeFileSync(this.file.path, FILM);
    }
    async resumeAsync() {
      device.tasks.push(`from ${this.from}`);
      appendFileSync(this.file.path, FILM.slice(this.from));
    }
    release() {}
  }
  return { DownloadTask, File };
});

// By its name alone: the compiler would take its libraries for the browser's.
const phone = () => vi.importActual<{ readonly transfers: Transfers }>('./index.native');

const file = `${files.documentsUrl}native.mp4`;
const url = 'https://download.vyk.example/film.mp4';
const length = String(FILM.length);

test.each<[string, string | undefined, Record<string, string>, readonly string[]]>([
  ['nothing', undefined, { etag: '"2"', 'content-length': length }, ['all']],
  ['the beginning', FILM.slice(0, 9), { etag: '"1"', 'content-length': length }, ['from 9']],
  ['the beginning, and nobody answers for the rest', FILM.slice(0, 9), {}, ['from 9']],
  ['the beginning of an older film', 'the old', { etag: '"2"', 'content-length': length }, ['all']],
  ['all of it', FILM, { etag: '"1"', 'content-length': length }, []],
])('a phone that holds %s loads what it lacks', async (_, kept, head, tasks) => {
  const { transfers } = await phone();
  Object.assign(device, { head, tasks: [] });
  await files.remove(file);
  if (kept) await files.writeText(file, kept);
  const onBegin = vi.fn();
  await transfers.start({ url, file, etag: kept && '"1"', isMedia: true, onBegin }).ended;
  expect(device.tasks).toEqual(tasks);
  expect(onBegin).toHaveBeenCalledWith(head.etag ?? '"1"');
  expect(await files.readText(file)).toBe(FILM);
});

test.each([
  ['a page', { 'content-type': 'text/html' }, /Not the file/],
  ['a film without room', { etag: '"1"', 'content-length': '9000' }, NoRoomError],
])('%s costs a phone nothing of what it holds', async (_, head, failure) => {
  const { transfers } = await phone();
  Object.assign(device, { head, tasks: [] });
  await files.writeText(file, 'the film');
  const order = { url, file, etag: '"1"', room: 100, isMedia: true, onBegin: () => {} };
  await expect(transfers.start(order).ended).rejects.toThrow(failure);
  expect([device.tasks, await files.readText(file)]).toEqual([[], 'the film']);
});
