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

/** The browser's own tidying of memory comes when the browser wants it, in the middle of any task. */
const isTidying = ({ name }: TraceEvent) => /^(Major|Minor)GC$|^V8\.GCIncrementalMarking$/.test(name);

/** How long the main thread of a page was held by the page's own work while `work` went on, the longest first. */
export async function taskTimes(session: CDPSession, work: () => Promise<unknown>): Promise<number[]> {
  const events: TraceEvent[] = [];
  session.on('Tracing.dataCollected', ({ value }) => events.push(...(value as unknown as TraceEvent[])));
  const traceConfig = { includedCategories: ['toplevel', 'v8'] };
  await session.send('Tracing.start', { traceConfig });
  await work();
  const complete = new Promise((resolve) => session.once('Tracing.tracingComplete', resolve));
  await session.send('Tracing.end');
  await complete;
  const threads = events.filter(({ name, args }) => name === 'thread_name' && args?.name === 'CrRendererMain');
  const main = events
    .filter(({ pid, tid }) => threads.some((thread) => thread.pid === pid && thread.tid === tid))
    .sort((a, b) => a.ts - b.ts || (b.dur ?? 0) - (a.dur ?? 0));
  const tidying = outermost(main.filter(isTidying));
  let next = 0;
  return outermost(main.filter(isTask))
    .map(({ ts, dur = 0, tdur = 0 }) => {
      let own = tdur;
      for (let each = tidying[next]; each && each.ts < ts + dur; each = tidying[++next]) {
        if (each.ts >= ts) own -= each.tdur ?? 0;
      }
      return own / 1000;
    })
    .sort((a, b) => b - a);
}

/** Without those that lie within the one before; in the order of time. */
function outermost(events: readonly TraceEvent[]): TraceEvent[] {
  let endOfLast = 0;
  return events.filter(({ ts, dur = 0 }) => {
    if (ts < endOfLast) return false;
    endOfLast = ts + dur;
    return true;
  });
}
