/*
 * Takes a stream through the app's own queue and download on a test phone, whose pages hold the
 * playlists and whose trouble makes chosen addresses fail. Every test calls start(), which lays
 * out the stream and queues the talk, and then download(), and looks at the app's record, the
 * files and the requests.
 */
import { readFile } from 'node:fs/promises';
import { beforeEach, expect, it, vi } from 'vitest';
import { createPhone } from '../testPhone';

const MASTER = 'https://media/7/manifest.m3u8';
const subtitles = (language: string) =>
  `#EXT-X-MEDIA:TYPE=SUBTITLES,NAME="${language}",LANGUAGE="${language}",URI="${encodeURIComponent(language)}.m3u8"`;

beforeEach(() => {
  for (const method of ['log', 'error'] as const) vi.spyOn(console, method).mockImplementation(() => {});
});

async function start() {
  const phone = await createPhone();
  // The language ".." would lead out of the folder, so that rendition has to be left out without
  // ending the download.
  phone.pages.set(
    MASTER,
    [subtitles('en'), subtitles('fr'), subtitles('..'), '#EXT-X-STREAM-INF:BANDWIDTH=1', 'video.m3u8'].join('\n'),
  );
  // The second piece plays twice; the third has its name, though it lies elsewhere.
  const pieces = ['video.m3u8', '/clip/1.ts', '/clip/1.ts', '/other/1.ts'];
  phone.pages.set('https://media/7/video.m3u8', pieces.map((piece) => `#EXTINF:2,\n${piece}`).join('\n'));
  phone.pages.set('https://media/7/en.m3u8', '#EXTINF:9,\n1.vtt');
  const app = await phone.start();
  await app.initialize();
  const { STATIC_SERVER_PATH } = await import('../files');
  app.addToQueue('7');
  const download = () => app.startDownload('7', `${STATIC_SERVER_PATH}/7`, null, MASTER);
  return { phone, app, download };
}

it('a stream becomes files that play by themselves', async () => {
  const { phone, app, download } = await start();
  phone.trouble.set('fr.m3u8', { status: 404 });
  expect(await download()).toBe(true);
  expect(app.item('7')).toMatchObject({
    downloadType: 'HLS',
    videoLocalUri: '7/video.m3u8',
    availableSubtitles: ['en'],
  });
  const folder = `${phone.folder}7/`;
  // Lines without "#" are the names of pieces. "video.m3u8" and the second "1.ts" were taken, so
  // they got "2_" in front.
  const named = (await readFile(`${folder}video_segments.m3u8`, 'utf8'))
    .split('\n')
    .filter((line) => !line.startsWith('#'));
  // The app's own playlist keeps its name.
  expect(named).toEqual(['2_video.m3u8', '1.ts', '1.ts', '2_1.ts']);
  expect(await phone.list()).toEqual(expect.arrayContaining(named.map((name) => `7/${name}`)));
  expect(await readFile(`${folder}video.m3u8`, 'utf8')).toMatch(
    /^#EXTM3U.*URI="subtitles\/en\/prog_index.m3u8".*video_segments.m3u8$/s,
  );
  expect(await phone.list()).toEqual(expect.arrayContaining(['7/subtitles/en/1.vtt', '7/talk.json']));
  // Three different pieces of video and one of subtitles: the piece that plays twice is fetched
  // once.
  expect(phone.requests).toHaveLength(4);

  // A second start has to find the talk again from what the first one kept.
  const later = await phone.start();
  await later.initialize();
  expect(later.item('7')).toMatchObject({ state: 'DONE', downloadType: 'HLS' });
});

it('a piece that is not there ends it at once, a busy service is asked again', async () => {
  const { phone, app, download } = await start();
  phone.trouble.set('/other/1.ts', { status: 404 });
  expect(await download()).toBe(false);
  expect(app.item('7')?.state).toBe('FAILED');
  expect(phone.requests.filter((url) => url.includes('other'))).toHaveLength(1);

  phone.trouble.set('/other/1.ts', { status: 503 });
  // The second try comes 1.5 seconds after the first fails, when the trouble is already over.
  setTimeout(() => phone.trouble.clear(), 1_000);
  expect(await download()).toBe(true);
});
