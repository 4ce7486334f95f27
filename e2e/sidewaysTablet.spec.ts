import { enterAsGuest } from './account';
import { boxOf, drag } from './drag';
import { expect, test } from './fixtures';
import { playTalk, pressControl } from './playing';

const TABS = ['Discover', 'SurpriseMe', 'Podcasts', 'MyLibrary', 'Home'];

test.use({ viewport: { width: 1280, height: 800 } });

test('on a tablet held sideways, the page and the tabs of a playing talk stay in reach', async ({ page: app }) => {
  await app.goto('/app?isTablet=true');
  await enterAsGuest(app);
  const media = await playTalk(app, '70101');
  const picture = await boxOf(app.getByTestId('MiniPlayer_Video'));
  const poster = await boxOf(app.getByTestId('VideoScreenPlayButton_Image'));
  expect(picture).toEqual(poster);
  expect(picture.width / picture.height).toBeCloseTo(16 / 9);

  await pressControl(app, 'VocariFeatureTooltipDismiss');
  await app.getByTestId('QueueEngagementButton').click({ trial: true });
  const title = app.getByTestId('VideoScreen_Title');
  const { y } = await boxOf(title);
  expect(y).toBeGreaterThan(picture.y + picture.height);
  // The page scrolls by below the picture's sides, unseen and out of reach.
  const side = { x: picture.x / 2, y: picture.y + picture.height - 20 };
  await app.mouse.move(side.x, side.y);
  await app.mouse.wheel(0, 300);
  await app.mouse.move(side.x, y);
  await app.mouse.wheel(0, 100);
  await expect.poll(async () => (await boxOf(title)).y).toBe(y - 100);
  const isPlayers = ({ x, y }: typeof side) => document.elementFromPoint(x, y)?.closest('[data-testid=MiniPlayer]');
  expect(await app.evaluate(isPlayers, side)).toBeTruthy();
  await app.mouse.wheel(0, -100);

  await app.getByTestId('VideoScreen_ReadTranscriptButton').click();
  await expect(app.getByTestId('TranscriptList_Paragraph').first()).toBeInViewport();
  const sheet = app.getByTestId('BottomSheet_Sheet').locator('visible=true');
  await expect.poll(async () => (await boxOf(sheet)).y).toBeGreaterThan(picture.y + picture.height);
  await app.getByTestId('Transcript_CloseButton').click();

  await drag(app, app.getByTestId('MiniPlayer_Video'), { y: 200 });
  await expect.poll(async () => Math.round((await boxOf(media)).width)).toBe(120);
  for (const tab of TABS) {
    await app.getByTestId(`BottomTab_${tab}`).click();
    await expect(app.getByTestId(`BottomTab_${tab}`)).toHaveAttribute('aria-selected', 'true');
  }
});
