import { enterAsGuest } from './account';
import { expect, test } from './fixtures';

const TALK = '70119'; // in English, French and many more

test('the transcript follows the speaker, takes the talk to a time and changes its language', async ({
  app,
  control,
}) => {
  const file = (code: string) => `^/${TALK}/subtitles/${code}\\.vtt`;
  const french = await (await fetch(`${new URL(app.url()).origin}/~media.vyk.example/${TALK}/subtitles/fr.vtt`)).text();
  await control.fault({ host: 'media', path: file('fr'), status: 200, body: french.replaceAll('\n', '\r\n') });
  await control.fault({ host: 'media', path: file('de'), status: 500 });
  await enterAsGuest(app);
  await app.evaluate((id) => window.__app.navigation.navigateToVideo(id, { startPlaying: false }), TALK);
  await app.getByTestId('VideoScreenPlayButton_Play').click();
  await app.getByTestId('VideoScreen_ReadTranscriptButton').click();

  const time = () => app.getByTestId('Player_HlsVideo').evaluate((video) => (video as HTMLVideoElement).currentTime);
  const paragraph = app.getByTestId('Transcript_Paragraph_4');
  await paragraph.getByTestId('Transcript_TimecodeButton').click();
  await expect.poll(time).toBeGreaterThan(79);
  await expect(paragraph.getByTestId('Transcript_TimecodeButton')).toHaveAttribute('aria-pressed', 'true');
  await expect.poll(async () => (await paragraph.boundingBox())?.y).toBeLessThan(400);

  const choose = async (code: string) => {
    // The text that follows the speaker may just be taking it out of sight.
    await app.getByTestId('TranscriptLanguage_Trigger').dispatchEvent('click');
    await app.getByTestId(`TranscriptLanguage_Item_${code}`).click();
  };
  const text = app.getByTestId('TranscriptList_Paragraph').first();
  await choose('fr');
  await expect(text).toContainText('Respirez');
  await expect(app.getByTestId('Transcript_Content')).toContainText('Salma Brandt');
  await choose('de');
  await expect(text).toHaveCount(0);
  await choose('en');
  await expect(text).toContainText('Take a breath');
  expect(await control.log('media', file('en'))).toHaveLength(1);

  // Back closes one layer after the other, however soon it is pressed.
  await app.getByTestId('TranscriptLanguage_Trigger').dispatchEvent('click');
  await app.evaluate(() => window.__platform.pressBack());
  await expect(app.getByTestId('TranscriptLanguage_Overlay')).toHaveCount(0);
  await expect(app.getByTestId('Transcript_Content')).toBeVisible();
  await app.evaluate(() => window.__platform.pressBack());
  await expect(app.getByTestId('Transcript_Content')).toBeHidden();
});
