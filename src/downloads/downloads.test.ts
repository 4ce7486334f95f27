/*
 * Runs the whole queue against an imitation phone and checks what is left in its folders, its
 * stored records and its list of requests. A test sets up files, records or network trouble on the
 * phone, starts an app on it, and initializes that app before it counts on the records. Presses
 * then go in through addToQueue, run drives the queue, and settled waits for work that run leaves
 * behind. Starting a second app on the same phone stands for a restart: it sees only what the
 * first one left there.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { MOST_TRIES } from '@/platform/transfers/tries';
import { createPhone, hastenClock } from './testPhone';

let clock: ReturnType<typeof hastenClock>;
beforeEach(() => {
  for (const method of ['log', 'warn', 'error'] as const) vi.spyOn(console, method).mockImplementation(() => {});
  clock = hastenClock();
});
afterEach(() => clock.reset());

/**
 * Lays records out as the store keeps them, as JSON under one key. The list takes its order from
 * Object.keys, which puts whole-number ids in ascending order: items '4' and '1' give ['1', '4'].
 */
const stored = (...items: readonly object[]) => {
  const downloads = Object.fromEntries(items.map((item) => [(item as { id: string }).id, item]));
  return { 'download-storage': JSON.stringify({ state: { downloads, downloadedList: Object.keys(downloads) } }) };
};
const MINUTES_10 = 600_000;

describe('one talk', () => {
  it('comes with its picture and subtitles, and is told of once', async () => {
    const phone = await createPhone();
    const app = await phone.start();
    await app.initialize();
    // The id goes in as a number, while every later lookup uses the string '7'.
    app.addToQueue(7, false, 'Discover');
    await app.run();
    await app.settled();
    // The size is the film's bytes plus the picture's; subtitles are not counted. For an MP4
    // downloadTalk returns no availableSubtitles, so that list has to come from the companions.
    expect(app.item('7')).toMatchObject({
      state: 'DONE',
      downloadProgress: 1,
      downloadType: 'MP4',
      downloadSize: '307 B',
      availableSubtitles: ['en', 'fr', 'ar'],
      imageUrlLocal: expect.stringMatching(/^file:.*\/www\/downloads\/7\/thumbnail\.jpg$/),
    });
    expect(await phone.list()).toEqual(
      ['7', '7/downloadMetadata.json', '7/subtitles', '7/talk.json', '7/thumbnail.jpg', '7/video.mp4']
        .concat(['7/subtitles/ar.vtt', '7/subtitles/en.vtt', '7/subtitles/fr.vtt'])
        .sort(),
    );
    // Comparing the whole list of calls also proves that there was no second one.
    expect(app.handleEngagement.mock.calls).toEqual([['7', 'download_done', { sourceContext: 'Discover' }]]);

    // The folder alone brings it back.
    phone.keyValue.clear();
    const later = await phone.start();
    await later.initialize();
    // Each field recovered from the folder must equal the first app's record, which may hold more.
    // Had nothing been recovered, found would be empty and match anything, so the state is checked
    // separately below.
    const { createdAt: _, ...found } = later.item('7') ?? {};
    expect(app.item('7')).toMatchObject(found);
    expect(later.item('7')?.state).toBe('DONE');
  });

  // Trouble with the film decides the talk's state, while a missing picture or missing subtitles
  // do not keep it from being DONE. The broken connection ends in FAILED and not in PENDING
  // because the phone still counts as online; offline, the queue would postpone the talk.
  it.each([
    ['the film answers with an error', '.mp4', { status: 500 }, 'FAILED'],
    ['the film ends early', '.mp4', { length: 5000 }, 'FAILED'],
    ['the connection breaks', '.mp4', { error: new Error('reset') }, 'FAILED'],
    ['nobody tells how long the film is', '.mp4', { length: 0 }, 'DONE'],
    ['there is no picture', 'a.jpg', { status: 404 }, 'DONE'],
    ['there are no subtitles', 'graphql', { status: 500 }, 'DONE'],
  ])('when %s', async (_, part, trouble, state) => {
    const phone = await createPhone();
    phone.trouble.set(part, trouble);
    const app = await phone.start();
    await app.initialize();
    app.addToQueue('7');
    await app.run();
    const { downloadProgress, retryAt = 0 } = app.item('7') ?? {};
    expect(app.item('7')?.state).toBe(state);
    if (state === 'DONE') return expect(await phone.isWholeFilm('7')).toBe(true);
    expect(downloadProgress).toBe(0.001);
    // Time passes between the failure and this line. If 2,000 ms have gone by, the difference is
    // 600,000 - 2,000 - 600,000 = -2,000, which is within the 5,000 allowed either way.
    expect(Math.abs(retryAt - Date.now() - MINUTES_10)).toBeLessThan(5_000);
    expect(app.getNextInQueue()).toBeNull();
  });

  it('that does not fit is not loaded, and one that fills the device gives back what it took', async () => {
    const phone = await createPhone();
    const app = await phone.start();
    await app.initialize();
    // Too little room is noticed before the film comes: not one byte may be received.
    phone.setFreeBytes(100);
    app.addToQueue('7');
    await app.run();
    expect(phone.countReceived()).toBe(0);

    phone.setFreeBytes(1_000_000);
    // The queue recognises a full device with instanceof, so the error has to be made from the
    // very class that the started app uses.
    const { NoRoomError } = await import('@/platform/files/noRoom');
    phone.trouble.set('.mp4', { error: new NoRoomError('full') });
    app.addToQueue('8');
    await app.run();
    expect([app.item('7')?.state, app.item('8')?.state]).toEqual(['FAILED', 'FAILED']);
    // The records stay as FAILED, but the folders are gone.
    expect(await phone.list()).toEqual([]);
  });

  it('that fails unseen is tried again at once, but not for ever', async () => {
    const phone = await createPhone();
    phone.setAppState('background');
    phone.trouble.set('.mp4', { status: 500 });
    const app = await phone.start();
    await app.initialize();
    app.addToQueue('7');
    await app.run();
    await app.settled();
    expect(app.item('7')).toMatchObject({ state: 'PENDING', retryAt: expect.any(Number) });
    // The first unseen failure leaves the talk PENDING without a rest, so the queue takes it again
    // at once; the second sets retryAt and ends that. Each of the two runs makes one request and
    // MOST_TRIES repeats: with 3 repeats that would be 2 * (1 + 3) = 8.
    expect(phone.requests.filter((url) => url.endsWith('.mp4'))).toHaveLength(2 * (1 + MOST_TRIES));
  });
});

