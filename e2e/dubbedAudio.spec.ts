import { enterAsGuest } from './account';
import { expect, test } from './fixtures';
import { jumpTo, playingVideo, playTalk, pressControl, timeOf } from './playing';
import { seePlaying } from './see';

/** Dubbed into twelve languages. */
const TALK = '70101';

test.use({ locale: 'fr-FR' });

test('whoever uses the app in French hears a first dubbed talk in French, and loads no other voice for it', async ({
  app,
  control,
}) => {
  await enterAsGuest(app);
  const media = await playTalk(app, TALK);
  await jumpTo(media, 100);
  await seePlaying(media);
  const paths = (await control.log('media', 'manifest')).map(({ path }) => path);
  expect(paths).toEqual([`/${TALK}/fr/manifest.m3u8`]);
});

test('another voice that is long in coming shows that it loads, and the talk can be paused meanwhile', async ({
  app,
  control,
}) => {
  await enterAsGuest(app);
  const media = await playTalk(app, TALK);
  await jumpTo(media, 100);
  await seePlaying(media);
  await pressControl(app, 'VocariFeatureTooltipDismiss');
  // Longer than the picture stays covered, and not so long that the player gives up.
  await control.fault({ host: 'media', path: `^/${TALK}/manifest`, delayMs: 7_000 });
  await pressControl(app, 'VocariToggle');
  await expect(app.getByTestId('Player_Spinner')).toBeVisible();
  await pressControl(app, 'ControlsPlayPause');
  await expect(app.getByTestId('Player_LoadingThumbnail')).toHaveCount(0);
  await expect.poll(() => timeOf(playingVideo(app))).toBeGreaterThan(99);
  await expect(app.getByTestId('Player_Spinner')).toHaveCount(0);
  expect(await playingVideo(app).evaluate((element) => (element as HTMLVideoElement).paused)).toBe(true);
});

test('a talk whose French voice isn’t there begins in its own after some tries, and offers the others', async ({
  app,
  control,
}) => {
  await enterAsGuest(app);
  await control.fault({ host: 'media', path: `^/${TALK}/fr/`, status: 404 });
  await playTalk(app, TALK);
  await expect(app.getByTestId('VocariPill')).toContainText('Français');
  await control.clearFaults();
  await pressControl(app, 'VocariFeatureTooltipDismiss');
  for (const _press of ['off', 'on']) await pressControl(app, 'VocariToggle');
  const voices = async () => (await control.log('media', 'manifest')).map(({ path, status }) => `${status} ${path}`);
  const [french, own] = [`/${TALK}/fr/manifest.m3u8`, `/${TALK}/manifest.m3u8`];
  await expect.poll(async () => (await voices()).slice(-3)).toEqual([`404 ${french}`, `200 ${own}`, `200 ${french}`]);
  await seePlaying(playingVideo(app));
});
