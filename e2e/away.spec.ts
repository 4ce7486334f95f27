/*
 * Declares one browser test per entry of LISTS, each making two returns to the app after the clock
 * has moved a month on. Before a return, publishNews adds talks and episodes dated to the new
 * present, and slowed answers let the old list be seen first. On the first return the news must
 * replace the old first row with no input at all. On the second the list is scrolled and a key
 * pressed, and the row in the middle must hold still until the tab is left.
 */
import type { Page } from '@playwright/test';
import { startAsGuest } from './account';
import type { ControlClient } from './control';
import { expect, test } from './fixtures';

// Whoever opens the app after a month finds today's talks and episodes wherever they look, seconds after it has started.

const MONTH_MS = 30 * 86_400_000;
const SHOW = '6';
/** The one whose news comes last stands first among the podcasts. */
const SHOWS = [
  ['5', SHOW],
  [SHOW, '5'],
] as const;

/**
 * `id` is the test id of the list and `row` matches its rows; `open` is a further step once the
 * tab is in front.
 */
interface List {
  readonly tab: string;
  readonly open?: (page: Page) => Promise<unknown>;
  readonly id: string;
  readonly row: RegExp;
}

const LISTS: Readonly<Record<string, List>> = {
  'the feed of subtitled talks': { tab: 'Home', id: 'SubtitledTalksFeed', row: /^SubtitledTalksFeed_Card_/ },
  Browse: { tab: 'Discover', id: 'VideoArchive_List', row: /^ContentThumb_\d+$/ },
  podcasts: { tab: 'Podcasts', id: 'PodcastsScreen', row: /^PodcastCover_/ },
  'a show': {
    tab: 'Podcasts',
    open: (page) => page.getByTestId(`PodcastCover_${SHOW}`).click(),
    id: 'Podcasts_DetailsScreen',
    row: /^PodcastEpisodeListItem_/,
  },
  History: { tab: 'MyLibrary', id: 'LearningHub_TalksList', row: /^ContentThumb_\d+$/ },
};

async function publishNews(control: ControlClient, months: number, languageId: string): Promise<void> {
  // For months = 2 the id is 99002, the link index -2 and the date 60 days from now, so both
  // rounds can lie in the catalogue side by side.
  const id = `${99_000 + months}`;
  const published = Date.now() + months * MONTH_MS;
  const news = { id, title: `News ${months}`, duration: 600 };
  const link = { id: `news_${id}`, index: -months, video_id: id };
  const shows = SHOWS[months - 1] ?? [];
  const rows = {
    videos: [{ ...news, slug: `news_${id}`, published_timestamp: published }],
    video_languages: [{ ...link, language_id: languageId }],
    ribbon_videos: [{ ...link, ribbon_id: 'newest' }],
    podcasts: shows.map((show, place) => ({ id: show, last_published: published + place })),
    podcast_episodes: shows.map((show) => ({
      ...news,
      id: `${show}${id}`,
      podcast_id: show,
      index: 1_000 + months,
      media_url: `https://media.vyk.example/podcasts/${id}.mp3`,
      published,
    })),
  };
  await control.publish(Object.fromEntries(Object.entries(rows).map(([table, created]) => [table, { created }])));
}

/** What lies in the middle of the screen, and how far down. */
const underFinger = (page: Page, row: RegExp) =>
  page.evaluate(
    ([pattern, width, height]) => {
      for (let at = document.elementFromPoint(width / 3, height / 2); at; at = at.parentElement) {
        if (new RegExp(pattern).test(at.getAttribute('data-testid') ?? '')) {
          // Whole pixels, because two readings are compared for equality and a fraction must not
          // count as movement.
          const top = Math.round(at.getBoundingClientRect().top);
          return [at.getAttribute('data-testid'), at.textContent, top];
        }
      }
      return undefined;
    },
    [row.source, 390, 844] as const,
  );

test.use({ locale: 'fr-FR' });

for (const [name, { tab, open, id, row }] of Object.entries(LISTS)) {
  test(`after a month away ${name} shows today's without a touch, and what was touched stays until one leaves it`, async ({
    page,
    control,
  }) => {
    const file = await page.request.get('/~cdn.vyk.example/data/v2/current_watermelon_sync_v1.json');
    const { languages } = (await file.json()).changes;
    // The link between a talk and its subtitles needs the language's id, which is looked up by
    // code in the served catalogue; it matches the browser's French locale.
    const french = languages.created.find(({ code }: { readonly code: string }) => code === 'fr').id;
    await page.clock.install();
    await page.goto('/app');
    await page.waitForFunction(() => window.__app !== undefined);
    await page.evaluate(() => {
      window.__app.settings.getState().subtitledTalksOnlySet(true);
      window.__app.settings.getState().homepageToggleTooltipDismissedSet(true);
    });
    await startAsGuest(page);
    await page.waitForFunction(() => window.__app.home().snapshot !== null); // the first sync is through
    await page.getByTestId('BottomTab_MyLibrary').click();
    await page.getByTestId('TrayDismissButton').click();

    // A locator is looked up anew at each use, so this means the current first row even after a
    // reload.
    const first = page.getByTestId(id).getByTestId(row).first();
    // Podcast covers are told by show, since they need not carry the news title: after month 1
    // show 6 must lead, after month 2 show 5. Other lists are told by the title.
    const isNews = async (months: number) => {
      const [cover, text] = [await first.getAttribute('data-testid'), await first.textContent()];
      return cover === `PodcastCover_${SHOWS[months - 1]?.[1]}` || Boolean(text?.includes(`News ${months}`));
    };
    const returnAfter = async (months: number) => {
      await publishNews(control, months, french);
      await control.fault({ delayMs: 2_000 });
      // Date.now() here is the test's own real clock, so the second return stands at 60 days, not
      // 90, just as the published dates do.
      await page.clock.setSystemTime(Date.now() + months * MONTH_MS);
      await page.reload();
      // Home is in front by itself.
      if (tab !== 'Home') await page.getByTestId(`BottomTab_${tab}`).click();
      await open?.(page);
      await first.waitFor();
      // With answers held back for two seconds the old row is still first; this proves that the
      // news arrives later, in an open list.
      expect(await isNews(months)).toBe(false);
    };
    await returnAfter(1);
    await expect.poll(() => isNews(1)).toBe(true);
    await control.clearFaults();

    await returnAfter(2);
    await first.evaluate((row) => {
      for (let up = row.parentElement; up; up = up.parentElement) up.scrollTop = 60; // as far as it can
    });
    // Scrolling by script is no user input; this is a real key press that leaves the position
    // alone.
    await page.keyboard.press('Shift');
    const seen = () => underFinger(page, row);
    await expect.poll(seen).toBeDefined();
    const touched = await seen();
    const knowsNews = () => page.evaluate(() => JSON.stringify(window.__app.home()).includes('News 2'));
    // Wait for the news before comparing: an earlier comparison would pass merely because nothing
    // had arrived.
    await expect.poll(knowsNews).toBe(true); // every page has them by then
    expect(await seen()).toEqual(touched);
    await page.getByTestId('BottomTab_SurpriseMe').click();
    await page.getByTestId(`BottomTab_${tab}`).click();
    await expect.poll(() => isNews(2)).toBe(true);
  });
}
