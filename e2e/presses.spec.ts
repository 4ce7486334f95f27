import type { Locator, Page } from '@playwright/test';
import { enterAsGuest, settleInvitation, startAsGuest } from './account';
import { expect, test } from './fixtures';
import { seePlaying } from './see';

// What a finger presses that is faster than what it sees.

test.use({ hasFingers: true });

declare global {
  interface Window {
    pressed: Set<Element>;
  }
}

test('an invitation that comes under a tapping finger is not answered by it', async ({ app }) => {
  await enterAsGuest(app);
  await app.evaluate(() => {
    const { getState, persist } = window.__app.notifications;
    getState().setShowNotificationBanner(true);
    return persist.saved();
  });
  await app.reload();
  const taps = await app.evaluate(async () => {
    const find = () => document.querySelector('[data-testid="NotificationBanner_MaybeLater"]');
    await new Promise<void>((resolve) => {
      new MutationObserver(() => find() && resolve()).observe(document.body, { childList: true, subtree: true });
    });
    const start = performance.now();
    const hits = [];
    for (;;) {
      const { x, y, width, height } = (find() as Element).getBoundingClientRect();
      const at = { clientX: x + width / 2, clientY: y + height / 2, detail: 1, bubbles: true, cancelable: true };
      const target = document.elementFromPoint(at.clientX, at.clientY);
      if (performance.now() - start > 450) break;
      hits.push(find()?.contains(target) ?? false);
      for (const type of ['pointerdown', 'mousedown', 'mouseup', 'click']) {
        target?.dispatchEvent(new (type === 'pointerdown' ? PointerEvent : MouseEvent)(type, at));
      }
      await new Promise((resolve) => setTimeout(resolve, 200));
    }
    return hits;
  });
  expect(taps).toContain(true);
  const maybeLater = app.getByTestId('NotificationBanner_MaybeLater');
  await expect(maybeLater).toBeVisible();
  await expect(async () => {
    // As some screen readers do it: without a finger, and as if it had been one.
    if (await maybeLater.count()) await maybeLater.dispatchEvent('click', { detail: 1 }, { timeout: 1_000 });
    await expect(maybeLater).toHaveCount(0, { timeout: 1_000 });
  }).toPass();
});

interface Control {
  /** Its test id, or that of what it lies in. */
  readonly name: string;
  readonly x: number;
  readonly y: number;
}

const CONTROLS = ['button', 'checkbox', 'link', 'menuitem', 'radio', 'switch', 'tab']
  .map((role) => `[role=${role}]:not([aria-disabled=true]), `)
  .join('')
  .concat('input');

/** What can be pressed, as a person finds it: in sight, and not covered. Runs in the page, as the next one does. */
function findControls(controls: string): Control[] {
  return [...document.querySelectorAll(controls)].flatMap((control) => {
    const { x, y, width, height } = control.getBoundingClientRect();
    const middle = { x: x + width / 2, y: y + height / 2 };
    if (!control.contains(document.elementFromPoint(middle.x, middle.y))) return [];
    const name = control.closest('[data-testid]')?.getAttribute('data-testid') ?? '';
    return [{ name, ...middle }];
  });
}

/** Notes from now on what takes a press or, being a text field, the focus. */
function notePresses(controls: string): void {
  const pressed = new Set<Element>();
  const note = ({ target }: Event) => {
    const control = (target as Element).closest(controls);
    if (control) pressed.add(control);
  };
  document.addEventListener('click', note, { capture: true });
  document.addEventListener('focusin', (event) => event.target instanceof HTMLInputElement && note(event));
  Object.assign(window, { pressed });
}

type Place = Pick<Control, 'x' | 'y'>;

