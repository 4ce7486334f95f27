import { type Bench, type Figures, median } from './frame/figures';
import { syncEnd } from './frame/syncEnd';
import { taskTimes } from './frame/taskTimes';

/** How long the longest task is depends on what the browser's own tidying falls together with. */
const SCROLLS = 5;
const TALKS = 500;
/** A phone of the lower class beside a development machine. */
const SLOWED = 4;
/** A quick flick through the list. */
const SPEED = 2500; // px a second

/** A list of 500 talks scrolled from end to end on a slow phone. */
export async function cards(bench: Bench): Promise<Figures> {
  const scrolls: Scroll[] = [];
  for (let index = 0; index < SCROLLS; index++) scrolls.push(await scrollThrough(bench));
  const medianOf = (figure: keyof Scroll) => median(scrolls.map((scroll) => scroll[figure]));
  return {
    'longest task while 500 talks scroll by': { ms: medianOf('longestMs') },
    'tasks above 50 ms': { ms: medianOf('longTasks'), isCount: true },
    'SQL statements a card': { ms: medianOf('statements'), isCount: true },
  };
}

interface Scroll {
  readonly longestMs: number;
  readonly longTasks: number;
  readonly statements: number;
}

async function scrollThrough(bench: Bench): Promise<Scroll> {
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
  const isSynced = syncEnd(page);
  await page.goto(`${await bench.server()}/app?gallery=talks&talks=${TALKS}`);
  await page.getByTestId('ViewCounter_Plays').first().waitFor();
  await isSynced;
  await page.waitForLoadState('networkidle');
  // Found before the clock runs: with the first call Playwright brings a script of its own into the page.
  const scroller = await page.getByTestId('TalkList').evaluateHandle((list) => {
    const found = [...list.querySelectorAll('*')].find((one) => getComputedStyle(one).overflowY === 'auto');
    if (!found) throw new Error('nothing scrolls');
    return found;
  });
  const session = await browser.newCDPSession(page);
  await session.send('Emulation.setCPUThrottlingRate', { rate: SLOWED });

  let statements = 0;
  const times = await taskTimes(session, async () => {
    statements = await scroller.evaluate(async (element, speed) => {
      const counter = globalThis as unknown as { statements: number };
      const before = counter.statements;
      let last = performance.now();
      for (let stillSince = last; last - stillSince < 2000; ) {
        const now = await new Promise(requestAnimationFrame);
        const top = element.scrollTop;
        element.scrollTop += (speed * Math.min(now - last, 50)) / 1000;
        if (element.scrollTop !== top) stillSince = now;
        last = now;
      }
      return counter.statements - before;
    }, SPEED);
  });
  await browser.close();
  return {
    longestMs: times[0] ?? Number.NaN,
    longTasks: times.filter((time) => time > 50).length,
    statements: statements / TALKS,
  };
}