describe('the queue', () => {
  it('loads one talk at a time, however often it is asked, in the order of the presses', async () => {
    const phone = await createPhone();
    const app = await phone.start();
    await app.initialize();
    for (const id of ['9', '8', '7']) app.addToQueue(id);
    // A second press on a waiting talk adds no second entry. It changes sourceContext but leaves
    // expensive at false, although true is passed.
    app.addToQueue('7', true, 'Home');
    expect(app.item('7')).toMatchObject({ expensive: false, sourceContext: 'Home' });
    expect(app.store.getState().downloadedList).toEqual(['7', '8', '9']);
    // While one call is looking for a talk, processQueue turns the others away and only remembers
    // that they asked. It also begins each following talk without waiting for it, hence settled.
    await Promise.all([app.run(), app.run(), app.run()]);
    await app.settled();
    expect(phone.requests.filter((url) => url.endsWith('.mp4')).map((url) => url.split('/').at(-2))).toEqual([
      '9',
      '8',
      '7',
    ]);
  });

  // Each row changes the conditions of one run and names the talks that are DONE when it returns.
  // Over Wi-Fi that is only the first, because a run waits for the talk it began and not for the
  // next. A talk that the catalogue lacks is skipped in the same pass, so there the second one is
  // finished.
  it.each<[string, object, readonly string[]]>([
    ['Wi-Fi', {}, ['1']],
    ['no network', { networkConnected: false }, []],
    // The first talk waits for Wi-Fi, and the others with it.
    ['cellular, not allowed', { networkExpensive: true }, []],
    ['cellular, allowed', { networkExpensive: true, allowExpensive: true }, ['1']],
    [
      'a talk that the catalogue lacks',
      { getVideoRecord: async (id: string) => (id === '1' ? null : { imageUrl: '' }) },
      ['2'],
    ],
  ])('over %s', async (_, params, begun) => {
    const phone = await createPhone();
    const app = await phone.start();
    await app.initialize();
    app.addToQueue('1');
    app.addToQueue('2', true);
    await app.run(params);
    expect(
      Object.values(app.store.getState().downloads).flatMap(({ id, state }) => (state === 'DONE' ? id : [])),
    ).toEqual(begun);
  });
});

