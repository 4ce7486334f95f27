/** Work that is due after a while, each by its name. It goes with the record that the timers belong to. */
export interface Timers<Name extends string> {
  /** Takes the place of work with the same name. */
  start(name: Name, delayMs: number, work: () => void): void;
  stop(name: Name): void;
  /** Does at once what still waits: timers rest while the app is out of sight. */
  finish(name: Name): void;
  stopAll(): void;
}

export function createTimers<Name extends string>(): Timers<Name> {
  const waiting = new Map<Name, { readonly timer: ReturnType<typeof setTimeout>; readonly work: () => void }>();
  const stop = (name: Name) => {
    clearTimeout(waiting.get(name)?.timer);
    waiting.delete(name);
  };
  const finish = (name: Name) => {
    const due = waiting.get(name);
    stop(name);
    due?.work();
  };
  return {
    start(name, delayMs, work) {
      stop(name);
      waiting.set(name, { timer: setTimeout(() => finish(name), delayMs), work });
    },
    stop,
    finish,
    stopAll() {
      for (const name of waiting.keys()) stop(name);
    },
  };
}
