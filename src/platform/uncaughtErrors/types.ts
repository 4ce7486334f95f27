/** `thrown` is whatever was thrown, also nothing at all. */
export type UncaughtErrorHandler = (thrown: unknown, isFatal: boolean) => Promise<void>;

export interface UncaughtErrors {
  /** Takes the place of the handler given before. A development build keeps its own red screen instead. */
  handle(handler: UncaughtErrorHandler): void;
}