/** States its time, so that a busy machine is as fast as a finger. */
async function tap(app: Page, { x, y }: Place, atMs: number): Promise<void> {
  const session = await app.context().newCDPSession(app);
  const finger = { x, y, button: 'left', buttons: 1, clickCount: 1 } as const;
  await session.send('Input.dispatchMouseEvent', { ...finger, type: 'mousePressed', timestamp: atMs / 1000 });
  await session.send('Input.dispatchMouseEvent', { ...finger, type: 'mouseReleased', timestamp: atMs / 1000 + 0.04 });
  await session.detach();
}

/** Two taps, whatever lies there by the second. */
async function doubleTap(
  app: Page,
  first: Place,
  gapMs: number,
  {
    second = first,
    wait = () => app.waitForTimeout(gapMs - 40),
  }: { second?: Place; wait?: () => Promise<unknown> } = {},
): Promise<void> {
  const start = Date.now();
  await tap(app, first, start);
  await wait();
  await tap(app, second, start + gapMs);
}

const GAPS = [80, 130, 250];

/** Double taps on two controls of each kind, and what they pressed beside what they hit. */
async function findStrayPresses(app: Page, open: () => Promise<unknown>): Promise<string[]> {
  const find = async (name: string) =>
    (await app.evaluate(findControls, CONTROLS)).find((control) => control.name === name);
  const back = () => app.evaluate(() => window.__platform.pressBack());
  /** After a press the page may be covered, or another one may be in front. A page that opens takes its time. */
  const reach = async (name: string) => {
    for (const step of [undefined, back, back, open, back, open]) {
      await step?.();
      for (let tries = 0; tries < (step === open ? 40 : 3); tries++) {
        const control = await find(name);
        if (control) return control;
        await app.waitForTimeout(150);
      }
    }
    throw new Error(`not there any more: ${name}`);
  };
  await open();
  await expect.poll(async () => (await app.evaluate(findControls, CONTROLS)).length).toBeGreaterThan(1);
  const kinds = new Map<string, number>();
  const controls = (await app.evaluate(findControls, CONTROLS)).filter(({ name }) => {
    const kind = name.split('_')[0] ?? '';
    kinds.set(kind, (kinds.get(kind) ?? 0) + 1);
    return Number(kinds.get(kind)) <= 2;
  });
  const strays: string[] = [];
  for (const [index, { name }] of controls.entries()) {
    const control = await reach(name);
    await app.evaluate(() => window.pressed.clear());
    await doubleTap(app, control, GAPS[index % GAPS.length] as number);
    const pressed = await app.evaluate(() => [...window.pressed].map(({ outerHTML }) => outerHTML.slice(0, 300)));
    if (pressed.length !== 1) strays.push(`${name}: ${pressed.join(', ')}`);
  }
  return strays;
}

const browse = (app: Page) => app.getByTestId('BottomTab_Discover').click();
const seen = (app: Page, name: string) => app.getByTestId(name).locator('visible=true').first().waitFor();

const PLACES: Readonly<Record<string, (app: Page) => Promise<unknown>>> = {
  async 'the page of a talk'(app) {
    await app.evaluate(() => window.__app.navigation.navigateToVideo('70101', { startPlaying: false }));
    await seen(app, 'VideoScreen_Title');
  },
  async 'the chosen filters'(app) {
    await browse(app);
    if (await app.getByTestId('Pill').first().isVisible()) return;
    await app.getByTestId('DiscoverFilterTopics').click();
    await app.getByTestId('FilterList').getByText('science', { exact: true }).click();
    await app.getByTestId('FilterList_Done').click();
    await seen(app, 'Pill');
  },
  async 'a list of filters'(app) {
    await browse(app);
    await app.getByTestId('DiscoverFilterTopics').click();
    await app.getByTestId('FilterList').getByText('science', { exact: true }).waitFor();
  },
  async 'the search'(app) {
    await browse(app);
    await app.getByTestId('Discover_SearchInput').fill('light');
    await seen(app, 'SearchResult');
  },
  async 'the menu of a card'(app) {
    await app.getByTestId('BottomTab_Home').click();
    await app.getByTestId('Spotlight').getByTestId('ContentDropDown_MenuButton').click();
    await seen(app, 'ContentDropDown_Menu');
  },
};

