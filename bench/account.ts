/*
 * Measures how long the main thread is held when an account with a long history signs in. The page
 * first ends its catalogue sync, then the history is posted straight to the service with a token
 * of its own. Only after that does the app sign in, inside the trace, so filling the account adds
 * nothing to the figure.
 */
import { MARA } from '../e2e/account';
import type { Bench, Figures } from './frame/figures';
import { PATIENCE_MS } from './frame/firstSight';
import { syncEnd } from './frame/syncEnd';
import { taskTimes } from './frame/taskTimes';

const EPISODES = 2_400;
const API = '/~devices.vyk.example/api';

/** A sign-in to an account with some years of podcasts. */
export async function heardEpisodes(bench: Bench): Promise<Figures> {
  const browser = await bench.browser();
  const page = await browser.newPage();
  const isSynced = syncEnd(page);
  const address = await bench.server();
  await page.goto(`${address}/app`);
  await isSynced;

  const credentials = { data: { email: MARA.email, password: MARA.password } };
  const session = await page.request.post(`${address}${API}/v1/users/authorize/react_native_v1.json`, credentials);
  // Ids differ for each entry, while progress runs from 1 to 99 and starts again: index 98 gives
  // 99, index 99 gives 1.
  const podcast_activities = Array.from({ length: EPISODES }, (_, index) => ({
    op: 'add',
    id: `heard-${index}`,
    progress: (index % 99) + 1,
  }));
  await page.request.post(`${address}${API}/v3/activity/react_native_v1.json`, {
    headers: { 'X-Access-Token': (await session.json()).token },
    data: { podcast_activities },
  });
  await page.waitForLoadState('networkidle');
  const times = await taskTimes(await browser.newCDPSession(page), async () => {
    await page.evaluate((account) => window.__app.user.getState().doSignIn('email', account), MARA);
    await page.waitForFunction(() => window.__app.user.getState().profile?.lastSync, undefined, {
      timeout: PATIENCE_MS,
    });
  });
  // Read after the trace has ended, so this question is no part of the tasks.
  const heard = await page.evaluate(() => window.__app.podcasts.getState().history.length);
  return {
    'episodes that came in': { ms: heard, isCount: true },
    'longest task until they are there': { ms: times[0] ?? Number.NaN },
  };
}
