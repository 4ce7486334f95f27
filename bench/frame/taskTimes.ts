import type { CDPSession } from '@playwright/test';

interface TraceEvent {
  readonly name: string;
  readonly pid: number;
  readonly tid: number;
  /** Microseconds, by the clock. */
  readonly ts: number;
  readonly dur?: number;
  /** Microseconds that the thread itself worked: what other programs took of the machine is left out. */
  readonly tdur?: number;
  readonly args?: { readonly name?: string };
}

/** What goes on after a wait runs behind the task that ended it. */
const isTask = ({ name }: TraceEvent) => name.endsWith('RunTask') || name.endsWith('PerformMicrotaskCheckpoint');

/** How long the main thread of a page was held while `work` went on, the longest first. */
export async function taskTimes(session: CDPSession, work: () => Promise<unknown>): Promise<number[]> {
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
  let endOfLast = 0;
  return events
    .filter((event) => isTask(event) && isMain(event))
    .sort((a, b) => a.ts - b.ts || (b.dur ?? 0) - (a.dur ?? 0))
    .filter(({ ts, dur = 0 }) => {
      if (ts < endOfLast) return false; // within the one before
      endOfLast = ts + dur;
      return true;
    })
    .map(({ tdur = 0 }) => tdur / 1000)
    .sort((a, b) => b - a);
}
