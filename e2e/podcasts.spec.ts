import type { Page } from '@playwright/test';
import { enterAsGuest } from './account';
import type { ControlClient } from './control';
import { expect, test } from './fixtures';
import { fling } from './fling';
import { jumpTo, playFirstEpisode, sound, timeOf } from './playing';
import { seePicture, seePlaying } from './see';

const SHOW = '501';

const row = (app: Page, id: string) => app.getByTestId(`PodcastEpisodeListItem_${id}`);

interface PodcastInfo {
  readonly progress: Readonly<Record<string, number>>;
  readonly history: readonly { readonly id: string }[];
}

async function stored(app: Page): Promise<PodcastInfo> {
  const pairs = await app.evaluate(() => window.__platform.keyValue());
  return JSON.parse(pairs['podcast-info-storage'] ?? '{"state":{"progress":{},"history":[]}}').state;
}

interface Episode {
  readonly id: string;
  readonly sec: number;
  readonly title?: string;
}

/** A show with these episodes, the first of them the newest. */
async function publishShow(control: ControlClient, episodes: readonly Episode[]) {
  const published = Date.now();
  const show = {
    id: SHOW,
    index: 0,
    title: 'The Long Hour',
    description: 'One show to test them all.',
    image_url: 'https://images.vyk.example/podcasts/1.jpg',
    last_published: published,
  };
  await control.publish({
    podcasts: { created: [show] },
    podcast_episodes: {
      created: episodes.map(({ id, sec, title = `Episode ${id}` }, place) => ({
        id,
        podcast_id: SHOW,
        index: episodes.length - place,
        title,
        description: `What episode ${id} is about.`,
        media_id: id,
        media_url: `https://media.vyk.example/podcasts/${id}.mp3`,
        duration: sec,
        published,
      })),
    },
  });
}

/** What was published before the first start is there with the first look at the catalogue. */
async function enterWith(app: Page, control: ControlClient, episodes: Parameters<typeof publishShow>[1]) {
  await publishShow(control, episodes);
  await app.goto('/app');
  await enterAsGuest(app);
  await app.getByTestId('BottomTab_Podcasts').click();
  // The whole catalogue comes with it.
  await expect(app.getByTestId(`PodcastCover_${SHOW}`)).toBeVisible();
}

async function openShow(app: Page): Promise<void> {
  await app.getByTestId('BottomTab_Podcasts').click();
  await app.getByTestId(`PodcastCover_${SHOW}`).click();
  await expect(app.getByTestId('PodcastDetailsCard')).toBeVisible();
}

test('an episode sounds, is told of once, and goes on where it was after the app was killed', async ({
  page: app,
  control,
}) => {
  await enterWith(app, control, [
    { id: 'a', sec: 120 },
    { id: 'b', sec: 1_800 },
  ]);
  await openShow(app);
  await row(app, 'a').click();
  await seePlaying(sound(app));
  await expect(app.getByTestId('AudioPlayer')).toContainText('What episode a is about.');
  await expect.poll(async () => (await control.events('player_start')).length).toBe(1);
  await expect.poll(async () => (await stored(app)).progress.a).toBeGreaterThan(0.08);
  expect((await stored(app)).history[0]).toMatchObject({ id: 'a' });

  await app.reload();
  await openShow(app);
  await expect(row(app, 'a')).toContainText('2 min left');
  await row(app, 'a').click();
  await seePlaying(sound(app));
  expect(await timeOf(sound(app))).toBeGreaterThan(9);

  // The device's own controls, and the row that follows them.
  const press = (action: MediaSessionAction) =>
    app.evaluate((wanted) => window.__platform.pressMediaControl(wanted), action);
  expect(await app.evaluate(() => navigator.mediaSession.metadata?.title)).toBe('Episode a');
  const before = await timeOf(sound(app));
  await press('seekforward');
  await expect.poll(() => timeOf(sound(app))).toBeGreaterThan(before + 9.9);
  await press('pause');
  await app.getByTestId('AudioPlayer_Minimize').click();
  await expect(row(app, 'a').getByTestId('IconPlay')).toBeVisible();
});