describe('a removal', () => {
  it('in the middle leaves nothing, lets the next talk begin, and the same one come again', async () => {
    const phone = await createPhone();
    const app = await phone.start();
    await app.initialize();
    app.addToQueue('7');
    const running = app.run();
    // The removal has to strike while the film is being written, so the test waits for its file
    // and not for the run.
    await vi.waitUntil(async () => (await phone.list()).includes('7/video.mp4'), { interval: 1 });
    const removal = app.cancelDownload(7);
    // Checked before any wait: the removal must free the queue at once, not only when the files
    // are gone.
    expect(app.store.getState()).toMatchObject({ isDownloading: false, currentDownloadId: null });
    await Promise.all([running, removal]);
    expect(await phone.list()).toEqual([]);
    app.addToQueue('7');
    await app.run();
    expect(app.item('7')?.state).toBe('DONE');
    expect(await phone.isWholeFilm('7')).toBe(true);
  });

  it('in the first moment of a start holds', async () => {
    const phone = await createPhone();
    await phone.lay('7/downloadMetadata.json', { version: 2, id: '7' });
    await phone.lay('7/video.mp4', 'film');
    const app = await phone.start();
    // The removal comes before the record exists. It has to wait for the shared preparation, which
    // finds the folder, and only then take away both.
    await Promise.all([app.initialize(), app.cancelDownload('7')]);
    expect([await phone.list(), app.store.getState().downloads]).toEqual([[], {}]);
  });

  it('on a full device holds, though the app is closed at once', async () => {
    const phone = await createPhone();
    const app = await phone.start();
    await app.initialize();
    app.addToQueue('7');
    await app.run();
    await app.settled();
    // The finished record must be in storage first, or there would be no old one that could come
    // back.
    await app.store.persist.saved();
    phone.fillWith('7/video.mp4');
    // With the clock standing, no later timer can help the removal to get its records saved; it
    // has to manage that before it returns. An old record left behind would make the next start
    // load the talk again.
    clock.stand();
    await app.cancelDownload('7');
    clock.run();
    const later = await phone.start();
    await later.initialize();
    expect(later.store.getState().downloads).toEqual({});
  });

  it('never reaches beyond the folder of its talk', async () => {
    const phone = await createPhone();
    await phone.lay('7/downloadMetadata.json', { version: 2, id: '7' });
    await phone.lay('7/video.mp4', 'film');
    const app = await phone.start();
    // Read as paths, plain or percent-decoded, such ids lead to the downloads folder itself or to
    // its parent, so removing "their" files would take talk 7 along.
    for (const id of ['', '.', '..', '%2e%2e', '../downloads', '%2E%2E%2Fdownloads']) {
      app.addToQueue(id);
      await app.cancelDownload(id);
    }
    expect(await phone.list()).toEqual(['7', '7/downloadMetadata.json', '7/video.mp4']);
    expect(Object.keys(app.store.getState().downloads)).toEqual(['7']);
  });
});

