import { startAsGuest } from './account';
import { expect, test } from './fixtures';
import { jumpTo, playingVideo, playTalk, timeOf } from './playing';
import { seePlaying } from './see';

/** A minute long. */
const TALK = '71001';

test.beforeEach(async ({ app }) => startAsGuest(app));

test('the device’s own media controls show the talk, pause it, play it and go ten seconds either way', async ({
  app,
}) => {
  const press = (action: MediaSessionAction) =>
    app.evaluate((name) => window.__platform.pressMediaControl(name), action);
  const shown = () =>
    app.evaluate(() => {
      const { metadata, playbackState } = navigator.mediaSession;
      return { title: metadata?.title, picture: metadata?.artwork[0]?.src, playbackState };
    });
  const media = await playTalk(app, TALK);
  await jumpTo(media, 30);
  const title = await app.getByTestId('VideoScreen').locator('visible=true').getByRole('heading').first().textContent();
  await expect.poll(shown).toEqual({ title, picture: expect.stringContaining('http'), playbackState: 'playing' });

  await press('pause');
  await expect.poll(() => media.evaluate((element) => (element as HTMLVideoElement).paused)).toBe(true);
  expect((await shown()).playbackState).toBe('paused');
  const pausedAt = await timeOf(media);
  await press('seekforward');
  await expect.poll(() => timeOf(media)).toBeCloseTo(pausedAt + 10, 0);
  await press('seekbackward');
  await expect.poll(() => timeOf(media)).toBeCloseTo(pausedAt, 0);
  await expect
    .poll(() => app.evaluate(() => window.__platform.mediaControlsTime()))
    .toEqual({ duration: expect.closeTo(60, 0), position: expect.closeTo(pausedAt, 0) });
  await press('play');
  await seePlaying(playingVideo(app));
});
