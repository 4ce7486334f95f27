/** A value that the device changes: read it now, and hear of each change. */
export interface Observable<T> {
  current(): T;
  /** Calls back at each change, not for the present value. Returns the way to stop. */
  subscribe(listener: (value: T) => void): () => void;
}
