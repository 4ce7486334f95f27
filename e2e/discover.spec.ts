import type { Page } from '@playwright/test';
import { enterAsGuest } from './account';
import { boxOf } from './drag';
import { expect, test } from './fixtures';
import { cardAt, seePicture } from './see';

const route = (app: Page) =>
  app.evaluate(() => {
    const { name, params } = window.__app.navigation.getCurrentRoute() ?? {};
    return { ...params, name };
  });

const openTab = (app: Page, tab: string) => app.getByTestId(`BottomTab_${tab}`).click();
const cards = (app: Page) => app.getByTestId('VideoArchive_List').getByTestId(/^ContentThumb_\d+$/);
const firstTalk = (app: Page) => cards(app).first().getAttribute('data-testid');

/** Opened once the first sync is through: its newer talks would push a card out of the part of the list that is drawn. */
async function openFirstCard(app: Page) {
  await app.waitForFunction(() => window.__app.home().snapshot !== null);
  await openTab(app, 'Discover');
  return cardAt(app.getByTestId('VideoArchive_List'));
}

test('a talk is found while its name is typed, and opened with the way that led to it', async ({ app, control }) => {
  await enterAsGuest(app);
  await openTab(app, 'Discover');
  const field = app.getByTestId('Discover_SearchInput');
  await field.focus();
  await app.keyboard.press('Tab'); // past Cancel, which leaves together with the focus
  await expect(app.getByTestId('DiscoverFilterTopics')).toBeFocused();
  await field.pressSequentially('light', { delay: 20 });
  await expect(app.getByTestId('LoadingIndicator')).toBeVisible();
  const found = app.getByTestId('SearchResult').first();
  await expect(found).toContainText('light');
  expect((await control.log('devices', '/v2/search')).map(({ query }) => query.q)).toEqual(['light']);

  await found.click();
  await expect(app.getByTestId('VideoScreen')).toBeVisible();
  expect(await route(app)).toMatchObject({ sourceContext: 'Search: [;query:light]', searchKeywords: 'light' });
  await app.evaluate(() => window.__platform.pressBack());
  await app.getByTestId('SearchInput_Clear').click();
  await expect(cards(app).first()).toBeVisible(); // all talks again

  await app.evaluate(() => window.__platform.setAppState('background')); // what waits goes out
  for (const [event, properties] of [
    ['search_input', { search_string: 'light' }],
    ['vyk_talk_discovery', { search_term: 'light' }],
    ['search_result_click', { search_string: 'light' }],
  ] as const) {
    await expect.poll(() => control.events(event)).toEqual([expect.objectContaining(properties)]);
  }
});

test('nothing is said to be missing before it was searched for', async ({ app }) => {
  await enterAsGuest(app);
  await openTab(app, 'Discover');
  const field = app.getByTestId('Discover_SearchInput');
  await field.fill('qqqq $& %1$s');
  await expect(app.getByTestId('SearchNoResults')).toContainText('“qqqq $& %1$s”');
  const seen = await app.evaluateHandle(() => {
    const texts: (string | null)[] = [];
    new MutationObserver(() => {
      const panel = document.querySelector('[data-testid=SearchNoResults]');
      if (panel && !panel.textContent?.includes('“qqqq $& %1$s”')) texts.push(panel.textContent);
    }).observe(document.body, { subtree: true, childList: true, characterData: true });
    return texts;
  });
  await field.selectText();
  await field.pressSequentially('music', { delay: 150 });
  await expect(app.getByTestId('SearchResult').first()).toBeVisible();
  expect(await seen.jsonValue()).toEqual([]);
});

test('a second tap on a language does not reach the page behind its list', async ({ app }) => {
  await enterAsGuest(app);
  await openTab(app, 'Discover');
  await app.getByTestId('DiscoverFilterLanguages').click();
  const sheet = app.getByTestId('FilterList');
  const french = sheet.getByText('French', { exact: true });
  await french.click({ trial: true }); // it stands still
  const reached = await french.evaluate(async (row) => {
    const { x, y, width, height } = row.getBoundingClientRect();
    const seen: string[] = [];
    (row as HTMLElement).click();
    while (row.checkVisibility()) {
      const behind = document.elementFromPoint(x + width / 2, y + height / 2)?.closest('[data-testid=DiscoverScreen]');
      if (behind) seen.push('the page');
      await new Promise(requestAnimationFrame);
    }
    return seen;
  });
  expect(reached).toEqual([]);
  await expect(app.getByTestId('Pill')).toHaveText(['French']);
});

