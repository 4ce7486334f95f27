/*
 * Gives code outside components access to the toast store, by reading its current state at every
 * call.
 */
import { type ToastOptions, useToastStore } from './useToastStore';

/** The app's short notices, for any code. */
export const toast = {
  // Options that were not given are left out, so the store fills in its own id and time. A timeout
  // of 0 must get through, as it means staying.
  show({ message, id, title, timeout, error, variant, actions }: ToastOptions): void {
    useToastStore.getState().add({
      message,
      ...(id && { id }),
      ...(title && { title }),
      ...(variant && { variant }),
      ...(Array.isArray(actions) && { actions }),
      ...(timeout !== undefined && { timeout }),
      ...(error !== undefined && { error }),
    });
  },

  /** Without an id: all of them. */
  hide(id?: string): void {
    const { queue, hide } = useToastStore.getState();
    for (const each of id ? [id] : queue) hide(each);
  },

  /** At once, without animation. */
  removeByPrefix(prefix: string): void {
    // The store replaces its queue instead of changing it, so removing while looping skips
    // nothing.
    const { queue, remove } = useToastStore.getState();
    for (const id of queue) if (id.startsWith(prefix)) remove(id);
  },

  clear(): void {
    useToastStore.getState().clear();
  },
};
