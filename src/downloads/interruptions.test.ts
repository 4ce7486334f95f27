import { setImmediate } from 'node:timers/promises';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createPhone, hastenClock, OFFLINE, type Trouble, WIFI } from './testPhone';

const CELLULAR = { isConnected: true, type: 'cellular', isExpensive: true } as const;
type Phone = Awaited<ReturnType<typeof createPhone>>;

let clock: ReturnType<typeof hastenClock>;
beforeEach(() => {
  for (const method of ['log', 'warn', 'error'] as const) vi.spyOn(console, method).mockImplementation(() => {});
  clock = hastenClock();
});
afterEach(() => clock.reset());

/** The app as its provider runs it. */
async function open(phone: Phone, operationsToLive?: number) {
  const app = await phone.start(operationsToLive);
  app.queue.start();
  return app;
}
const films = (phone: Phone) => phone.requests.filter((url) => url.endsWith('.mp4'));
/** Looks at each turn of the event loop: a small film is there before a timer ends. */
async function until(condition: () => unknown): Promise<void> {
  const start = performance.now();
  while (!condition()) {
    if (performance.now() - start > 10_000) throw new Error(`Never came: ${condition}`);
    await setImmediate();
  }
}

it('five talks arrive whole, however often the network goes and the app is killed', async () => {
  // The same numbers in each run.
  let seed = 7;
  const random = (below: number) => {
    seed = (seed * 16_807) % 2_147_483_647;
    return seed % below;
  };
  const SIZE = 60_000;
  const phone = await createPhone({}, SIZE);
  const ids = ['1', '2', '3', '4', '5'];
  let app = await open(phone);
  for (const id of ids) app.addToQueue(id);
  const events = [...Array.from({ length: 20 }, () => 'network'), ...Array.from({ length: 5 }, () => 'kill')];
  while (events.length > 0) {
    const [event] = events.splice(random(events.length), 1);
    const from = phone.countReceived();
    const length = random(18_000);
    await until(() => phone.countReceived() >= Math.min(from + length, 5 * SIZE - 1));
    if (event === 'kill') {
      app = await open(phone);
    } else {
      phone.breakConnection();
      for (let moment = random(50); moment > 0; moment--) await setImmediate();
      phone.setConnection(OFFLINE);
      for (let moment = random(500); moment > 0; moment--) await setImmediate();
      phone.setConnection(WIFI);
    }
  }
  await app.settled();
  for (const id of ids) {
    expect([app.item(id)?.state, await phone.isWholeFilm(id)], id).toEqual(['DONE', true]);
    expect(app.item(id)?.availableSubtitles, id).toEqual(['en', 'fr', 'ar']);
  }
  expect(phone.countReceived() / (5 * SIZE)).toBeLessThan(1.05);
});

it('a film whose line is dead for seconds, again and again, while the phone still shows its Wi-Fi, goes on where it was', async () => {
  const SIZE = 60_000;
  const phone = await createPhone({}, SIZE);
  const app = await open(phone);
  app.addToQueue('1');
  // The first time before anything has come.
  for (let breaks = 0; breaks < 10; breaks++) {
    await until(() => app.item('1')?.state === 'DOWNLOADING' && phone.countReceived() >= (breaks * SIZE) / 10);
    phone.breakConnection();
    const [brokenAt, shown] = [Date.now(), app.item('1')?.downloadProgress ?? 0];
    await until(() => Date.now() > brokenAt + (breaks === 5 ? 40_000 : 3_000));
    expect(app.item('1')).toMatchObject({ state: 'DOWNLOADING', downloadProgress: expect.closeTo(shown, 1) });
    phone.setConnection(WIFI);
  }
  await app.settled();
  expect(await phone.isWholeFilm('1')).toBe(true);
  expect(phone.countReceived() / SIZE).toBeLessThan(1.05);
});