test('without a network, all talks are there to be narrowed down; Back closes a list, then leaves', async ({ app }) => {
  await enterAsGuest(app);
  await openTab(app, 'Discover');
  await app.evaluate(() => window.__platform.setConnectivity({ isConnected: false }));
  const newest = await firstTalk(app);
  const sheet = app.getByTestId('FilterList');
  await expect(sheet).toBeHidden();

  await app.getByTestId('DiscoverFilterTopics').click();
  await sheet.getByText('science', { exact: true }).click();
  await app.evaluate(() => window.__platform.pressBack());
  await expect(sheet).toBeHidden();
  await app.getByTestId('DiscoverFilterLanguages').click();
  await sheet.getByText('French', { exact: true }).click(); // one language is all there can be
  await expect(sheet).toBeHidden();
  await app.getByTestId('DiscoverFilterSortOrder').click();
  await sheet.getByText('Oldest first').click();
  await app.getByTestId('FilterList_Done').click();
  await expect(app.getByTestId('Pill')).toHaveText(['science', 'French']);
  await expect(app.getByRole('button', { name: 'Remove, science' })).toBeVisible();
  await expect(cards(app).first()).toContainText('SCIENCE');
  expect(await firstTalk(app)).not.toBe(newest);

  await app.getByTestId('Discover_SearchInput').fill('light');
  await expect(app.getByTestId('LoadingIndicator')).toBeVisible();
  await app.evaluate(() => window.__platform.setConnectivity({ isConnected: true }));
  await expect(app.getByTestId('SearchResult').first()).toBeVisible(); // nobody has to type it again

  // Whoever is sent here for something new begins anew.
  await app.evaluate(() => window.__app.navigation.navigateToDiscoverAndClear());
  await expect(app.getByTestId('Pill')).toHaveCount(0);
  await expect(app.getByTestId('Discover_SearchInput')).toHaveValue('');
  await app.evaluate(() => window.__platform.pressBack());
  await expect(app.getByTestId('HomeScreen')).toBeVisible();
});

test('each surprise takes the place of the last, and Back leads home', async ({ app }) => {
  await enterAsGuest(app);
  await app.getByTestId('Home_SurpriseMeSection').getByRole('button').click();
  await expect(app.getByTestId('SurpriseMe_Title')).toBeVisible();
  const titles = await app.evaluate(async () => {
    const find = (name: string) => document.querySelector(`[data-testid=SurpriseMeScreen] [data-testid=${name}]`);
    const seen: (string | undefined)[] = [];
    for (let frame = 0; frame < 60; frame++) {
      if (frame % 5 === 0) (find('SurpriseMe_SurpriseMeButton') as HTMLElement).click();
      await new Promise(requestAnimationFrame);
      seen.push(find('SurpriseMe_Title')?.textContent ?? undefined); // a loader has no title
    }
    return seen;
  });
  expect(titles).not.toContain(undefined);
  expect(new Set(titles).size).toBeGreaterThan(1);
  await expect(app.getByTestId('SurpriseMeScreen')).toHaveCount(1);
  await app.evaluate(() => window.__platform.pressBack());
  await expect(app.getByTestId('HomeScreen')).toBeVisible();

  // As a tab it has nowhere to go back to.
  await openTab(app, 'SurpriseMe');
  await app.evaluate(() => window.__app.navigation.navigateToSurpriseMe('71039')); // not all talks have a picture
  await expect(app.getByTestId('SurpriseMe_Title')).toHaveText('A library under the ice');
  const poster = app.getByTestId('SurpriseMe_PlayVideo');
  await seePicture(poster);
  const inItsMiddle = () =>
    poster.evaluate((element) => {
      const { x, y, width, height } = element.getBoundingClientRect();
      return document.elementFromPoint(x + width / 2, y + height / 2)?.closest('svg, img')?.tagName;
    });
  await expect.poll(inItsMiddle).toBe('svg'); // a page on its way in takes no taps
  await app.getByTestId('SurpriseMe_VideoDetails').click();
  await expect(app.getByTestId('VideoScreen')).toBeVisible();
  await openTab(app, 'SurpriseMe');
  await expect(app.getByTestId('SurpriseMe_Title')).toBeVisible();
});

