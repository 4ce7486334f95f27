import type { Locator, Page } from '@playwright/test';
import ar from '@/i18n/catalogues/ar.json';
import de from '@/i18n/catalogues/de.json';
import en from '@/i18n/catalogues/en.json';
import he from '@/i18n/catalogues/he.json';
import ja from '@/i18n/catalogues/ja.json';
import ru from '@/i18n/catalogues/ru.json';
import type { Catalogue } from '@/i18n/catalogues/types';
import { settleInvitation, startAsGuest } from './account';
import { expect, test } from './fixtures';
import { findBadTexts, findCutTabNames } from './see';

const CATALOGUES = { ar, de, ja, ru } as const;
type Language = keyof typeof CATALOGUES;

const TALKS = '/~cdn.vyk.example/data/v2/current_watermelon_sync_v1.json';
/** Has no Arabic title. */
const UNTRANSLATED = '71048';

test.use({ viewport: { width: 320, height: 640 }, locale: 'ar-EG' });

const textsOf = (catalogue: Catalogue, path = ''): readonly (readonly [string, string])[] =>
  Object.entries(catalogue).flatMap(([name, value]) =>
    typeof value === 'string' ? [[`${path}/${name}`, value] as const] : textsOf(value, `${path}/${name}`),
  );

/** Whole sentences and names of buttons that this language has words of its own for; topics of talks stay English. */
function englishTexts(language: Language): readonly string[] {
  const own = new Map(textsOf(CATALOGUES[language]));
  const kept = new Set(own.values());
  return textsOf(en).flatMap(([key, text]) =>
    own.get(key) && !kept.has(text) && !/^\/(topics|common\/new)/.test(key) ? [text] : [],
  );
}

/** The screen is there, and its texts are sound in each of the languages. */
async function see(app: Page, testID: string, languages: readonly Language[]): Promise<void> {
  await expect(app.getByTestId(testID).first()).toBeInViewport();
  for (const language of languages) {
    await app.evaluate((code) => window.__app.settings.getState().appLocaleSet(code), language);
    await expect(app.locator('html')).toHaveAttribute('lang', language);
    await expect.poll(() => app.evaluate(findBadTexts), language).toEqual([]);
    const shown = await app
      .locator('[dir=auto]:visible')
      .evaluateAll((all) => all.filter((text) => !text.closest('[inert]')).map(({ textContent }) => textContent));
    const english = new Set(englishTexts(language));
    const strange = shown.filter((text) => english.has(text));
    expect(strange, language).toEqual([]);
  }
}

async function walkToLibrary(app: Page, languages: readonly Language[]): Promise<void> {
  await settleInvitation(app);
  await see(app, 'WelcomeScreen', languages);
  await app.getByTestId('Next').click();
  await see(app, 'TopicsScreen', languages);
  await app.getByTestId('Topics_SkipWrapper').getByTestId('SkipSignInLink').click();
  await see(app, 'AuthScreen', languages);
  await app.getByTestId('AuthScreen').getByTestId('SkipSignInLink').click();
  await see(app, 'Spotlight', languages);
  await expect.poll(() => findCutTabNames(app)).toEqual([]);
  await app.evaluate(() => window.__app.navigation.navigateToVideo('70101', { startPlaying: false }));
  await see(app, 'VideoScreen_Title', languages);
  await app.evaluate(() => window.__app.navigation.navigateToSettings());
  await see(app, 'ProfileHeader', languages);
  await app.getByTestId('BottomTab_MyLibrary').click();
}

