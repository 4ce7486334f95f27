/** The marketing service that sends pushes and in-app messages. */
export interface CleverTap {
  /** Notes what the user did, so that campaigns can follow it. Nobody waits for it. */
  recordEvent(name: string, properties: Readonly<Record<string, unknown>>): void;
}
