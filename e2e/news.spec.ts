import type { Page } from '@playwright/test';
import { enterAsGuest } from './account';
import type { ControlClient } from './control';
import { expect, test } from './fixtures';
import { fling } from './fling';
import { playTalk } from './playing';

// What the catalogue brings while somebody looks at its talks.

/** Inside the app, whose first sync has failed: the next one begins when somebody comes back to the app. */
async function enterWithoutSync(page: Page, control: ControlClient) {
  await control.fault({ host: 'cdn', status: 500 });
  await page.goto('/app');
  await enterAsGuest(page);
}

async function withdraw(page: Page, control: ControlClient, talkId: string | undefined) {
  await control.publish({ videos: { deleted: [talkId ?? ''] } });
  await control.clearFaults();
  const isStored = page.waitForEvent('console', (message) => message.text().includes('Storing timestamps'));
  await page.evaluate(() => {
    window.__platform.setAppState('background');
    window.__platform.setAppState('active');
  });
  await isStored;
}

test('a surprise that was withdrawn gives way to another', async ({ page, control }) => {
  await enterWithoutSync(page, control);
  await page.evaluate(() => window.__app.navigation.navigateToSurpriseMe('71039'));
  const title = page.getByTestId('SurpriseMe_Title');
  await expect(title).toHaveText('A library under the ice');
  await withdraw(page, control, '71039');
  await expect(title).not.toHaveText('A library under the ice');
  await expect(title).toBeVisible();
  await expect(page.getByTestId('SurpriseMe_SurpriseMeButton')).toBeVisible();
});

test('so does one that was drawn a second time', async ({ page, control }) => {
  await enterWithoutSync(page, control);
  await page.getByTestId('BottomTab_SurpriseMe').click();
  const title = page.getByTestId('SurpriseMe_Title');
  const first = (await title.textContent()) ?? '';
  await page.getByTestId('SurpriseMe_VideoDetails').click();
  await expect(page.getByTestId('VideoScreen_Title')).toHaveText(first);
  const id = await page.evaluate(() => String(window.__app.navigation.getCurrentRoute()?.params?.id));
  await page.evaluate((talk) => {
    window.__platform.pressBack();
    window.__app.navigation.navigateToSurpriseMe(talk);
  }, id);
  await expect(title).toHaveText(first);
  await withdraw(page, control, id);
  await expect(title).not.toHaveText(first);
  await expect(title).toBeVisible();
});

test('dubbed talks stay where they are while home is looked at; a pull, a new look at the app and a new start have other ones', async ({
  page,
  control,
}) => {
  await enterWithoutSync(page, control);
  const firstCards = page.getByTestId('VocariRibbon').getByTestId(/^ContentThumb_\d+$/);
  const ribbon = () =>
    firstCards.evaluateAll((cards) =>
      cards
        .slice(0, 3)
        .map((card) => card.getAttribute('data-testid'))
        .join(),
    );
  await expect(firstCards.nth(2)).toBeAttached();
  const first = await ribbon();
  const newest = await page.evaluate(() => window.__app.home().displayed?.videosFromNewest[0]?.id);
  await withdraw(page, control, newest);
  await expect.poll(() => page.evaluate(() => window.__app.home().candidateIsPending)).toBe(true);
  expect(await ribbon()).toBe(first);
  await firstCards.first().click();
  await expect(page.getByTestId('VideoScreen')).toBeVisible();
  await page.evaluate(() => window.__platform.pressBack());
  await expect(page.getByTestId('VideoScreen')).toHaveCount(0);
  expect(await ribbon(), 'whoever comes back from one finds the others').toBe(first);
  await page.getByTestId('BottomTab_Discover').click();
  await page.getByTestId('BottomTab_Home').click();
  await expect.poll(ribbon).not.toBe(first);
  const second = await ribbon();
  await page.evaluate(() => window.__platform.setAppState('background')); // the first screen is kept
  await expect
    .poll(() => page.evaluate(async () => JSON.stringify(await window.__platform.keyValue())))
    .toContain('next start');
  await control.fault({ host: 'cdn', status: 500 });
  await page.reload();
  await expect(firstCards.nth(2)).toBeAttached();
  const third = await ribbon();
  expect(third).not.toBe(second);

  const idOf = (cards: string) => cards.match(/\d+/)?.[0] ?? '';
  await withdraw(page, control, idOf(third));
  await expect.poll(() => page.evaluate(() => window.__app.home().candidateIsPending)).toBe(true);
  const leaveFor = async (minutes: number) => {
    await page.evaluate(() => window.__platform.setAppState('background'));
    await page.clock.setSystemTime(Date.now() + minutes * 60_000);
    await page.evaluate(() => window.__platform.setAppState('active'));
  };
  await leaveFor(9);
  expect(await ribbon()).toBe(third);
  await leaveFor(20);
  await expect(page.getByTestId('VocariRibbon').getByTestId(`ContentThumb_${idOf(third)}`)).toHaveCount(0);

  const gone = idOf(await ribbon());
  await control.publish({ videos: { deleted: [gone] } });
  await expect(async () => {
    await fling(page, { x: 200, y: 250 }, { x: 0, y: 200 }, 12);
    await expect(page.getByTestId('VocariRibbon').getByTestId(`ContentThumb_${gone}`)).toHaveCount(0, {
      timeout: 12_000,
    });
  }).toPass();
});

