/** A value that the device changes: read it now, and hear of each change. */
export interface Observable<T> {
  current(): T;
  /** Calls back at each change, not for the present value. Returns the way to stop. */
  subscribe(listener: (value: T) => void): () => void;
}

/** The side of an observable that a facility itself writes. */
export interface ObservableSource<T> extends Observable<T> {
  /** Tells the listeners only when the value differs. */
  set(value: T): void;
}

export function createSource<T>(initial: T): ObservableSource<T> {
  const listeners = new Set<(value: T) => void>();
  let value = initial;
  return {
    current: () => value,
    subscribe(listener) {
      // Wrapped, so that one function subscribed twice is heard twice and stopped once.
      const own = (next: T) => listener(next);
      listeners.add(own);
      return () => listeners.delete(own);
    },
    set(next) {
      if (isSame(value, next)) return;
      value = next;
      for (const listener of [...listeners]) listener(next);
    },
  };
}

/** Equal values, or flat records of equal values: a device repeats itself, and each repetition would draw the app anew. */
function isSame(a: unknown, b: unknown): boolean {
  if (Object.is(a, b)) return true;
  if (typeof a !== 'object' || typeof b !== 'object' || a === null || b === null) return false;
  const keys = Object.keys(a);
  return (
    keys.length === Object.keys(b).length &&
    keys.every((key) => isSame(a[key as keyof typeof a], b[key as keyof typeof b]))
  );
}
