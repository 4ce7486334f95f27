/*
 * Runs the takeover of the earlier release's downloads from start to removal on a simulated phone,
 * whose key-value storage and folders are filled before the app starts. Each run goes through
 * `initialize()`, after which the store shows what was taken over and the storage what is left of
 * the old data. Starting the same phone again stands for the next launch, so whatever the first
 * run stored is what the second one finds. The moving of addresses is checked on its own, without
 * a phone.
 */
import { access, mkdir, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { moveToContainer } from './legacy';
import { createPhone } from './testPhone';

/**
 * The old data is JSON within JSON: the outer object holds each slice as a string of its own. The
 * slice `other` is there to show that its neighbours survive the takeover.
 */
const earlier = (entries: object) => ({
  'persist:primary': JSON.stringify({ download: JSON.stringify({ downloadProgressObj: entries }), other: '{}' }),
});

it('the talks of the earlier release are taken over, once', async () => {
  const phone = await createPhone(
    earlier({
      11: {
        videoLocalUri: 'file:///films/11.mp4',
        downloadType: 'AVAsset',
        downloadSize: '',
        createdAt: 5,
        availableSubtitles: [{ value: 'en' }, 'fr', { id: 'es' }, ''],
      },
      12: { id: 13, videoLocalUri: 'x', downloadType: 'VHS' },
      14: { absolutePath: '/films' },
      15: null,
    }),
  );
  const app = await phone.start();
  await app.initialize();
  const taken = { state: 'DONE', downloadProgress: 1, isLegacy: true };
  // Key 12 carries the id 13 and is filed under 13, without its unknown kind. The empty size of 11
  // is dropped, 14 names no film and 15 is no record, so neither of the last two arrives.
  expect(app.store.getState().downloads).toEqual({
    11: {
      ...taken,
      id: '11',
      createdAt: 5,
      videoLocalUri: 'file:///films/11.mp4',
      downloadType: 'AVAsset',
      availableSubtitles: ['en', 'fr', 'es'],
    },
    13: { ...taken, id: '13', createdAt: expect.any(Number), videoLocalUri: 'x' },
  });
  // The `download` slice alone is cut out; the rest of the old value stays as it was.
  expect(phone.keyValue.get('persist:primary')).toBe('{"other":"{}"}');

  // A cancelled talk must not come back at the next start, which it would if the old slice were
  // still read.
  await app.cancelDownload('11');
  const later = await phone.start();
  await later.initialize();
  expect(Object.keys(later.store.getState().downloads)).toEqual(['13']);
});

it('a kill in between loses none of them', async () => {
  // Each round starts with a fresh phone and breaks off the first run at another moment. Wherever
  // that falls, the talk must be in the old slice or in the new store.
  for (let moment = 0; moment < 16; moment++) {
    const phone = await createPhone(earlier({ 11: { videoLocalUri: 'file:///films/11.mp4', absolutePath: '/' } }));
    const app = await phone.start(moment);
    // An interrupted `initialize()` may never settle, so the wait for it ends after 30 ms.
    await Promise.race([app.initialize(), new Promise((resolve) => setTimeout(resolve, 30))]);
    const later = await phone.start();
    await later.initialize();
    expect(later.item('11')?.state, `at ${moment}`).toBe('DONE');
  }
});

it('beside records of this release only those count that lie elsewhere and are there', async () => {
  const phone = await createPhone();
  // The space in the name matters: the path has to be encoded before it is looked up as a file
  // address.
  const elsewhere = join(phone.folder, '..', 'one film');
  await phone.lay('2/video.mp4', 'film');
  await writeFile(elsewhere, 'film');
  const entries = {
    1: { absolutePath: `file://${elsewhere}`, videoLocalUri: 'film' },
    2: { videoLocalUri: `${phone.folder}2/video.mp4` },
    3: { videoLocalUri: '/nowhere/film' },
    4: { absolutePath: elsewhere, videoLocalUri: 'film', downloadType: 'MP4' },
    5: { absolutePath: elsewhere, videoLocalUri: 'film' },
  };
  // A download that has only just begun, to show that even an unfinished record of this release
  // wins over an old one that counts as done.
  const present = { id: '5', state: 'PENDING', downloadProgress: 0.001 };
  phone.keyValue.set(
    'download-storage',
    JSON.stringify({ state: { downloads: { 5: present }, downloadedList: ['5'] } }),
  );
  for (const [key, value] of Object.entries(earlier(entries))) phone.keyValue.set(key, value);
  const app = await phone.start();
  await app.initialize();
  // Talk 1 lies elsewhere and exists. Talk 2 lies in the downloads folder, 3 is not there, and 4
  // is refused for its kind. Talk 5 would pass like 1, but its id is taken already.
  expect(Object.keys(app.store.getState().downloads)).toEqual(['1', '5']);
  expect(app.item('5')).toEqual(present);
});

it('follows the app into a new container', () => {
  const root = '/var/mobile/Containers/Data/Application/NEW/';
  const old = '/var/mobile/Containers/Data/Application/OLD/Documents/1.mp4';
  // The scheme and the `/private` prefix are each kept, while a path outside such a container and
  // a value that is no string come back unchanged.
  expect(
    [`file://${old}`, `/private${old}`, '/data/user/0/1.mp4', 7].map((path) => moveToContainer(path, root)),
  ).toEqual([`file://${root}Documents/1.mp4`, `/private${root}Documents/1.mp4`, '/data/user/0/1.mp4', 7]);
});

it('their removal frees the room that they take, and nothing of anybody else', async () => {
  const phone = await createPhone();
  // The downloads folder lies two levels down, at `www/downloads`, so this is the root that the
  // app may clear things from.
  const documents = join(phone.folder, '..', '..');
  const place = (path: string) => join(documents, path);
  for (const path of ['earlier/1', 'earlier/2', 'shared', 'other app']) await mkdir(place(path), { recursive: true });
  const paths = ['earlier/1/film', 'earlier/1/more', 'earlier/2/film', 'shared/3', 'shared/4', 'top'];
  for (const path of paths) await writeFile(place(path), 'film');
  // An empty folder name gives the root itself, as for talk 5, which must never be removed as a
  // talk's folder.
  const entry = (path: string, folder: string) => ({ videoLocalUri: place(path), absolutePath: place(folder) });
  const entries = {
    1: entry('earlier/1/film', 'earlier/1'),
    2: entry('earlier/2/film', 'earlier'),
    3: entry('shared/3', 'shared'),
    4: entry('shared/4', 'shared'),
    5: entry('top', ''),
    6: entry('www', 'www'),
  };
  for (const [key, value] of Object.entries(earlier(entries))) phone.keyValue.set(key, value);
  const app = await phone.start();
  await app.initialize();
  // Lists which of the laid files, and the downloads folder, still exist, in the order of `paths`.
  const left = async () =>
    (
      await Promise.all(
        [...paths, 'www/downloads'].map((path) =>
          access(place(path)).then(
            () => path,
            () => '',
          ),
        ),
      )
    ).filter(Boolean);
  // Talk 1 has its folder to itself, so `more` goes along with the film.
  await app.cancelDownload('1');
  expect(await left()).toEqual([...paths.slice(2), 'www/downloads']);
  // Talk 4 still names `shared`, so only the film of 3 goes and the folder stays.
  await app.cancelDownload('3');
  expect(await left()).toEqual(['earlier/2/film', 'shared/4', 'top', 'www/downloads']);
  // Talk 6 names `www`, which contains the downloads folder: it is no file to delete, and as a
  // folder it counts as shared.
  for (const id of ['2', '4', '5', '6']) await app.cancelDownload(id);
  expect(await left()).toEqual(['www/downloads']);
});