test('three episodes follow each other where nobody looks, at the chosen speed', async ({ page: app, control }) => {
  const ids = ['a', 'b', 'c'];
  await enterWith(
    app,
    control,
    ids.map((id) => ({ id, sec: 8 })),
  );
  await openShow(app);
  await row(app, 'a').click();
  await seePlaying(sound(app));
  await app.getByTestId('AudioPlayer_SpeedPickerTrigger').click();
  await app.getByTestId('AudioPlayer_SpeedOption_2').click();
  await app.getByTestId('AudioPlayer_SpeedPickerDone').click();
  await app.evaluate(() => window.__platform.setAppState('background'));
  await expect.poll(() => control.log('media', 'podcasts/b.mp3')).not.toHaveLength(0);
  expect((await stored(app)).progress.a).toBeLessThan(1);
  await expect.poll(async () => (await stored(app)).progress).toEqual({ a: 1, b: 1, c: 1 });
  expect(await sound(app).evaluate((element) => (element as HTMLAudioElement).playbackRate)).toBe(2);

  await app.evaluate(() => window.__platform.setAppState('active'));
  await expect(app.getByTestId('AudioPlayer_ReplayButton')).toBeVisible();
  await app.evaluate(() => window.__platform.setAppState('background'));
  const told = async (event: string) => (await control.events(event)).map(({ episode_id: id }) => id);
  await expect.poll(() => told('player_complete')).toEqual(ids);
  expect(await told('player_start')).toEqual(ids);
});

test('the page docks under the finger and the sound goes on through the app, until the bar is thrown aside', async ({
  app,
}) => {
  await enterAsGuest(app);
  await playFirstEpisode(app);
  // The screens behind the page are out of the keyboard's reach.
  const reached = new Set<string | undefined>();
  for (let press = 0; press < 8; press++) {
    await app.keyboard.press('Tab');
    reached.add(await app.evaluate(() => (document.activeElement as HTMLElement).dataset.testid));
  }
  expect([...reached]).toContain('ControlsPlayPause');
  expect([...reached].filter((id) => /BottomTab|EpisodeListItem|HeaderBack/.test(id ?? ''))).toEqual([]);
  await app.setViewportSize({ width: 740, height: 360 });
  await expect(app.getByTestId('AudioPlayer').getByText('Speed')).toBeInViewport({ ratio: 1 });
  await app.setViewportSize({ width: 390, height: 844 });
  await fling(app, { x: 195, y: 330 }, { x: 5, y: 100 }, 8);
  const bar = app.getByTestId('AudioPlayerMini');
  const topOf = (testId: string) => async () => (await app.getByTestId(testId).boundingBox())?.y;
  await expect.poll(topOf('AudioPlayerMini')).toBe(844 - 54 - 60);
  for (const tab of ['MyLibrary', 'Home']) await app.getByTestId(`BottomTab_${tab}`).click();
  await seePlaying(sound(app));

  // Whoever has read on in the description, and comes back to the page, still pulls it down.
  await app.setViewportSize({ width: 390, height: 480 });
  await app.getByTestId('AudioPlayerMini_Expand').click();
  // A pointer on its way to the title would scroll the frame of a page that still rises.
  await expect.poll(topOf('AudioPlayer')).toBe(0);
  const title = app.getByTestId('AudioPlayer').getByRole('heading');
  await title.hover();
  await app.mouse.wheel(0, 200);
  await expect(title).not.toBeInViewport();
  await app.getByTestId('AudioPlayer_Minimize').click();
  await app.getByTestId('AudioPlayerMini_Expand').click();
  await expect.poll(topOf('AudioPlayer')).toBe(0);
  await fling(app, { x: 40, y: 100 }, { x: 5, y: 100 }, 8);
  await expect(bar).toBeVisible();
  await app.setViewportSize({ width: 390, height: 844 });
  await expect.poll(topOf('AudioPlayerMini')).toBe(844 - 54 - 60);

  await fling(app, { x: 195, y: 760 }, { x: 100, y: 5 }, 8);
  await expect(bar).toHaveCount(0);
  await expect(sound(app)).toHaveCount(0);
});

test('a talk and a podcast never sound together', async ({ app }) => {
  await enterAsGuest(app);
  await playFirstEpisode(app);
  await app.getByTestId('AudioPlayer_Minimize').click();
  await app.evaluate(() => window.__app.navigation.navigateToVideo('70101', { startPlaying: true }));
  await seePlaying(app.getByTestId('Player_HlsVideo').locator('visible=true'));
  await expect(app.getByTestId('AudioPlayerMini')).toHaveCount(0);
  await expect(sound(app)).toHaveCount(0);

  await app.getByTestId('BottomTab_Podcasts').click();
  await app
    .getByTestId(/^PodcastEpisodeListItem_/)
    .first()
    .click();
  await seePlaying(sound(app));
  await expect(app.locator('video')).toHaveCount(0);
});