it('in a pocket, where no timer runs, a film on a dead line keeps its place until there is another connection', async () => {
  const phone = await createPhone({}, 5_000);
  const app = await open(phone);
  app.addToQueue('1');
  await until(() => phone.countReceived() > 1_000);
  phone.setAppState('background');
  clock.stand();
  phone.breakConnection();
  for (let moment = 0; moment < 500; moment++) await setImmediate();
  expect(app.item('1')?.state).toBe('DOWNLOADING');
  expect(films(phone).length).toBeLessThan(6);
  phone.setConnection(CELLULAR);
  await until(() => app.item('1')?.state === 'DONE');
  clock.run();
  expect(phone.countReceived()).toBeLessThan(5_500);
});

it('thirty subtitle files that hang hold up neither their film nor the next talk, and follow later', async () => {
  const phone = await createPhone({}, 20_000);
  const codes = Array.from({ length: 30 }, (_, index) => `x${index}`);
  phone.setLanguages([...codes, 'en']);
  phone.trouble.set('.vtt', { isSilent: true });
  const app = await open(phone);
  app.addToQueue('1');
  app.addToQueue('2');
  await until(() => phone.questions.some((url) => url.endsWith('.vtt')));
  expect(app.item('1')?.state).toBe('DOWNLOADING');
  clock.stand();
  await until(() => app.item('2')?.state === 'DONE');
  clock.run();
  expect([await phone.isWholeFilm('1'), await phone.isWholeFilm('2')]).toEqual([true, true]);
  // A service that says nothing is not asked for all of them.
  const asked = phone.questions.length;
  await until(() => Array.isArray(app.item('2')?.stillToCome?.subtitles));
  expect(phone.questions.length - asked).toBeLessThan(20);

  phone.trouble.clear();
  phone.setConnection(CELLULAR);
  await app.settled();
  expect(app.item('1')?.availableSubtitles).toEqual([...codes, 'en']);
  // The folder tells of them, too.
  phone.keyValue.clear();
  const later = await open(phone);
  await later.initialize();
  expect(later.item('1')?.availableSubtitles).toHaveLength(31);
});

it.each([
  ['a web page', { text: '<html>Sign in to our Wi-Fi', type: 'text/html' }],
  ['a film that ends early', { text: 'film of 1' }],
  ['a page that calls itself a film', { text: '<html>', type: 'video/mp4' }],
])('%s is no film, and costs nothing of what is there', async (_, answer) => {
  const phone = await createPhone({}, 5_000);
  const app = await open(phone);
  app.addToQueue('1');
  await until(() => phone.countReceived() > 2_000);
  phone.setConnection(OFFLINE);
  phone.trouble.set('.mp4', { ...answer });
  phone.setConnection(WIFI);
  await until(() => app.item('1')?.state === 'FAILED');
  phone.trouble.clear();
  vi.setSystemTime(Date.now() + 600_001);
  phone.setAppState('background');
  phone.setAppState('active');
  await app.settled();
  expect(await phone.isWholeFilm('1')).toBe(true);
  expect(phone.countReceived()).toBeLessThan(5_500);
});

it('picture and subtitles that a service could not give for a moment come with the next chance', async () => {
  const apology = '<html>We are sorry';
  const cases: readonly [part: string, trouble: Trouble][] = [
    ['graphql', { text: '{"errors":[{"message":"timeout"}],"data":null}' }],
    ['graphql', { text: '{"errors":[{}],"data":{"videos":{"nodes":[{"playerData":null}]}}}' }],
    ['graphql', { text: apology }],
    ['graphql', { status: 403 }],
    ['graphql', { status: 408 }],
    ['metadata.json', { text: '{"subtitles":[{"co' }],
    ['metadata.json', { status: 429 }],
    ['.vtt', { text: apology }],
    ['.vtt', { status: 408 }],
    ['a.jpg', { status: 429 }],
  ];
  for (const [part, trouble] of cases) {
    const phone = await createPhone();
    phone.trouble.set(part, trouble);
    const app = await open(phone);
    app.addToQueue('1');
    await until(() => app.item('1')?.state === 'DONE');
    for (let moment = 0; moment < 500; moment++) await setImmediate();
    phone.trouble.clear();
    phone.setAppState('background');
    phone.setAppState('active');
    await app.settled();
    const { availableSubtitles, imageUrlLocal } = app.item('1') ?? {};
    const message = `${part} ${JSON.stringify(trouble)}`;
    expect([availableSubtitles, Boolean(imageUrlLocal)], message).toEqual([['en', 'fr', 'ar'], true]);
  }
});

