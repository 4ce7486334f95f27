/*
 * Turns logs and finished spans into records and passes each to `tellSdk` with the time of
 * sending. A span lives in memory until it ends: attributes, events and status gather on it, and a
 * single record leaves at the end, so a span that is never ended is never sent. The one tracer
 * keeps no state of its own and is handed out once the caller says the service has started.
 */
import { tellSdk } from '../sdkRequest';
import type { Observability, Span, SpanAttributes, SpanOptions, Timestamp, Tracer } from './types';
import { STATUS_ERROR } from './types';

const send = (operation: string, record: Readonly<Record<string, unknown>>): Promise<boolean> =>
  tellSdk('embrace', { operation, time: Date.now(), ...record });

/** Collects what happens to a span and sends it when it ends. */
class RecordedSpan implements Span {
  private readonly attributes: Record<string, string | number | boolean>;
  private readonly startTime: Timestamp;
  private readonly events: { name: string; attributes: SpanAttributes; time: Timestamp }[] = [];
  private status: { code: number; message?: string } | undefined;
  private hasEnded = false;

  constructor(
    readonly name: string,
    options: SpanOptions = {},
    private readonly parent?: string,
  ) {
    this.startTime = options.startTime ?? Date.now();
    // A copy, because `setAttribute` writes into it and the caller's options must stay as they
    // were.
    this.attributes = { ...options.attributes };
  }

  setAttribute(key: string, value: string | number | boolean): void {
    this.attributes[key] = value;
  }

  addEvent(name: string, attributes: SpanAttributes, time: Timestamp): void {
    this.events.push({ name, attributes, time });
  }

  setStatus(status: { code: number; message?: string }): void {
    this.status = status;
  }

  end(endTime: Timestamp = Date.now()): void {
    // The first end counts. A second one would send the span again, and a status set in between
    // goes nowhere.
    if (this.hasEnded) return;
    this.hasEnded = true;
    const { name, startTime, attributes, events, status, parent } = this;
    void send('span', { name, startTime, endTime, attributes, events, status, parent });
  }
}

const tracer: Tracer = { startSpan: (name, options) => new RecordedSpan(name, options) };

export const observability: Observability = {
  start: async () => true,
  tracer: (isStarted) => (isStarted ? tracer : null),
  logHandledError: ({ name, message, stack }, properties) =>
    send('logHandledError', { error: { name, message, stack }, properties }),
  logMessage: (message, severity, properties) => send('logMessage', { message, severity, properties }),
  addBreadcrumb: (text) => send('addBreadcrumb', { text }),
  setUserIdentifier: (id) => send('setUserIdentifier', { id }),
  startView: (on, name) => on.startSpan(name, { attributes: { 'emb.type': 'ux.view', 'view.name': name } }),
  // Made and ended in one go: a span given 1000 and 1250 is sent with those times, whatever the
  // clock says now. The parent travels as its name.
  recordCompletedSpan: (_on, name, { parent, endTime, ...options }) =>
    new RecordedSpan(name, options, parent instanceof RecordedSpan ? parent.name : undefined).end(endTime),
  endAsFailed: (span) => {
    // The status comes first, since `end` sends what the span holds at that moment.
    span.setStatus({ code: STATUS_ERROR });
    span.end();
  },
};
