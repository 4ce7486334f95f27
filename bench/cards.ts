import type { CDPSession } from '@playwright/test';
import type { Bench, Figures } from './frame/figures';

const TALKS = 500;
/** A phone of the lower class beside a development machine. */
const SLOWED = 4;
/** A quick flick through the list. */
const SPEED = 2500; // px a second

interface TraceEvent {
  readonly name: string;
  readonly pid: number;
  readonly tid: number;
  /** Microseconds that the thread itself worked: what other programs took of the machine is left out. */
  readonly tdur?: number;
  readonly args?: { readonly name?: string };
}

/** What the main thread of a page did while `work` went on. */
async function taskTimes(session: CDPSession, work: () => Promise<unknown>): Promise<number[]> {
  const events: TraceEvent[] = [];
  session.on('Tracing.dataCollected', ({ value }) => events.push(...(value as unknown as TraceEvent[])));
  const traceConfig = { includedCategories: ['toplevel'] };
  await session.send('Tracing.start', { traceConfig });
  await work();
  const complete = new Promise((resolve) => session.once('Tracing.tracingComplete', resolve));
  await session.send('Tracing.end');
  await complete;
  const threads = events.filter(({ name, args }) => name === 'thread_name' && args?.name === 'CrRendererMain');
  const isMain = ({ pid, tid }: TraceEvent) => threads.some((thread) => thread.pid === pid && thread.tid === tid);
  return events
    .filter((event) => event.name.endsWith('RunTask') && isMain(event))
    .map(({ tdur = 0 }) => tdur / 1000)
    .sort((a, b) => b - a);
}

/** A list of 500 talks scrolled from end to end on a slow phone. */
export async function cards(bench: Bench): Promise<Figures> {
  const browser = await bench.browser();
  const page = await browser.newPage();
  await page.addInitScript(() => {
    const counter = globalThis as unknown as { statements: number };
    counter.statements = 0;
    const { postMessage } = Worker.prototype;
    Worker.prototype.postMessage = function (this: Worker, ...message: Parameters<typeof postMessage>) {
      counter.statements += 1;
      return postMessage.apply(this, message);
    } as typeof postMessage;
  });
  await page.goto(`${await bench.server()}/app?gallery=talks&talks=${TALKS}`);
  await page.getByTestId('ViewCounter_Plays').first().waitFor();
  // The first start also fetches what is new in the catalogue.
  await page.waitForLoadState('networkidle');
  const session = await browser.newCDPSession(page);
  await session.send('Emulation.setCPUThrottlingRate', { rate: SLOWED });

  let drawn = { statements: 0, cards: 1 };
  const times = await taskTimes(session, async () => {
    drawn = await page.getByTestId('TalkList').evaluate(async (list, speed) => {
      const counter = globalThis as unknown as { statements: number };
      const scroller = [...list.querySelectorAll('*')].find((one) => getComputedStyle(one).overflowY === 'auto');
      if (!scroller) throw new Error('nothing scrolls');
      const before = counter.statements;
      const cards = new Set<string>();
      let last = performance.now();
      for (let stillSince = last; last - stillSince < 2000; ) {
        const now = await new Promise(requestAnimationFrame);
        const top = scroller.scrollTop;
        scroller.scrollTop += (speed * Math.min(now - last, 50)) / 1000;
        if (scroller.scrollTop !== top) stillSince = now;
        last = now;
        for (const card of list.querySelectorAll('[data-testid^=ContentThumb_1]'))
          cards.add(card.getAttribute('data-testid') ?? '');
      }
      return { statements: counter.statements - before, cards: cards.size };
    }, SPEED);
  });
  return {
    'longest task while 500 talks scroll by': { ms: times[0] ?? Number.NaN },
    'tasks above 50 ms': { ms: times.filter((time) => time > 50).length, isCount: true },
    'SQL statements a card': { ms: drawn.statements / drawn.cards, isCount: true },
  };
}
