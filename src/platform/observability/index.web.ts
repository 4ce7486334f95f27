import { HOSTS } from '../hosts';
import { page } from '../page';
import type { Observability, Span, SpanAttributes, SpanOptions, Timestamp, Tracer } from './types';
import { STATUS_ERROR } from './types';

/**
 * Each call of the SDK goes to the service as one JSON record; nobody waits for it and a lost one is lost. A request
 * costs some milliseconds, which the tap that is being reported must not pay.
 */
async function send(operation: string, record: Readonly<Record<string, unknown>>): Promise<boolean> {
  if (!page) return false;
  try {
    const body = JSON.stringify({ operation, time: Date.now(), ...record });
    await new Promise((resolve) => setTimeout(resolve));
    const answer = await fetch(`${HOSTS.sdk}/embrace`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body,
    });
    return answer.ok;
  } catch {
    return false;
  }
}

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
  recordCompletedSpan: (_on, name, { parent, endTime, ...options }) =>
    new RecordedSpan(name, options, parent instanceof RecordedSpan ? parent.name : undefined).end(endTime),
  endAsFailed: (span) => {
    span.setStatus({ code: STATUS_ERROR });
    span.end();
  },
};
