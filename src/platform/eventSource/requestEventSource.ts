import type { EventSource } from './types';

/** Before a lost connection is reported: a service that hangs up at once would be called again and again. */
const PAUSE_MS = 3_000;

type Listener = Parameters<EventSource['addEventListener']>[1];

/** Events over a plain request, whose text grows while the answer arrives: a phone has no `EventSource` of its own. */
export class RequestEventSource implements EventSource {
  readyState: EventSource['readyState'] = 0;
  onopen: EventSource['onopen'] = null;
  onerror: EventSource['onerror'] = null;
  private readonly listeners = new Map<string, Listener[]>();
  private readonly request = new XMLHttpRequest();
  private taken = 0;
  private pause: ReturnType<typeof setTimeout> | undefined;

  constructor(url: string) {
    const { request } = this;
    request.open('GET', url);
    request.setRequestHeader('Accept', 'text/event-stream');
    request.setRequestHeader('Cache-Control', 'no-cache');
    // Set before it is sent: the text would come as a whole otherwise, at its end.
    request.onreadystatechange = () => this.follow();
    request.onprogress = () => this.follow();
    request.send();
  }

  addEventListener(type: string, listener: Listener): void {
    this.listeners.set(type, [...(this.listeners.get(type) ?? []), listener]);
  }

  close(): void {
    this.readyState = 2;
    clearTimeout(this.pause);
    this.request.abort();
  }

  private follow(): void {
    const { request } = this;
    if (this.readyState === 2 || this.pause) return;
    if (request.readyState >= 3 && request.status === 200) this.read(request.responseText);
    if (request.readyState === 4) {
      this.pause = setTimeout(() => {
        this.readyState = 2;
        this.onerror?.();
      }, PAUSE_MS);
    }
  }

  /** An empty line ends an event; what follows the last one is still on its way. */
  private read(text: string): void {
    const events = text.slice(this.taken).split(/\r?\n\r?\n/);
    const unfinished = events.pop() ?? '';
    this.taken = text.length - unfinished.length;
    for (const event of events) {
      const fields = event.split(/\r?\n/).map((line) => /^(\w+):? ?(.*)$/.exec(line) ?? []);
      const valuesOf = (name: string) => fields.filter(([, field]) => field === name).map(([, , value = '']) => value);
      const data = valuesOf('data');
      if (data.length === 0) continue;
      this.open();
      const type = valuesOf('event').at(-1) ?? 'message';
      for (const tell of this.listeners.get(type) ?? []) tell({ type, data: data.join('\n') });
    }
  }

  /** Not before the first event: the client goes on calling a service that hangs up at once as long as that "opens". */
  private open(): void {
    if (this.readyState !== 0) return;
    this.readyState = 1;
    this.onopen?.();
  }
}
