/** What the flags client uses of a browser's `EventSource`. */
export interface EventSource {
  /** 0 connecting, 1 open, 2 closed. A closed one stays closed: whoever still wants to listen makes another. */
  readonly readyState: 0 | 1 | 2;
  onopen: (() => void) | null;
  onerror: (() => void) | null;
  addEventListener(type: string, listener: (event: { readonly type: string; readonly data: string }) => void): void;
  close(): void;
}

/** Absent where nothing of the kind exists, as in Node. */
export type EventSourceFacility = (new (url: string) => EventSource) | undefined;
