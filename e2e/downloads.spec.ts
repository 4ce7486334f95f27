import type { Page, Request } from '@playwright/test';
import { signIn } from './account';
import type { ControlClient } from './control';
import { expect, test } from './fixtures';
import { seePicture, seePlaying } from './see';

// Talks with one voice: others are not offered for download.
const TALK = '71043';
const OTHER_TALK = '71044';

const shown = (app: Page, testId: string) => app.getByTestId(testId).locator('visible=true');
const open = (app: Page, id: string) =>
  app.evaluate((talk) => window.__app.navigation.navigateToVideo(talk, { startPlaying: false }), id);
const stateOf = (app: Page, id: string) =>
  app.evaluate((talk) => window.__app.downloads.getState().downloads[talk]?.state, id);
/** On a busy machine a talk takes its time. */
const expectDone = (app: Page, id: string) => expect.poll(() => stateOf(app, id)).toBe('DONE');
const films = async (control: ControlClient) =>
  (await control.log('download')).filter(({ method }) => method === 'GET').map(({ path }) => path.split('/')[2]);

async function enter(app: Page): Promise<void> {
  await signIn(app);
  await expect(app.getByTestId('BottomTab_Home')).toBeVisible();
}

async function pressDownload(app: Page, id: string): Promise<void> {
  await open(app, id);
  await shown(app, 'DownloadEngagementButton').click();
}

test('two talks come one after the other, and play and seek without any service', async ({ app, control }) => {
  await enter(app);
  await app.evaluate(() => window.__app.settings.getState().setVideoResolution('SD')); // small files
  await control.fault({ host: 'download', path: TALK, method: 'GET', cutAfterBytes: 100_000, times: 1 });
  await pressDownload(app, TALK);
  await pressDownload(app, OTHER_TALK);
  await expectDone(app, OTHER_TALK);
  expect(await films(control)).toEqual([TALK, TALK, OTHER_TALK]);

  await control.fault({ drop: true });
  await app.reload();
  await expect(app.getByTestId('BottomTab_Home')).toBeVisible();
  await open(app, OTHER_TALK);
  await seePicture(shown(app, 'VideoScreenPlayButton_Image'));
  await shown(app, 'VideoScreenPlayButton_Play').click();
  const video = app.getByTestId('Player_HlsVideo');
  await seePlaying(video);
  await video.evaluate((element: HTMLVideoElement) => {
    element.currentTime = 200;
  });
  await seePlaying(video);
  expect(await video.evaluate((element: HTMLVideoElement) => element.currentTime)).toBeGreaterThan(200);
});

test('"Download" while the service fails for half a minute: who stays in the app has the talk a minute later', async ({
  app,
  control,
}) => {
  await enter(app);
  await app.evaluate(() => window.__app.settings.getState().setVideoResolution('SD'));
  await control.fault({ host: 'download', method: 'GET', status: 503 });
  await pressDownload(app, TALK);
  // The rests between so many tries last that long.
  await expect.poll(async () => (await films(control)).length).toBeGreaterThan(6);
  await control.clearFaults();
  await expectDone(app, TALK);
});

test('a talk that is to wait for Wi-Fi uses nothing else, for its second half neither', async ({ app, control }) => {
  const connect = (type: 'wifi' | 'cellular') =>
    app.evaluate((present) => window.__platform.setConnectivity({ isConnected: true, type: present }), type);
  await enter(app);
  await app.evaluate(() => window.__app.settings.getState().cellularDownloadsSet(false));
  await connect('cellular');
  await pressDownload(app, TALK);
  await app.getByText('Later on Wi-Fi').click();
  await control.fault({ host: 'download', bytesPerSec: 100_000 });
  await connect('wifi');
  await expect.poll(() => films(control)).toEqual([TALK]);

  await connect('cellular');
  await expect.poll(() => stateOf(app, TALK)).toBe('PENDING');
  await control.clearFaults();
  await connect('wifi');
  await expectDone(app, TALK);
  expect(await films(control)).toEqual([TALK, TALK]);
});

test('a kept stream plays without any service, also after the app was away', async ({ app, control }) => {
  await enter(app);
  const isKept = await app.evaluate((talk) => {
    const { addToQueue, startDownload } = window.__app.downloads.getState();
    window.__platform.setConnectivity({ isConnected: true });
    addToQueue(talk);
    const folder = `https://127.0.0.1/documents/www/downloads/${talk}`;
    return startDownload(talk, folder, null, `https://media.vyk.example/${talk}/manifest.m3u8`);
  }, TALK);
  expect(isKept).toBe(true);

  await control.fault({ drop: true });
  await app.reload();
  await expect(app.getByTestId('BottomTab_Home')).toBeVisible();
  const server = () => app.evaluate(() => window.__app.downloads.getState().internalServerUrl ?? '');
  await expect.poll(server).not.toBe('');
  const playlistOf = (address: string) => (request: Request) => request.url() === `${address}${TALK}/video.m3u8`;
  const before = await server();
  const loaded = app.waitForRequest(playlistOf(before));
  await open(app, TALK);
  await expect(shown(app, 'DownloadEngagementButton'), 'the way to delete it').toBeVisible();
  await shown(app, 'VideoScreenPlayButton_Play').click();
  await loaded;
  const video = app.getByTestId('Player_HlsVideo');
  await seePlaying(video);
  const position = () => video.evaluate((element: HTMLVideoElement) => element.currentTime);
  await video.evaluate((element: HTMLVideoElement) => {
    element.currentTime = 30;
  });
  await expect.poll(position).toBeGreaterThan(32); // the app has heard of it by then

  // Each return brings a new server, which goes on where the old one ended.
  const movedOn = app.waitForRequest(
    (request) => !playlistOf(before)(request) && request.url().endsWith(`${TALK}/video.m3u8`),
  );
  await app.evaluate(() => window.__platform.setAppState('background'));
  await app.evaluate(() => window.__platform.setAppState('active'));
  await movedOn;
  await seePlaying(video);
  expect(await position()).toBeGreaterThan(30);
});