test('translations that fail hold back no talks', async ({ page, control }) => {
  const file = await page.request.get('/~cdn.vyk.example/data/v2/current_watermelon_sync_v1.json');
  const [talk] = (await file.json()).changes.videos.created;
  const id = '99001';
  await control.publish({
    videos: { created: [{ ...talk, id, video_id: id, slug: 'brand_new', published_timestamp: Date.now() }] },
    ribbon_videos: { created: [{ id: `newest_${id}`, index: -1, ribbon_id: 'newest', video_id: id } as never] },
  });
  await control.fault({ host: 'cdn', path: '/translations/', status: 500 });
  await page.goto('/app?locales=de');
  await enterAsGuest(page);
  const shown = () => page.evaluate(() => window.__app.home().displayed?.videosFromNewest.map((each) => each.id));
  await expect.poll(shown).toContain(id);
});

test('talks that come in leave those that one looks through in their place; another choice begins at its top', async ({
  page,
  control,
}) => {
  const file = await page.request.get('/~cdn.vyk.example/data/v2/current_watermelon_sync_v1.json');
  const [talk] = (await file.json()).changes.videos.created;
  await page.clock.install();
  await page.goto('/app');
  await enterAsGuest(page);
  await page.waitForFunction(() => window.__app.home().snapshot !== null); // the first sync is through
  await page.getByTestId('BottomTab_Discover').click();
  const list = page.getByTestId('VideoArchive_List');
  const cards = list.getByTestId(/^ContentThumb_\d+$/);
  await cards.first().waitFor();
  const scrollDown = async () => {
    await cards.nth(3).hover();
    for (let turn = 0; turn < 10; turn++) await page.mouse.wheel(0, 300);
    await expect(cards.first()).not.toBeInViewport();
  };

  const publish = (ids: readonly number[]) =>
    control.publish({
      videos: {
        created: ids.map((id) => ({ ...talk, id: `${id}`, video_id: `${id}`, published_timestamp: Date.now() + id })),
      },
    });
  /** It comes by once an hour, unless the last one still runs. */
  const sync = async () => {
    const isStored = page
      .waitForEvent('console', (message) => message.text().includes('Storing timestamps'))
      .then(() => true);
    const passAnHour = async () => {
      await page.clock.fastForward('01:05:00');
      return Promise.race([isStored, new Promise((resolve) => setTimeout(resolve, 3_000, false))]);
    };
    await expect.poll(passAnHour).toBe(true);
  };
  /** How far the card in the middle of the list is moved while new talks come in, in pixels. */
  const bring = async (ids: readonly number[]) => {
    await publish(ids);
    const moves = await list.evaluateHandle((element) => {
      const { x, y, width, height } = element.getBoundingClientRect();
      const aimedAt = () =>
        document.elementFromPoint(x + width / 2, y + height / 2)?.closest('[data-testid^=ContentT]');
      const [card, top] = [aimedAt()?.getAttribute('data-testid'), aimedAt()?.getBoundingClientRect().top ?? 0];
      const seen = { farthest: 0, rows: element.querySelector('[data-row]')?.parentElement?.scrollHeight ?? 0 };
      const look = () => {
        const now = element.querySelector(`[data-testid=${card}]`)?.getBoundingClientRect().top ?? Number.NaN;
        if (!(Math.abs(now - top) <= seen.farthest)) seen.farthest = Math.abs(now - top);
        requestAnimationFrame(look);
      };
      look();
      return seen;
    });
    await sync();
    const grown = () =>
      moves.evaluate(({ rows }) => (document.querySelector('[data-row]')?.parentElement?.scrollHeight ?? 0) - rows);
    await expect.poll(grown).toBeGreaterThan(80 * ids.length);
    return moves.evaluate(({ farthest }) => farthest);
  };
  await publish([990_001, 990_002]);
  await sync();
  await expect(cards.first()).toHaveAttribute('data-testid', 'ContentThumb_990002');
  await expect(cards.first(), 'at the very top the newest show').toBeInViewport();
  await scrollDown();
  expect(await bring(Array.from({ length: 60 }, (_, index) => 991_000 + index))).toBeLessThan(3);

  // Whoever watches a talk meanwhile finds its card again, a line or two away where new rows are higher than reckoned.
  const aimedAt = await list.evaluate((element) => {
    const { x, y, width, height } = element.getBoundingClientRect();
    const card = document.elementFromPoint(x + width / 2, y + height / 2)?.closest('[data-testid^=ContentT]');
    return card?.getAttribute('data-testid') ?? '';
  });
  const card = list.getByTestId(aimedAt);
  const place = async () => (await card.boundingBox())?.y;
  const before = (await place()) ?? 0;
  const { x = 0, y = 0, width = 0, height = 0 } = (await list.boundingBox()) ?? {};
  await page.mouse.click(x + width / 2, y + height / 2); // a locator might scroll to it
  await expect(page.getByTestId('VideoScreen')).toBeVisible();
  await expect(list).toBeHidden();
  // What a browser tells of a list that still moved when it was covered: it seems to be at its top.
  await cards.first().evaluate((element) => {
    for (let up = element.parentElement; up; up = up.parentElement) up.dispatchEvent(new Event('scroll'));
  });
  await publish([993_001, 993_002]);
  await sync();
  await page.evaluate(() => window.__platform.pressBack());
  await expect(cards.first()).toHaveAttribute('data-testid', 'ContentThumb_993002');
  await expect.poll(place).toBeCloseTo(before, -2);

  const order = async (name: string) => {
    await page.getByTestId('DiscoverFilterSortOrder').click();
    await page.getByTestId('FilterList').getByText(name).click();
    await page.getByTestId('FilterList_Done').click();
  };
  await order('Oldest first');
  await expect(cards.first()).toBeInViewport();
  await scrollDown();
  await order('Newest first');
  await expect(cards.first()).toHaveAttribute('data-testid', 'ContentThumb_993002');
  await expect(cards.first()).toBeInViewport();
});