describe('a start', () => {
  // The rest is spread last, so a test can replace any field, the version included.
  const facts = (id: string, rest: object = {}) => ({
    version: 2,
    id,
    availableSubtitles: ['en'],
    downloadSize: '1 KB',
    ...rest,
  });

  it('finds whole talks by their folders, those of earlier releases too', async () => {
    const phone = await createPhone();
    await phone.lay('1/downloadMetadata.json', facts('1'));
    await phone.lay('1/video.mp4', 'film');
    await phone.lay('2/metaData.json', { version: 1, details: { videoId: 2 }, m3u8FileName: 'video.m3u8' });
    await phone.lay('2/video.m3u8', '#EXTM3U');
    await phone.lay('3/downloadMetadata.json', facts('3', { version: '2' })); // of a kind that nothing can play
    await phone.lay('4/downloadMetadata.json', facts('1', { version: 9 })); // would lead to another talk's folder
    await phone.lay('5/downloadMetadata.json', '{"version":');
    await phone.lay('6/video.mp4', 'half a film');
    const app = await phone.start();
    await app.initialize();
    expect(app.store.getState().downloads).toEqual({
      1: expect.objectContaining({
        downloadType: 'MP4',
        videoLocalUri: expect.stringMatching(/^file:.*\/1\/video\.mp4$/),
      }),
      2: expect.objectContaining({ downloadType: 'HLS', videoLocalUri: '2/video.m3u8', state: 'DONE' }),
    });
    // Folders 3 and 6 are cleared away. Folders 4 and 5 yield no record either, but their facts
    // are unreadable or of an unknown version, and they stay.
    expect((await phone.list()).filter((path) => !path.includes('/'))).toEqual(['1', '2', '4', '5']);
  });

  it('begins again what was interrupted, and what has lost its film', async () => {
    const phone = await createPhone();
    const address = new URL(`file://${phone.folder}`).href;
    const done = { state: 'DONE', downloadProgress: 1, downloadType: 'MP4' };
    for (const [key, value] of Object.entries(
      stored(
        { id: '1', state: 'DOWNLOADING', downloadProgress: 0.6 },
        { id: '2', ...done, videoLocalUri: `${address}2/video.mp4`, absolutePath: `${address}2` },
        { id: '3', ...done, videoLocalUri: 'file:///elsewhere/film.mp4' },
        { id: '4', ...done, videoLocalUri: `${address}4/video.mp4` },
      ),
    ))
      phone.keyValue.set(key, value);
    await phone.lay('1/video.mp4', 'half');
    await phone.lay('4/video.mp4', 'film'); // its facts could not be written
    const app = await phone.start();
    await app.initialize();
    const again = { state: 'PENDING', downloadProgress: 0.001 };
    // Talk 1 keeps its 0.6 because the beginning of its film is there. Talk 2 has no film, so it
    // starts over and loses its old paths. Talk 3 points outside the downloads folder and is left
    // as it was.
    expect(app.store.getState().downloads).toEqual({
      1: { id: '1', state: 'PENDING', downloadProgress: 0.6 },
      2: { id: '2', ...again },
      3: expect.objectContaining(done),
      4: expect.objectContaining(done),
    });
    expect(app.store.getState()).toMatchObject({ isDownloading: false, isInitialized: true });
  });

  it('joins an early press with what was stored, and leaves folders alone whose records it cannot read', async () => {
    const phone = await createPhone(stored({ id: '1', state: 'FAILED', downloadProgress: 0.001 }));
    const app = await phone.start();
    app.addToQueue('1');
    app.addToQueue('2');
    await app.initialize();
    // The early press on talk 1 does not replace its stored FAILED record, and talk 2, which is
    // new, goes to the front of the list.
    expect(app.store.getState().downloadedList).toEqual(['2', '1']);
    expect([app.item('1')?.state, app.item('2')?.state]).toEqual(['FAILED', 'PENDING']);

    // Without readable records nobody can tell whether this film is whole. When there were simply
    // no records, a folder holding just a film was cleared away.
    phone.keyValue.set('download-storage', '{"state":');
    await phone.lay('3/video.mp4', 'perhaps whole');
    await (await phone.start()).initialize();
    expect(await phone.list()).toContain('3/video.mp4');
  });
});

it('closed at any moment, the app finishes what was begun and keeps nothing half', async () => {
  let moment = 0;
  // Each round lets the app die a little later, on a fresh phone, until one lives through all its
  // work.
  for (let hasDied = true; hasDied; moment += 7) {
    const phone = await createPhone();
    const before = await phone.start();
    await before.initialize();
    before.addToQueue('1');
    await before.run();

    const app = await phone.start(moment);
    // Not awaited directly, since the work of an app that dies may never end; the race below also
    // ends with its death.
    const work = (async () => {
      await app.initialize();
      app.addToQueue('2');
      await Promise.all([app.run(), app.cancelDownload('1')]);
      await app.store.persist.saved();
    })();
    await Promise.race([work, vi.waitUntil(app.hasDied, { timeout: 10_000, interval: 1 })]);
    hasDied = app.hasDied();

    const after = await phone.start();
    // Nothing is pressed again: start alone has to pick up whatever the closed app left
    // unfinished.
    after.queue.start();
    await after.initialize();
    await after.settled();
    const { downloads } = after.store.getState();
    // Folders and records must match one to one. Talk 1 may be whole or gone, and talk 2 may be
    // missing if its press was never saved, but neither may be half there.
    expect(
      (await phone.list()).filter((path) => !path.includes('/')),
      `at ${moment}`,
    ).toEqual(Object.keys(downloads));
    for (const { id, state } of Object.values(downloads)) {
      expect([id, state, await phone.isWholeFilm(id)], `at ${moment}`).toEqual([id, 'DONE', true]);
    }
  }
  // Guards against a loop that ends too soon. The step is added after the last round too, so 42 is
  // the least that passes: rounds at 0, 7, 14, 21, 28 and 35, the first five of them with a death.
  expect(moment).toBeGreaterThan(40);
});
