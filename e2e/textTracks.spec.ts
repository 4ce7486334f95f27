import { enterAsGuest } from './account';
import { expect, test } from './fixtures';
import { jumpTo, playingVideo } from './playing';
import { seePlaying } from './see';

const TALK = '71052';

test.beforeEach(async ({ app }) => enterAsGuest(app));

test('a talk that was opened in Japanese has Japanese over its picture, however late the list of subtitles comes and though their file fails at first', async ({
  app,
  control,
}) => {
  await control.fault({ host: 'media', path: 'metadata.json', delayMs: 2_000 });
  await control.fault({ host: 'media', path: 'subtitles/ja', status: 503, times: 2 });
  await app.evaluate(
    (id) => window.__app.navigation.navigateToVideo(id, { startPlaying: true, initialSubtitleLanguageId: 'ja' }),
    TALK,
  );
  await seePlaying(playingVideo(app));
  await expect(app.getByTestId('SubtitleOverlay')).toBeVisible();
  expect(await control.log('media', `/${TALK}/subtitles/(?!ja)`)).toEqual([]);
});

test('without a list beside the stream its own subtitles are shown', async ({ app, control }) => {
  await control.fault({ host: 'media', path: 'metadata.json', status: 404 });
  await app.evaluate(
    (id) => window.__app.navigation.navigateToVideo(id, { startPlaying: true, initialSubtitleLanguageId: 'ja' }),
    TALK,
  );
  const media = playingVideo(app);
  await seePlaying(media);
  await jumpTo(media, 30);
  const shown = () =>
    media.evaluate((element) =>
      [...(element as HTMLVideoElement).textTracks]
        .filter(({ mode }) => mode === 'showing')
        .map((track) => track.language),
    );
  await expect.poll(shown).toEqual(['ja']);
});

test('a list of subtitles that fails at first is asked for again, and the chosen language is there', async ({
  app,
  control,
}) => {
  await control.fault({ host: 'media', path: 'metadata.json', status: 503, times: 2 });
  await app.evaluate(
    (id) => window.__app.navigation.navigateToVideo(id, { startPlaying: true, initialSubtitleLanguageId: 'ja' }),
    TALK,
  );
  await seePlaying(playingVideo(app));
  await expect(app.getByTestId('SubtitleOverlay')).toBeVisible({ timeout: 20_000 });
  expect(await control.log('media', `/${TALK}/subtitles/(?!ja)`)).toEqual([]);
});