test('on a small phone, every language is whole and unmixed from the first screen to the Library', async ({
  app,
  control,
}) => {
  await walkToLibrary(app, ['ar']);
  // The device's own language is asked for before the app itself has loaded.
  expect(JSON.stringify(await control.log('sdk'))).not.toContain('languages.load');
  await app.getByTestId('TrayDismissButton').click(); // asked once
  await see(app, 'Library_TabBar', ['ar']);
  await app.getByTestId('Library_Tab_KeepListening').click();
  await expect(app.getByTestId('Library_Tab_KeepListening')).toBeInViewport({ ratio: 0.9 });
  await expect(app.getByTestId('MyLibrary_Browse').locator('visible=true')).toBeInViewport();

  // A language read from the left begins with a restart, here of an app that nobody has gone into yet.
  await app.evaluate(() => {
    window.__app.user.setState({ isAnonymous: false });
    window.__app.settings.getState().appLocaleSet('de');
  });
  const languages = ['de', 'ja', 'ru'] as const;
  await walkToLibrary(app, languages);
  await see(app, 'Library_TabBar', languages);
});

test('the light of a running update goes to and fro, from one side of the screen to the other', async ({
  app,
  control,
}) => {
  await startAsGuest(app);
  await control.fault({ host: 'cdn', path: '/data', delayMs: 300_000 });
  await app.reload();
  const light = app.getByTestId('DatasyncIndicator');
  await light.waitFor();
  await app.waitForTimeout(3_000); // a whole way there and back
  const places = await light.evaluate(async (element) => {
    const seen: number[] = [];
    for (const end = performance.now() + 3_000; performance.now() < end; ) {
      await new Promise(requestAnimationFrame);
      seen.push(element.getBoundingClientRect().x);
    }
    return [Math.min(...seen), Math.max(...seen)];
  });
  expect(places[0]).toBeLessThan(30);
  expect(places[1]).toBeGreaterThan(260);
  expect(places[1]).toBeLessThan(320);
});

test('a language that was chosen without a network shows once there is one', async ({ app, context }) => {
  await startAsGuest(app);
  await expect(app.getByTestId('Ribbon_newest')).toBeVisible(); // all of the app is there, as in a phone's package
  const tab = app.getByTestId('BottomTab_Discover');
  await expect(tab).toContainText(ar.discover.tabTitle);
  await context.setOffline(true);
  // Read from the same side: another one would have the page start anew, which needs a network in a browser.
  await app.evaluate(() => window.__app.settings.getState().appLocaleSet('he'));
  await expect(tab).toContainText(en.discover.tabTitle);
  await context.setOffline(false);
  await expect(tab).toContainText(he.discover.tabTitle);
});

test('an English title keeps its question mark at its end, also where everything reads from the right', async ({
  page: app,
  control,
}) => {
  const { changes } = await (await app.request.get(TALKS)).json();
  const rows: readonly { readonly id: string }[] = Object.values(changes.videos).flat() as never;
  const talk = { ...rows.find(({ id }) => id === UNTRANSLATED), title: 'Who wakes the harbour, and what then?' };
  await control.publish({ videos: { updated: [talk] } });
  await app.goto('/app');
  await startAsGuest(app);

  /** Whether the last sign stands right of the one before it. */
  const endsRight = (text: Locator) =>
    text.evaluate((element) => {
      const walk = document.createTreeWalker(element, NodeFilter.SHOW_TEXT);
      for (let node = walk.nextNode(); node; node = walk.nextNode()) {
        const at = node.textContent?.indexOf('?') ?? -1;
        if (at < 1) continue;
        const [before, mark] = [at - 1, at].map((start) => {
          const range = document.createRange();
          range.setStart(node, start);
          range.setEnd(node, start + 1);
          return range.getBoundingClientRect();
        });
        return before !== undefined && mark !== undefined && mark.left >= before.right - 1;
      }
      return undefined;
    });
  await app.getByTestId('FeatureTooltip_GotItButton').click(); // it may lie over the tab
  await app.getByTestId('BottomTab_Discover').click();
  await app.getByTestId('Discover_SearchInput').fill('harbour what');
  await expect.poll(() => endsRight(app.getByTestId('SearchResult').first())).toBe(true);
  await app.evaluate((id) => window.__app.navigation.navigateToSurpriseMe(id), UNTRANSLATED);
  await expect.poll(() => endsRight(app.getByTestId('SurpriseMe_Title').locator('visible=true'))).toBe(true);
});