test('a talk that leaves the catalogue stays in Downloads: it plays without a network, and goes with all its bytes', async ({
  app,
  control,
}) => {
  await enter(app);
  await app.evaluate(() => window.__app.settings.getState().setVideoResolution('SD'));
  await pressDownload(app, TALK);
  await expectDone(app, TALK);
  await control.publish({ videos: { deleted: [TALK] } });
  await control.clearLog();
  await app.reload();
  const diffs = async () => (await control.log('cdn', 'diff')).filter(({ status }) => status === 200).length;
  await expect.poll(diffs).toBeGreaterThan(0);

  await control.fault({ drop: true });
  await app.getByTestId('BottomTab_MyLibrary').click();
  await app.getByTestId('Library_Tab_Downloads').click();
  await app.getByTestId('MyLibrary_Downloads').getByTestId(`ContentThumb_${TALK}`).click();
  await seePlaying(app.getByTestId('Player_HlsVideo'));

  const kept = () =>
    app.evaluate(async () => {
      let folder = await navigator.storage.getDirectory();
      for (const name of ['documents', 'www', 'downloads']) folder = await folder.getDirectoryHandle(name);
      const names: string[] = [];
      for await (const name of (folder as unknown as { keys(): AsyncIterable<string> }).keys()) names.push(name);
      return names;
    });
  expect(await kept()).toEqual([TALK]);
  await shown(app, 'DownloadEngagementButton').click();
  await app.getByTestId('DeleteDownloadDialog_Confirm').click();
  await expect.poll(kept).toEqual([]);
});

test('a queued talk that the catalogue lacks comes with the sync that brings it', async ({ app, control }) => {
  await enter(app);
  const talk = { id: '99002', title: 'Late to the list', slug: 'late', duration: 60, published_timestamp: Date.now() };
  await app.evaluate((id) => {
    const { getState, persist } = window.__app.downloads;
    getState().addToQueue(id);
    return persist.saved();
  }, talk.id);
  await control.publish({
    videos: { created: [{ ...talk, url: 'https://media.vyk.example/71043/manifest.m3u8' }] as never },
  });
  await app.reload();
  await expect(app.getByTestId('BottomTab_Home')).toBeVisible();
  await expectDone(app, talk.id);
});

test('a talk comes through lost networks and restarts byte for byte, and hardly a byte comes twice', async ({
  app,
  control,
}) => {
  await enter(app);
  await app.evaluate(() => window.__app.settings.getState().setVideoResolution('SD'));
  const film = `https://download.vyk.example/talks/${TALK}/180k.mp4`;
  const size = await app.evaluate(async (url) => (await (await fetch(url)).blob()).size, film);
  await control.clearLog();
  await control.fault({ host: 'download', method: 'GET', bytesPerSec: size / 10 });
  const progress = () =>
    app.evaluate((talk) => window.__app.downloads.getState().downloads[talk]?.downloadProgress ?? 0, TALK);
  const starts = async () =>
    (await control.log('download'))
      .filter(({ method }) => method === 'GET')
      .map(({ headers }) => Number(/\d+/.exec(headers.range ?? '')?.[0] ?? 0));
  await app.evaluate((talk) => window.__app.downloads.getState().addToQueue(talk), TALK);

  for (const [round, interruption] of ['network', 'restart', 'network', 'restart'].entries()) {
    await expect.poll(progress).toBeGreaterThan(0.1 * (round + 1));
    const reached = await progress();
    if (round === 3) await control.clearFaults();
    if (interruption === 'restart') {
      await app.reload();
    } else {
      await app.evaluate(() => window.__platform.setConnectivity({ isConnected: false }));
      await expect.poll(() => stateOf(app, TALK)).toBe('PENDING');
      await app.evaluate(() => window.__platform.setConnectivity({ isConnected: true }));
    }
    await expect.poll(async () => (await starts()).length).toBe(round + 2);
    expect((await starts()).at(-1)).toBeGreaterThan((reached - 0.1) * size);
  }
  await expectDone(app, TALK);
  const isSame = await app.evaluate(
    async ([talk, url]) => {
      const [kept, sent] = await Promise.all(
        [`https://127.0.0.1/documents/www/downloads/${talk}/video.mp4`, url].map(async (address) => {
          const bytes = await (await fetch(address)).arrayBuffer();
          return new Uint8Array(await crypto.subtle.digest('SHA-256', bytes)).join();
        }),
      );
      return kept === sent;
    },
    [TALK, film] as const,
  );
  expect(isSame).toBe(true);
});
