import type { Page } from '@playwright/test';
import { controlOf } from '../e2e/control';
import { mountPage } from '../e2e/mountPage';
import { loadCatalogue } from '../services/catalogue';
import { createLiveCatalogue } from '../services/world/liveCatalogue';
import { bothSides } from './frame/bothSides';
import type { Bench, Figures } from './frame/figures';

const changesOfAll = () => createLiveCatalogue(loadCatalogue({ talks: 7000 })).changes();

/** Taking in all 7,000 talks with their 200,000 links. At 15,000 rows a second, 1,000 of them take 67 ms. */
export const importCatalogue = (bench: Bench) =>
  bothSides(bench, 'importCatalogue', new TextEncoder().encode(JSON.stringify(changesOfAll())));

/** The longest task of the main thread while a list scrolls and the whole catalogue comes in, beside scrolling alone. */
export async function scrollDuringImport(bench: Bench): Promise<Figures> {
  const changes = changesOfAll()?.changes ?? {};
  const address = await bench.server();
  const control = controlOf(address);
  const browser = await bench.browser();
  const page = await browser.newPage();
  await control.fault({ host: 'cdn', delayMs: 8000, times: 1 });
  await control.publish(changes);
  await mountPage(page, 'talks', address);
  await page.getByRole('listitem').nth(40).waitFor();
  await page.evaluate(() => {
    const list = [...document.querySelectorAll('div')].find((each) => each.scrollHeight > each.clientHeight + 100);
    setInterval(() => {
      // The list's own `scrollTo` takes other values than the browser's.
      if (list) list.scrollTop = (performance.now() / 2) % list.scrollHeight;
    }, 16);
  });
  await page.waitForTimeout(1000); // the page's own start is over
  const alone = await longestTask(page, () => page.waitForTimeout(3000));
  const importing = await longestTask(page, async () => {
    // Written when a run has stored its rows.
    const question = "SELECT 1 FROM storage WHERE id = 'datasync_last_pulled_at_failed_runs'";
    while ((await page.evaluate((sql) => window.talks.ask(sql), question)).length === 0) await page.waitForTimeout(500);
  });
  await browser.close();
  return { 'longest task while a catalogue comes in': { ms: importing, leastMs: alone } };
}

interface TraceEvent {
  readonly name: string;
  readonly pid: number;
  readonly tid: number;
  /** Microseconds that the thread really worked. */
  readonly tdur?: number;
  readonly args: { readonly name?: string };
}

/** By the thread's own clock, so that a busy machine does not count as a slow app. */
async function longestTask(page: Page, work: () => Promise<unknown>): Promise<number> {
  const events: TraceEvent[] = [];
  const session = await page.context().newCDPSession(page);
  session.on('Tracing.dataCollected', ({ value }) => events.push(...(value as unknown as TraceEvent[])));
  await session.send('Tracing.start', { traceConfig: { includedCategories: ['toplevel'] } });
  await work();
  const complete = new Promise((resolve) => session.once('Tracing.tracingComplete', resolve));
  await session.send('Tracing.end');
  await complete;
  const threadOf = ({ pid, tid }: TraceEvent) => `${pid}/${tid}`;
  const mainThreads = new Set(
    events.filter(({ name, args }) => name === 'thread_name' && args.name === 'CrRendererMain').map(threadOf),
  );
  let longest = 0;
  for (const event of events) if (mainThreads.has(threadOf(event))) longest = Math.max(longest, event.tdur ?? 0);
  return longest / 1000;
}
