/** An ordered registry of asynchronous listeners; one notification awaits them one after another. */
export interface Listeners<E> {
  /** Returns the way to take the listener out again. */
  add(listener: Listener<E>): () => void;
  /** Never fails: a failing listener ends this notification and is reported. */
  notify(event: E): Promise<void>;
}

export type Listener<E> = (event: E) => unknown;

export function createListeners<E>(report: (error: unknown) => void): Listeners<E> {
  let registered: readonly { readonly call: Listener<E> }[] = [];
  return {
    add(call) {
      const entry = { call };
      registered = [...registered, entry];
      return () => {
        registered = registered.filter((other) => other !== entry);
      };
    },
    async notify(event) {
      try {
        for (const { call } of registered) await call(event);
      } catch (error) {
        report(error);
      }
    },
  };
}
