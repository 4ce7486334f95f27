import type { Span } from '@/platform/observability/types';
import { getEmbraceStore, useEmbraceStore } from './embraceStore';

/**
 * Spans of work that runs before the tracer exists. They are noted with their times and written later, so that they
 * show when the work really ran.
 */
interface PendingOperation {
  readonly type: 'start' | 'stop';
  readonly name: string;
  readonly timestamp: number;
}

const open = new Map<string, Span>();
let pending: PendingOperation[] = [];

export function queueOrRun(type: 'start' | 'stop', name: string): void {
  const { isInitialized, tracer } = getEmbraceStore();
  if (!isInitialized || !tracer) {
    pending.push({ type, name, timestamp: Date.now() });
    return;
  }
  replay();
  run({ type, name });
}

useEmbraceStore.subscribe(({ isInitialized, tracer }) => {
  if (isInitialized && tracer) replay();
});

function replay(): void {
  const operations = pending;
  pending = []; // before the replay, so that a change of the store in its midst finds nothing to repeat
  operations.forEach(run);
}

function run({ type, name, timestamp }: { type: 'start' | 'stop'; name: string; timestamp?: number }): void {
  if (type === 'start') startSpanAt(name, timestamp);
  else stopSpanAt(name, timestamp);
}

export function startSpanAt(name: string, startTime?: number): void {
  if (open.has(name)) return;
  try {
    const span = getEmbraceStore().tracer?.startSpan(name, startTime === undefined ? undefined : { startTime });
    if (span) open.set(name, span);
  } catch (failure) {
    console.warn(`[Embrace] Error starting span "${name}":`, failure);
  }
}

export function stopSpanAt(name: string, endTime?: number): void {
  const span = open.get(name);
  if (!span) return;
  open.delete(name);
  try {
    span.end(endTime);
  } catch (failure) {
    console.warn(`[Embrace] Error stopping span "${name}":`, failure);
  }
}
