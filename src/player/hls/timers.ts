/** Work that is due after a while, each by its name. It goes with the record that the timers belong to. */
export interface Timers<Name extends string> {
  /** Takes the place of work with the same name. */
  start(name: Name, delayMs: number, work: () => void): void;
  stop(name: Name): void;
  stopAll(): void;
}

export function createTimers<Name extends string>(): Timers<Name> {
  const timers = new Map<Name, ReturnType<typeof setTimeout>>();
  const stop = (name: Name) => clearTimeout(timers.get(name));
  return {
    start(name, delayMs, work) {
      stop(name);
      timers.set(name, setTimeout(work, delayMs));
    },
    stop,
    stopAll() {
      for (const timer of timers.values()) clearTimeout(timer);
    },
  };
}
