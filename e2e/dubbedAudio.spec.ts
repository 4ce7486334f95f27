import { enterAsGuest } from './account';
import { expect, test } from './fixtures';
import { jumpTo, playTalk } from './playing';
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