it.each(['.mp4', 'a.jpg', 'graphql', 'metadata.json', '.vtt'])(
  'whoever stays in the app has the whole talk by itself after a service was busy for half a minute: %s',
  async (part) => {
    const phone = await createPhone();
    phone.trouble.set(part, { status: 503 });
    const app = await open(phone);
    app.addToQueue('1');
    const pressedAt = Date.now();
    await until(() => Date.now() > pressedAt + 30_000);
    phone.trouble.clear();
    await until(() => app.item('1')?.imageUrlLocal && app.item('1')?.availableSubtitles?.length === 3);
    await until(() => app.item('1')?.state === 'DONE');
  },
);

it('a service that is busy for longer is left alone until the next chance, however many talks need it', async () => {
  const phone = await createPhone();
  phone.trouble.set('graphql', { status: 503 });
  const app = await open(phone);
  const ids = ['1', '2', '3', '4', '5'];
  for (const id of ids) app.addToQueue(id);
  await until(() => ids.every((id) => app.item(id)?.state === 'DONE'));
  const before = phone.questions.length;
  const start = Date.now();
  await until(() => Date.now() > start + 600_000);
  // One for each talk whose film has just come, and ten for all of them.
  expect(phone.questions.length - before).toBeLessThanOrEqual(15);
  phone.trouble.clear();
  phone.setAppState('background');
  phone.setAppState('active');
  await app.settled();
  expect(ids.map((id) => app.item(id)?.availableSubtitles?.length)).toEqual([3, 3, 3, 3, 3]);
});

it('a failed download whose rest was noted by a clock a month ahead begins with the next look', async () => {
  const phone = await createPhone();
  const app = await open(phone);
  await app.initialize();
  phone.trouble.set('.mp4', { status: 500 });
  const today = Date.now();
  vi.setSystemTime(today + 30 * 86_400_000);
  app.addToQueue('1');
  await until(() => app.item('1')?.state === 'FAILED');
  vi.setSystemTime(today);
  phone.trouble.clear();
  await app.queue.look();
  expect(app.item('1')?.state).toBe('DONE');
});

it('a service that sends another part than the one asked for is asked for the whole film', async () => {
  const phone = await createPhone({}, 5_000);
  const app = await open(phone);
  app.addToQueue('1');
  await until(() => phone.countReceived() > 2_000);
  phone.setConnection(OFFLINE);
  phone.trouble.set('.mp4', { from: 700 });
  phone.setConnection(WIFI);
  await app.settled();
  expect(await phone.isWholeFilm('1')).toBe(true);
});

it('the switch for cellular data counts as it stands when a byte is loaded; an answer in the dialog stays', async () => {
  const phone = await createPhone({}, 5_000);
  const app = await open(phone);
  app.addToQueue('1');
  app.addToQueue('2', true);
  await until(() => phone.countReceived() > 1_000);
  phone.setConnection(CELLULAR);
  await until(() => phone.countReceived() > 2_000);
  app.settings.cellularDownloadsSet(false);
  expect(app.item('1')).toMatchObject({ state: 'PENDING', downloadProgress: expect.closeTo(0.4, 0) });
  const before = phone.countReceived();
  for (let moment = 0; moment < 200; moment++) await setImmediate();
  expect(phone.countReceived() - before).toBeLessThan(300);

  phone.setConnection(WIFI);
  await until(() => app.item('2')?.state === 'DOWNLOADING');
  phone.setConnection(CELLULAR);
  await until(() => app.item('2')?.state === 'DONE');
  phone.setConnection(WIFI);
  await app.settled();
  expect(phone.countReceived()).toBeLessThan(10_500);
});

it('a talk too large for the device says so once, and a smaller one gets its turn', async () => {
  const phone = await createPhone();
  const app = await open(phone);
  phone.setFreeBytes(1_000);
  phone.trouble.set('/1/', { length: 2_000 });
  app.addToQueue('1');
  app.addToQueue('2');
  await app.settled();
  expect([app.item('1')?.state, app.item('2')?.state]).toEqual(['FAILED', 'DONE']);
  vi.setSystemTime(Date.now() + 600_001);
  await app.queue.look();
  await app.settled();
  expect(app.toast.show.mock.calls).toEqual([
    [{ title: 'Download failed', message: 'You can manage your storage in Settings.' }],
    [{ message: 'Download complete!' }],
  ]);
});

