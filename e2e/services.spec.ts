import { expect, test } from './fixtures';
import { seePicture, seePlaying } from './see';

test('the app reaches its hosts through the page: pictures, a clip with seeking, cookies, redirects', async ({
  app,
  control,
}) => {
  expect(await app.evaluate(() => navigator.serviceWorker.controller !== null)).toBe(true);

  await app.evaluate(() => {
    const picture = Object.assign(new Image(), {
      id: 'picture',
      src: 'https://pixmill.vyk.example/r/images.vyk.example/talks/71040.jpg?w=320&h=180',
    });
    const clip = Object.assign(document.createElement('video'), {
      id: 'clip',
      muted: true,
      src: 'https://download.vyk.example/talks/71040/180k.mp4',
    });
    document.body.replaceChildren(picture, clip);
    return clip.play();
  });
  await seePicture(app.locator('#picture'));
  expect(await app.locator('#picture').evaluate((image) => (image as HTMLImageElement).naturalWidth)).toBe(320);
  await seePlaying(app.locator('#clip'));
  await app.locator('#clip').evaluate((clip) => {
    (clip as HTMLVideoElement).currentTime = 400;
  });
  await seePlaying(app.locator('#clip'));
  expect(await app.locator('#clip').evaluate((clip) => (clip as HTMLVideoElement).currentTime)).toBeGreaterThan(400);
  const parts = await control.log('download');
  expect(parts.map((part) => part.status)).toContain(206);

  const signIn = await app.evaluate(async () => {
    const answer = await fetch('https://devices.vyk.example/api/v1/users/authorize/react_native_v1.json', {
      method: 'POST',
      headers: { 'content-type': 'application/json', 'X-Cookie': 'visitor=7' },
      body: JSON.stringify({ email: 'mara@vyk.example', password: 'harbour-lights' }),
      credentials: 'omit',
    });
    return { url: answer.url, cookies: answer.headers.get('x-set-cookie') };
  });
  expect(signIn.url).toBe('https://devices.vyk.example/api/v1/users/authorize/react_native_v1.json');
  expect(signIn.cookies).toMatch(/^_vyk_session=[^;]+;.*Expires=Fri, 31.*, _vyk_user_id=\d+;/);
  const [logged] = await control.log('devices', 'authorize');
  expect(logged?.headers.cookie).toBe('visitor=7');

  const page = await app.evaluate(async () => (await fetch('https://www.vyk.example/talks/71040')).url);
  expect(page).toMatch(/^https:\/\/www\.vyk\.example\/talks\/[a-z]+_/);

  const stream = await app.evaluate(
    () =>
      new Promise((resolve) => {
        const source = new EventSource('https://flags.vyk.example/sub/any');
        source.onopen = () => resolve(source.close());
        source.onerror = () => resolve('refused');
      }),
  );
  expect(stream).toBeUndefined();

  const form = await app.evaluate(async () => {
    const ask = async (url: string) =>
      (await fetch(`https://auth.vyk.example${url}`, { credentials: 'include' })).json();
    const { authenticity_token: token } = await ask('/users/new.json?cp=0');
    const lookUp = () => ask(`/users/status.json?cp=0&authenticity_token=${token}&email=mara%40vyk.example`);
    return [await lookUp(), await lookUp()];
  });
  expect(form).toEqual([{ password_set: true }, { error: expect.stringContaining('used before') }]);
});

test('a fault is met by exactly the requests it was meant for', async ({ app, control }) => {
  const ask = (url: string) =>
    app.evaluate(
      (address) =>
        fetch(address).then(
          (answer) => answer.status,
          () => 'no answer',
        ),
      url,
    );
  const talk = 'https://devices.vyk.example/api/v2/videos/71040/react_native_v2.json';
  await control.fault({ host: 'devices', path: '/videos/71040/', status: 503, times: 1 });
  await control.fault({ host: 'cdn', drop: true });
  expect([await ask(talk), await ask(talk)]).toEqual([503, 200]);
  expect(await ask('https://cdn.vyk.example/data/v2/current_watermelon_sync_v1.json')).toBe('no answer');
  await control.clearFaults();
  expect(await ask('https://cdn.vyk.example/data/v2/current_watermelon_sync_v1.json')).toBe(200);
});

test('the device page drives the app: away and back, flight mode until another tab has the app, turning', async ({
  page,
  context,
  control,
}) => {
  await page.setViewportSize({ width: 1400, height: 900 });
  await page.goto('/');
  const app = page.frameLocator('#app');
  await expect(app.locator('#root > *').first()).toBeVisible();
  const state = () =>
    page.frames()[1]?.evaluate(() =>
      fetch('https://www.vyk.example/').then(
        () => 'online',
        () => 'offline',
      ),
    );

  await page.getByRole('button', { name: 'Home' }).click();
  await expect(page.locator('#launcher')).toBeVisible();
  await page.locator('#icon').click();
  await expect(page.locator('#launcher')).toBeHidden();

  const flight = page.getByRole('switch', { name: 'Flight mode' });
  await flight.check();
  await expect.poll(state).toBe('offline');
  await flight.uncheck();
  await expect.poll(state).toBe('online');

  // The app starts anew as a tablet's, and still loads when the other tab takes it over.
  const script = /\/index-\w+\.js$/;
  await context.route(script, () => {});
  const isLoading = page.waitForRequest(script);
  await page.getByRole('switch', { name: 'Tablet' }).check();
  await isLoading;
  // Phones stay upright; a tablet may be held either way.
  await page.getByRole('button', { name: 'Rotate' }).click();
  await expect.poll(() => page.frames()[1]?.evaluate(() => innerWidth > innerHeight)).toBe(true);
  expect((await control.log('www')).length).toBeGreaterThan(0);

  await flight.check();
  await expect.poll(state).toBe('offline');
  await context.unroute(script);
  const other = await context.newPage();
  await other.goto('/app');
  await expect(other.locator('#root > *').first()).toBeVisible();
  // The page that loses the app loads anew, which ends what it asks.
  await expect(app.getByText('The app is open in another tab.')).toBeVisible();
  await expect.poll(state).toBe('online');
  await expect(flight).not.toBeChecked();
});

for (const [trouble, answer, reason] of [
  [
    'cannot be built',
    { status: 500, json: { message: 'Unable to resolve module \u001b[31mtides\u001b[39m' } },
    'module tides',
  ],
  ['fails while it loads', { contentType: 'text/javascript', body: 'throw new Error("no tides")' }, 'no tides'],
] as const) {
  test(`the page of an app that ${trouble} says why`, async ({ page, context }) => {
    await context.route(/\/index-\w+\.js$/, (route) => route.fulfill(answer));
    await page.goto('/app');
    await expect(page.getByText(reason)).toBeVisible();
  });
}
