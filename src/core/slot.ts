export interface Slot<T> {
  /** What was put in. Asking for what is missing throws an error that names it. */
  readonly calls: T;
  /** Puts in some or all of it; the rest stays as it is. */
  fill(work: Partial<T>): void;
}

/** For what a module calls while the app runs, but can't import: `filledBy` puts it in when the app loads. */
export function createSlot<T extends object>(filledBy: string): Slot<T> {
  const filled: Partial<T> = {};
  const calls = new Proxy(filled, {
    get(work, name) {
      const call: unknown = Reflect.get(work, name);
      if (!call) throw new Error(`"${String(name)}" is missing: ${filledBy} puts it in place when the app loads`);
      return call;
    },
  }) as T;
  return { calls, fill: (work) => void Object.assign(filled, work) };
}