it('whoever has signed out hears of no download', async () => {
  const phone = await createPhone();
  const app = await open(phone);
  app.addToQueue('1');
  phone.signOut();
  await app.settled();
  expect(app.toast.show).not.toHaveBeenCalled();
  expect(app.handleEngagement).toHaveBeenCalledOnce();
});

it('a lost connection brings the queue on again, also while nobody looks', async () => {
  const phone = await createPhone({}, 5_000);
  const app = await open(phone);
  app.addToQueue('1');
  await until(() => phone.countReceived() > 1_000);
  phone.setAppState('background');
  phone.setConnection(OFFLINE);
  expect(app.item('1')?.state).toBe('PENDING');
  phone.setConnection(WIFI);
  await app.settled();
  expect(films(phone)).toHaveLength(2);
});

it('a talk that the catalogue lacks is looked for again, and one that leaves it can be played and removed', async () => {
  const phone = await createPhone();
  const app = await open(phone);
  phone.withdrawn.add('1');
  app.addToQueue('1');
  app.addToQueue('2');
  await until(() => app.item('2')?.state === 'DONE');
  expect(app.item('1')?.state).toBe('PENDING');
  phone.withdrawn.clear();
  await app.queue.look();
  await app.settled();

  phone.withdrawn.add('1');
  const { readKeptTalk } = await import('./keptTalk');
  expect(await readKeptTalk('1')).toMatchObject({ id: '1', title: 'Talk 1' });
  await phone.lay('2/talk.json', '');
  expect(await readKeptTalk('2')).toMatchObject({ id: '2', title: 'Content unavailable' });
  await app.cancelDownload('1');
  expect(await readKeptTalk('1')).toBeNull();
  expect((await phone.list()).filter((path) => path.startsWith('1'))).toEqual([]);
});

it('two queues side by side know nothing of each other', async () => {
  const phone = await createPhone({}, 5_000);
  await phone.start();
  const [{ createDownloadStore }, { createDownloadQueue }] = await Promise.all([
    import('@/account/stores/downloads'),
    import('./createDownloadQueue'),
  ]);
  const wifi = {
    networkConnected: true,
    networkExpensive: false,
    allowExpensive: false,
    videoResolution: 'HD',
  } as const;
  const observe = <T>(value: T) => ({ current: () => value, subscribe: () => () => {} });
  const create = () => {
    const { store, setWork } = createDownloadStore();
    const queue = createDownloadQueue({
      store: Object.assign(store, { persist: { saved: async () => {} } }),
      prepare: async () => store.setState({ isInitialized: true }),
      conditions: observe(wifi),
      connectivity: { current: () => WIFI, refresh: async () => WIFI },
      appState: observe('active'),
      getVideoRecord: async () => ({ imageUrl: null }),
      keepTalk: async () => {},
      languages: () => [],
      tellOfEnd: () => {},
      tellOfFullDevice: () => {},
    });
    setWork(queue);
    queue.start();
    return store.getState;
  };
  const [one, other] = [create(), create()];
  one().addToQueue('1');
  other().addToQueue('2');
  await until(() => one().isDownloading && other().isDownloading);
  await one().cancelDownload('1');
  await until(() => other().downloads['2']?.state === 'DONE');
  expect([one().downloads, Object.keys(other().downloads)]).toEqual([{}, ['2']]);
});

it('a talk that was to come over Wi-Fi does not begin when that goes while the catalogue is asked', async () => {
  const phone = await createPhone();
  const app = await phone.start();
  await app.initialize();
  app.settings.cellularDownloadsSet(false);
  app.addToQueue('1');
  await app.run({
    async getVideoRecord() {
      phone.setConnection(CELLULAR);
      return { imageUrl: null };
    },
  });
  expect([app.item('1')?.state, films(phone)]).toEqual(['PENDING', []]);
});