test('a link opens the episode that it names, and plays it in the bar', async ({ page: app, control }) => {
  await enterWith(
    app,
    control,
    Array.from({ length: 40 }, (_, place) => ({ id: `e${place + 1}`, sec: 60 })),
  );
  const openLink = (episodeId: string) =>
    app.evaluate(
      ([id, episode]) =>
        window.__app.navigation.navigateToPodcast(
          { id, title: '' },
          { episodeId: episode, startPlaying: true, sourceContext: 'deeplink' },
        ),
      [SHOW, episodeId] as const,
    );
  await openLink('e30');
  await expect(row(app, 'e30')).toBeInViewport({ ratio: 1 });
  await seePlaying(sound(app));
  await expect(app.getByTestId('AudioPlayerMini')).toContainText('Episode e30');

  // From another page, and while the speed is being chosen.
  await app.getByTestId('BottomTab_Home').click();
  await app.getByTestId('AudioPlayerMini_Expand').click();
  await app.getByTestId('AudioPlayer_SpeedPickerTrigger').click();
  await expect(app.getByTestId('AudioPlayer_SpeedPickerDone')).toBeVisible();
  await openLink('e5');
  await expect(app.getByTestId('AudioPlayerMini')).toContainText('Episode e5');
  await expect(app.getByTestId('AudioPlayer_SpeedPickerDone')).toHaveCount(0);
  await seePlaying(sound(app));
});

test('the second tap of a double tap on an episode leaves it at its place', async ({ app }) => {
  await enterAsGuest(app);
  await app.getByTestId('BottomTab_Podcasts').click();
  await app.getByTestId('PodcastCover_7').click();
  const episode = app.getByTestId(/^PodcastEpisodeListItem_/).first();
  await expect(episode).toBeVisible();
  /** Taps the seek bar a tenth of a second after it has come. */
  const tapSoon = app.evaluate(
    () =>
      new Promise<void>((resolve) => {
        const tap = (bar: Element) => {
          const { x, y, width, height } = bar.getBoundingClientRect();
          const at = {
            clientX: x + width / 2,
            clientY: y + height / 2,
            pointerId: 1,
            pointerType: 'mouse',
            bubbles: true,
          };
          for (const type of ['pointerdown', 'pointerup']) bar.dispatchEvent(new PointerEvent(type, at));
          resolve();
        };
        const observer = new MutationObserver(() => {
          const bar = document.querySelector('[data-testid=ControlsSlider]');
          if (!bar) return;
          observer.disconnect();
          setTimeout(tap, 100, bar);
        });
        observer.observe(document.body, { childList: true, subtree: true });
      }),
  );
  await episode.click();
  await tapSoon;
  await seePlaying(sound(app));
  expect(await timeOf(sound(app))).toBeLessThan(600);
  await app.getByTestId('ControlsSlider').click();
  await expect.poll(() => timeOf(sound(app))).toBeGreaterThan(600);
});

test('a show whose picture does not come is named in its place', async ({ app, control }) => {
  await control.fault({ host: 'pixmill', status: 503 });
  await enterAsGuest(app);
  await app.getByTestId('BottomTab_Podcasts').click();
  const cover = app.getByTestId('PodcastCover_1');
  await expect(cover).toContainText('VYK Talks Daily');
  await control.clearFaults();
  await seePicture(cover);
  await expect(cover).not.toContainText('VYK Talks Daily');
});

const connect = (app: Page, isConnected: boolean) =>
  app.evaluate((state) => window.__platform.setConnectivity({ isConnected: state }), isConnected);

test('an episode that cannot be had offers to play: one press or the returning network brings it', async ({
  page: app,
  control,
}) => {
  await app.clock.install();
  await enterWith(
    app,
    control,
    ['9000', '9001', '9002'].map((id) => ({ id, sec: 1_800 })),
  );
  await openShow(app);
  await control.fault({ host: 'media', path: '/podcasts/', status: 503 });
  await row(app, '9001').click();
  const playPause = app.getByTestId('AudioPlayer').getByTestId('ControlsPlayPause');
  const playSign = playPause.locator('polygon');
  await expect(playSign).toBeVisible();
  await control.clearFaults();
  await playPause.click();
  await seePlaying(sound(app));

  // Without a network each press says why nothing comes, and the cover is there all the same.
  await connect(app, false);
  await control.fault({ drop: true });
  await app.getByTestId('AudioPlayer_Minimize').click();
  await row(app, '9002').click();
  const reason = app.getByText("You're offline. Please check your connection.");
  await expect(reason).toBeVisible();
  await seePicture(app.getByTestId('AudioPlayer_Image'));
  await expect(reason).toHaveCount(0);
  await playPause.click();
  await expect(reason).toBeVisible();
  await expect(playSign).toBeVisible();
  await expect(reason).toHaveCount(0);
  await app.getByTestId('AudioPlayer_Minimize').click();
  await row(app, '9002').click();
  await expect(reason).toBeVisible();
  await control.clearFaults();
  await connect(app, true);
  await seePlaying(sound(app));

  // A host that takes the request and says nothing.
  await control.fault({ host: 'media', path: '9000', delayMs: 600_000 });
  await row(app, '9000').click();
  await expect.poll(() => control.log('media', '9000')).toHaveLength(1);
  await expect(playSign).toHaveCount(0);
  await app.clock.fastForward(20_000);
  await expect(playSign).toBeVisible();
});