test('a talk that is withdrawn while it plays keeps its page', async ({ page, control }) => {
  await enterWithoutSync(page, control);
  await playTalk(page, '71039');
  const screen = page.getByTestId('VideoScreen');
  const next = screen.getByTestId('RelatedVideosList').getByTestId(/^ContentThumb_\d+$/);
  await expect(screen.getByTestId('VideoScreen_ReadTranscriptButton')).toBeVisible();
  await next.first().waitFor();
  const places = () =>
    Promise.all([screen.getByTestId('ShareEngagementButton'), next.first()].map((one) => one.boundingBox()));
  const before = await places();
  await withdraw(page, control, '71039');
  await expect.poll(() => page.evaluate(() => window.__app.home().candidateIsPending)).toBe(true); // all pages know
  await expect(screen.getByTestId('VideoScreen_Title')).toHaveText('A library under the ice');
  expect(await places()).toEqual(before);
});

test.describe(() => {
  test.use({ locale: 'fr-FR' });
  test('in another language nothing on home moves however late it comes, and the feed of subtitled talks waits until one comes back', async ({
    page,
    control,
  }) => {
    await page.addInitScript(() => {
      const moves: string[] = [];
      Object.assign(window, { moves });
      new PerformanceObserver((list) => {
        if (!document.querySelector('[data-testid=HomeScreen]')) return; // a late font moves the pages before it
        for (const entry of list.getEntries() as (PerformanceEntry & { value: number; hadRecentInput: boolean })[]) {
          if (entry.value > 0.01 && !entry.hadRecentInput) moves.push(`${entry.value} after ${entry.startTime} ms`);
        }
      }).observe({ type: 'layout-shift' });
    });
    await control.fault({ delayMs: 700 });
    await enterWithoutSync(page, control);
    await page.evaluate(() => window.__app.settings.getState().homepageToggleTooltipDismissedSet(true));
    await expect(page.getByTestId('Spotlight').getByTestId('ViewCounter_Plays')).toBeVisible();
    await expect(page.getByTestId('VocariRibbon')).toBeVisible();
    const toggle = page.getByTestId('Home_LanguageToggle');
    await expect(toggle).toBeVisible();
    expect(await page.evaluate(() => (window as unknown as { moves: readonly string[] }).moves)).toEqual([]);

    await toggle.click();
    // Its title is still to be translated.
    const length = page.getByTestId('SubtitledTalksFeed_Card_0').getByTestId('Spotlight_Duration');
    const before = (await length.textContent()) ?? '';
    await withdraw(page, control, '71039');
    await expect.poll(() => page.evaluate(() => window.__app.home().snapshot !== null)).toBe(true);
    await expect(length).toHaveText(before);
    await page.getByTestId('SubtitledTalksFeed_Card_0').getByTestId('Spotlight_Thumb').click();
    await expect(page.getByTestId('VideoScreen')).toBeVisible();
    await page.evaluate(() => window.__platform.pressBack());
    await expect(page.getByTestId('VideoScreen')).toHaveCount(0);
    await expect(length, 'one comes back to where one was').toHaveText(before);
    await page.getByTestId('BottomTab_Discover').click();
    await page.getByTestId('BottomTab_Home').click();
    await expect(length).not.toHaveText(before);
  });
});