it('nothing begins while nobody looks, but what has begun goes on to the last talk', async () => {
  const phone = await createPhone();
  const app = await open(phone);
  await app.initialize();
  await setImmediate();
  phone.setAppState('background');
  app.addToQueue('1');
  app.addToQueue('2');
  await app.queue.look();
  expect(films(phone)).toEqual([]);

  // The network goes between the two.
  const stop = app.store.subscribe(() => {
    if (app.item('1')?.state !== 'DONE') return;
    stop();
    phone.setConnection(OFFLINE);
  });
  phone.setAppState('active');
  phone.setAppState('background');
  await until(() => app.item('1')?.state === 'DONE');
  for (let moment = 0; moment < 50; moment++) await setImmediate();
  expect(app.item('2')?.state).toBe('PENDING');
  phone.setConnection(WIFI);
  await app.settled();
});

it('a talk that is wanted again while it is being removed comes with all that belongs to it', async () => {
  const languages = ['en', 'fr', 'ar', 'de', 'es', 'it', 'ja', 'ko', 'pl', 'pt', 'ru', 'tr', 'uk', 'zh'];
  for (let moment = 0; moment < 100; moment += 8) {
    const phone = await createPhone({}, 1_000);
    phone.setLanguages(languages);
    const app = await open(phone);
    app.addToQueue('1');
    app.addToQueue('2');
    for (let left = moment; left > 0; left--) await setImmediate();
    const removal = app.cancelDownload('1');
    await until(() => !app.item('1'));
    app.addToQueue('1');
    await removal;
    await app.settled();
    const paths = ['thumbnail.jpg', ...languages.map((code) => `subtitles/${code}.vtt`)].map((path) => `1/${path}`);
    expect(await phone.list(), `at ${moment}`).toEqual(expect.arrayContaining(paths));
    expect(app.item('1')?.availableSubtitles, `at ${moment}`).toEqual(languages);
  }
});

it('the languages that have not come when the app is closed come after its next start', async () => {
  const phone = await createPhone();
  const before = await open(phone);
  phone.trouble.set('fr.vtt', { isSilent: true });
  before.addToQueue('1');
  await until(() => before.item('1')?.state === 'DONE' && before.item('1')?.availableSubtitles?.includes('en'));
  clock.stand();
  await before.store.persist.saved();
  phone.trouble.clear();
  const after = await open(phone);
  clock.run();
  await after.initialize();
  await after.settled();
  expect(after.item('1')?.availableSubtitles).toEqual(['en', 'fr', 'ar']);
});

it('a talk that waits for the network and is removed leaves nothing, though its start is still under way', async () => {
  const phone = await createPhone();
  const app = await open(phone);
  await app.initialize();
  await setImmediate();
  let answer = () => {};
  phone.holdCatalogue(new Promise((resolve) => (answer = resolve)));
  phone.setAppState('background');
  app.addToQueue('1');
  void app.run();
  await until(() => phone.questions.length > 0);
  phone.setConnection(OFFLINE);
  const removal = app.cancelDownload('1');
  for (let moment = 0; moment < 30; moment++) await setImmediate();
  answer();
  await removal;
  for (let moment = 0; moment < 30; moment++) await setImmediate();
  expect(await phone.list()).toEqual([]);
});

it('a talk that is removed while the records of all are being kept stays removed', async () => {
  const phone = await createPhone();
  for (const id of ['1', '2']) {
    await phone.lay(`${id}/downloadMetadata.json`, { version: 2, id, availableSubtitles: ['en'] });
    await phone.lay(`${id}/video.mp4`, 'film');
  }
  let answer = () => {};
  phone.holdCatalogue(new Promise((resolve) => (answer = resolve)));
  const app = await open(phone);
  await app.initialize();
  await app.cancelDownload('2');
  answer();
  await vi.waitUntil(async () => (await phone.list()).includes('1/talk.json'), { interval: 1 });
  for (let moment = 0; moment < 30; moment++) await setImmediate();
  expect(await phone.list()).toEqual(['1', '1/downloadMetadata.json', '1/talk.json', '1/video.mp4']);
});
