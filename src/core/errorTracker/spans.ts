/*
 * Keeps running spans under their names, so that the code that ends one needs no reference to it.
 * Starting goes through `begin`, which registers the span, and ending through `finish`, which
 * takes it out again. Both catch what the service throws and print a warning, so callers see null
 * or nothing.
 */
import { observability } from '@/platform/observability';
import type { Span, SpanOptions, Tracer } from '@/platform/observability/types';

/** Open spans by name. Moments and screen views share the names. */
const open = new Map<string, Span>();
/**
 * Until this is set, `begin` returns null and queues nothing for later.
 */
let globalTracer: Tracer | undefined;

export function setGlobalTracer(tracer: Tracer): void {
  globalTracer = tracer;
}

/** null without a tracer: then nothing is recorded. An open span of the same name is replaced, not ended. */
export async function startSpan(name: string, options?: SpanOptions): Promise<Span | null> {
  return begin(name, 'Failed to create span', (tracer) => tracer.startSpan(name, options));
}

export async function startViewSpan(name: string): Promise<Span | null> {
  return begin(name, 'Failed to start view span', (tracer) => observability.startView(tracer, name));
}

function begin(name: string, complaint: string, start: (tracer: Tracer) => Span): Span | null {
  if (!globalTracer) return null;
  try {
    const span = start(globalTracer);
    open.set(name, span);
    return span;
  } catch (failure) {
    console.warn(complaint, name, failure);
    return null;
  }
}

export async function stopSpan(name: string): Promise<void> {
  finish(name, (span) => span.end());
}

/**
 * Views and moments end alike, since both sit in the same map.
 */
export const endViewSpan = stopSpan;

export async function endSpanAsFailed(name: string): Promise<void> {
  finish(name, (span) => observability.endAsFailed(span));
}

export function cleanupAllSpans(): void {
  for (const name of [...open.keys()]) finish(name, (span) => span.end());
}

function finish(name: string, end: (span: Span) => void): void {
  const span = open.get(name);
  if (!span) return;
  // Removed before it is ended, so that a throwing end leaves no stale entry and a second stop
  // does nothing.
  open.delete(name);
  try {
    end(span);
  } catch (failure) {
    console.warn('[Embrace] Error stopping span', name, failure);
  }
}