for (const [place, open] of Object.entries(PLACES)) {
  test(`a double tap presses one control: ${place}`, async ({ app }) => {
    await app.addInitScript(notePresses, CONTROLS);
    await startAsGuest(app);
    await app.waitForFunction(() => window.__app.home().snapshot !== null); // no rows change by themselves any more
    expect(await findStrayPresses(app, () => open(app))).toEqual([]);
  });
}

test('a double tap presses one control: the first tour', async ({ app }) => {
  await settleInvitation(app);
  await app.addInitScript(notePresses, CONTROLS);
  const steps = [
    () => app.reload(),
    () => app.getByTestId('Next').first().click(),
    () => app.getByTestId('Topics_SkipWrapper').getByTestId('SkipSignInLink').click(),
  ];
  for (const end of steps.keys()) {
    const open = async () => {
      for (const step of steps.slice(0, end + 1)) await step();
    };
    expect(await findStrayPresses(app, open)).toEqual([]);
  }
});

const middleOf = async (target: Locator): Promise<Place> => {
  const { x, y, width, height } = (await target.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 };
  return { x: x + width / 2, y: y + height / 2 };
};

test('quick presses that are meant count: pause once the controls are there, × beside it in the bar', async ({
  app,
}) => {
  await enterAsGuest(app);
  await app.evaluate(() => window.__app.navigation.navigateToVideo('70101', { startPlaying: true }));
  const video = app.getByTestId('Player_HlsVideo');
  await seePlaying(video);
  const isPaused = () => video.evaluate((element) => (element as HTMLVideoElement).paused);
  const picture = await middleOf(app.getByTestId('Player_ControlsShow'));
  await doubleTap(app, picture, 250, { wait: () => app.getByTestId('ControlsPlayPause').waitFor() });
  await expect.poll(isPaused).toBe(true);

  await app.getByTestId('BottomTab_Podcasts').click();
  const pause = app.getByTestId('MiniPlayer_PlayPause');
  await pause.click({ trial: true });
  await doubleTap(app, await middleOf(pause), 250, { second: await middleOf(app.getByTestId('MiniPlayer_Close')) });
  await expect(pause).toHaveCount(0);
});

test('a tap that is on its way while rows change by themselves opens nothing, a later one the row that it hits', async ({
  app,
  control,
}) => {
  await control.fault({ host: 'cdn', status: 500 });
  await enterAsGuest(app);
  await app.getByTestId('BottomTab_Podcasts').click();
  const covers = app.getByTestId(/^PodcastCover_/);
  await expect(covers.first()).toHaveAttribute('data-testid', 'PodcastCover_1');
  const place = await middleOf(covers.first());

  const show = {
    id: '99',
    index: 0,
    title: 'New',
    description: '',
    image_url: '',
    last_published: Date.now() + 86_400_000,
  };
  await control.publish({ podcasts: { created: [show] } });
  await control.clearFaults();
  const changedAt = await app.evaluate(async () => {
    window.__platform.setAppState('background');
    window.__platform.setAppState('active');
    const first = () => document.querySelector('[data-testid^=PodcastCover_]')?.getAttribute('data-testid');
    await new Promise<void>((resolve) => {
      new MutationObserver(() => first() === 'PodcastCover_99' && resolve()).observe(document.body, {
        attributes: true,
        childList: true,
        subtree: true,
      });
    });
    return Date.now();
  });
  const route = () => app.evaluate(() => window.__app.navigation.getCurrentRoute());
  await tap(app, place, changedAt + 100);
  await app.waitForTimeout(500); // a page would have opened
  expect(await route()).toMatchObject({ name: 'PodcastListScreen' });
  await tap(app, place, changedAt + 1_000);
  await expect.poll(route).toMatchObject({ name: 'PodcastDetailsScreen', params: { id: '99' } });
});