test('an episode that stops in a tunnel of 10 minutes goes on by itself, and after 20 it waits for play', async ({
  page: app,
  control,
}) => {
  await enterWith(app, control, [{ id: '9001', sec: 1_800 }]);
  await openShow(app);
  // Else all of it would have come before the tunnel.
  const slowDown = () => control.fault({ host: 'media', bytesPerSec: 50_000 });
  await slowDown();
  await row(app, '9001').click();
  await seePlaying(sound(app));
  const playPause = app.getByTestId('AudioPlayer').getByTestId('ControlsPlayPause');
  const playSign = playPause.locator('polygon');
  const goThroughTunnel = async (placeSec: number, lengthMs: number) => {
    await connect(app, false);
    await control.fault({ drop: true });
    await jumpTo(sound(app), placeSec);
    await expect(playSign).toBeVisible();
    // The phone sleeps meanwhile: its clock goes on, and no timer of the app.
    await app.evaluate((passedMs) => {
      const { now } = Date;
      Date.now = () => now() + passedMs;
    }, lengthMs);
    await control.clearFaults();
    await slowDown();
    await connect(app, true);
  };
  await goThroughTunnel(600, 600_000);
  await seePlaying(sound(app));
  expect(await timeOf(sound(app))).toBeGreaterThan(599);

  await goThroughTunnel(1_200, 1_200_000);
  await expect(app.getByTestId('OfflineToasterBody')).not.toBeInViewport();
  await expect(playSign).toBeVisible();
  await playPause.click();
  await seePlaying(sound(app));
  expect(await timeOf(sound(app))).toBeGreaterThan(1_199);
});

test('a new episode moves no row under the finger; the next look at the show has it', async ({
  page: app,
  control,
}) => {
  await app.clock.install();
  await enterWith(app, control, [{ id: '9001', sec: 1_800 }]);
  await openShow(app);
  await expect(row(app, '9001')).toBeVisible();
  await publishShow(control, [
    { id: '9002', sec: 1_800 },
    { id: '9001', sec: 1_800, title: 'A better title' },
  ]);
  const sync = async () => {
    await app.clock.fastForward('01:05:00'); // unless the last one still runs
    await expect(row(app, '9001')).toContainText('A better title', { timeout: 3_000 });
  };
  await expect(sync).toPass();
  await expect(row(app, '9002')).toHaveCount(0);
  await app.getByTestId('BottomTab_Home').click();
  await app.getByTestId('BottomTab_Podcasts').click();
  await expect(row(app, '9002')).toBeVisible();

  // The app stays in memory over night: what was new today isn't any more.
  await app.evaluate(() => window.__platform.pressBack());
  const cover = app.getByTestId(`PodcastCover_${SHOW}`);
  await expect(cover).toBeVisible();
  const day = (await cover.textContent()) ?? '';
  await app.evaluate(() => window.__platform.setAppState('background'));
  await app.clock.fastForward('25:00:00');
  await app.evaluate(() => window.__platform.setAppState('active'));
  await expect(cover).not.toHaveText(day);
});

test('whoever chooses Arabic finds the episode at the same second after the restart', async ({ app }) => {
  await enterAsGuest(app);
  await playFirstEpisode(app);
  await expect.poll(() => timeOf(sound(app))).toBeGreaterThan(16); // a position is kept every ten seconds
  const left = await sound(app).evaluate((element) => {
    const { currentTime, duration } = element as HTMLAudioElement;
    return (currentTime - 2) / duration; // reports come once a second
  });
  await app.evaluate(() => window.__app.settings.getState().appLocaleSet('ar'));
  await expect(app.locator('html')).toHaveAttribute('dir', 'rtl');
  await expect(app.getByTestId('BottomTab_Home')).toBeVisible();
  const [kept] = Object.values((await stored(app)).progress);
  expect(kept).toBeGreaterThan(left);
});
