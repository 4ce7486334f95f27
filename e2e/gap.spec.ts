import type { Page } from '@playwright/test';
import { OTTO, signIn } from './account';
import { boxOf } from './drag';
import { expect, test } from './fixtures';
import { openTalk } from './playing';

// What is opened while nothing answers.

const tab = async (app: Page, name: string) => {
  const button = app.getByTestId(`BottomTab_${name}`);
  await button.click();
  await expect(button).toHaveAttribute('aria-selected', 'true'); // what is opened next belongs there
};
/** In the page that is looked at: other tabs keep theirs. */
const inPage = (app: Page, testId: string) =>
  app.locator('[data-testid=VideoScreen]:not([aria-disabled=true])').getByTestId(testId);

/** The way to each page, and what it has once somebody answers. */
const PAGES: readonly [open: (app: Page) => Promise<unknown>, shown: (app: Page) => Promise<unknown>][] = [
  [
    async (app) => {
      await tab(app, 'Home');
      await app.evaluate(() => window.__app.navigation.navigateToVideo('71039', { startPlaying: false }));
      await expect(inPage(app, 'VideoScreen_Title')).toHaveText('A library under the ice');
    },
    (app) =>
      Promise.all([
        expect(inPage(app, 'VideoScreen_ReadTranscriptButton')).toBeVisible(),
        expect(inPage(app, 'DownloadEngagementButton')).toBeVisible(),
      ]),
  ],
  [
    async (app) => {
      await tab(app, 'Discover');
      await app.getByTestId('Discover_SearchInput').fill('light');
    },
    (app) => expect(app.getByTestId('SearchResult').first()).toBeVisible(),
  ],
  [
    async (app) => {
      await tab(app, 'MyLibrary');
      await app.getByTestId('Library_Tab_Saved').click();
    },
    (app) => expect(app.getByTestId('MyLibrary_SavedList').getByTestId('ContentThumb_71061')).toBeVisible(),
  ],
  [
    (app) => app.getByTestId('Library_Tab_History').click(),
    (app) => expect(app.getByTestId('LearningHub_TitleContainer')).toContainText('talks watched'),
  ],
];

/** Into the app, where a transcript is open and somebody has read on in it. */
async function readTranscript(app: Page) {
  await signIn(app, OTTO);
  await app.evaluate(() => {
    const { savedList, queueListSet } = window.__app.user.getState();
    queueListSet(['71061', ...savedList]); // the catalogue lacks it
  });
  await tab(app, 'SurpriseMe');
  await openTalk(app, '70119');
  await app.getByTestId('VideoScreen_ReadTranscriptButton').click();
  const line = app.getByTestId('Transcript_Paragraph_4');
  await line.hover();
  await app.mouse.wheel(0, 300);
  await app.waitForTimeout(500); // it rises and glides
  const { y } = await boxOf(line);
  return async () => {
    await tab(app, 'SurpriseMe');
    expect((await boxOf(line)).y).toBeCloseTo(y, 0);
  };
}

test('whatever is looked at when the network returns shows what it has within five seconds, and an open transcript is where it was', async ({
  app,
  control,
}) => {
  const seeTranscript = await readTranscript(app);
  const connect = (isConnected: boolean) =>
    app.evaluate((state) => window.__platform.setConnectivity({ isConnected: state }), isConnected);
  for (const [open, shown] of PAGES) {
    await control.fault({ drop: true });
    await connect(false);
    await expect(app.getByTestId('OfflineToasterBody')).toBeInViewport(); // it lifts the tabs while it rises
    await open(app);
    await app.waitForTimeout(1_000);
    await control.clearFaults();
    await connect(true);
    const back = Date.now();
    await shown(app);
    expect(Date.now() - back).toBeLessThan(5_000);
  }
  await seeTranscript();
});

test('the same within fifteen seconds when the services have failed for twenty', async ({ app, control }) => {
  const seeTranscript = await readTranscript(app);
  for (const [open, shown] of PAGES) {
    await control.fault({ status: 503 });
    await open(app);
    await app.waitForTimeout(20_000);
    await control.clearFaults();
    const back = Date.now();
    await shown(app);
    expect(Date.now() - back).toBeLessThan(15_000);
  }
  await seeTranscript();
});