test('pictures that failed for some seconds come by themselves', async ({ app, control }) => {
  await control.fault({ host: 'pixmill', status: 503 });
  await enterAsGuest(app);
  const { card, id } = await openFirstCard(app);
  await expect.poll(async () => (await control.log('pixmill', `/${id}\\.`)).length).toBeGreaterThan(0);
  await app.waitForTimeout(4_000); // the second try, after two seconds, fails as well
  await control.clearFaults();
  await seePicture(card);
});

test('pictures in whose place a Wi-Fi sent its sign-in page come when one is back from signing in', async ({
  page: app,
  control,
}) => {
  await app.clock.install();
  await control.fault({ host: 'pixmill', status: 200, body: '<!doctype html><h1>Welcome aboard</h1>' });
  await app.goto('/app');
  await enterAsGuest(app);
  const { card, id } = await openFirstCard(app);
  let known = 0;
  const isGivenUp = async () => {
    const requests = (await control.log('pixmill', `/${id}\\.`)).length;
    const hasGrown = requests > known;
    known = requests;
    await app.clock.fastForward('00:20');
    return requests > 0 && !hasGrown;
  };
  await expect.poll(isGivenUp, { intervals: [2_000] }).toBe(true);
  await control.clearFaults();
  for (const state of ['background', 'active'] as const) {
    await app.evaluate((next) => window.__platform.setAppState(next), state);
  }
  await seePicture(card);
});

test('the way to a download comes late and moves nothing; a surprise says why there is none, or leaves no gap', async ({
  page: app,
  control,
}) => {
  // The months of talks that a first sync brings would push the card out of the part of the list that is drawn.
  await control.fault({ host: 'cdn', status: 500 });
  await app.goto('/app');
  await enterAsGuest(app);
  const delay = { host: 'devices', path: 'react_native_v2', delayMs: 3_000 };
  await control.fault(delay);
  await openTab(app, 'Discover');
  await cards(app).first().getByTestId('ContentDropDown_MenuButton').click();
  const menu = app.getByTestId('ContentDropDown_Menu');
  const download = menu.getByTestId('ContentDropDown_Download');
  await expect(download).toBeDisabled();
  const place = await menu.boundingBox();
  await expect(download).toBeEnabled();
  expect(await menu.boundingBox()).toEqual(place);
  await app.evaluate(() => window.__platform.pressBack());

  await app.evaluate(() => window.__app.navigation.navigateToSurpriseMe('71039'));
  const share = app.getByTestId('SurpriseMeEngagementBar').getByTestId('ShareEngagementButton');
  const before = await share.boundingBox();
  const button = app.getByTestId('SurpriseMeEngagementBar').getByTestId('DownloadEngagementButton');
  await expect(button).toBeVisible();
  expect((await share.boundingBox())?.x).toBe(before?.x);

  await app.evaluate(() => window.__app.navigation.navigateToSurpriseMe('70101'));
  await expect(app.getByTestId('SurpriseMe_Title')).toHaveText('The forest that learned to wait');
  await button.dispatchEvent('click');
  await expect(app.getByTestId('DownloadVocariTooltipText')).toBeInViewport({ ratio: 1 });

  await control.fault({ host: 'devices', path: 'react_native_v2', status: 404 });
  await app.evaluate(() => window.__app.navigation.navigateToSurpriseMe('71038'));
  const middles = async () => {
    const { x, width } = await boxOf(app.getByTestId('SurpriseMeEngagementBar'));
    const buttons = [app.getByTestId('QueueEngagementButton'), share];
    const boxes = await Promise.all(buttons.map((each) => boxOf(each.locator('visible=true'))));
    return boxes.map((box) => Math.round((4 * (box.x + box.width / 2 - x)) / width));
  };
  await expect.poll(middles, 'in quarters of the row').toEqual([1, 3]);
});
