import { create } from 'zustand';
import { TOAST_STATUS, type TOAST_VARIANTS } from '@/core/enums';

export interface ToastAction {
  readonly title: string;
  readonly callback: () => void;
}

export interface ToastOptions {
  readonly message: string;
  /** A toast with the id of a queued one takes its place. */
  readonly id?: string;
  readonly title?: string;
  /** Milliseconds until it hides by itself; 0 or less: it stays. */
  readonly timeout?: number;
  readonly error?: boolean;
  readonly variant?: ToastVariant;
  readonly actions?: readonly ToastAction[];
}

export type ToastVariant = (typeof TOAST_VARIANTS)[keyof typeof TOAST_VARIANTS];

export interface ToastDetails extends ToastOptions {
  readonly id: string;
  readonly status: (typeof TOAST_STATUS)[keyof typeof TOAST_STATUS];
  /** Tells a toast from an earlier one with the same id, so that it is drawn from the start. */
  readonly serial: number;
}

type Timer = ReturnType<typeof setTimeout>;

interface ToastState {
  /** Ids, the oldest first. */
  readonly queue: readonly string[];
  readonly details: Readonly<Record<string, ToastDetails>>;
  readonly timeouts: Readonly<Record<string, Timer>>;
  readonly add: (toast: ToastOptions) => string;
  /** Lets a toast leave with its animation, at whose end it is removed. */
  readonly hide: (id: string) => void;
  readonly remove: (id: string) => void;
  readonly clear: () => void;
}

const DEFAULT_TIMEOUT_MS = 3_000;

let serial = 0;

function without<T>(record: Readonly<Record<string, T>>, id: string): Readonly<Record<string, T>> {
  const { [id]: _removed, ...rest } = record;
  return rest;
}

export const useToastStore = create<ToastState>()((set, get) => ({
  queue: [],
  details: {},
  timeouts: {},

  add(toast) {
    const id = toast.id ?? `toast_${Date.now()}_${Math.random()}`;
    const timeout = toast.timeout ?? DEFAULT_TIMEOUT_MS;
    if (get().details[id]) get().remove(id);
    serial += 1;
    const details: ToastDetails = { ...toast, id, timeout, status: TOAST_STATUS.IN, serial };
    set((state) => ({ queue: [...state.queue, id], details: { ...state.details, [id]: details } }));
    if (timeout > 0) {
      const timer = setTimeout(() => get().hide(id), timeout);
      set((state) => ({ timeouts: { ...state.timeouts, [id]: timer } }));
    }
    return id;
  },

  hide(id) {
    const { details, timeouts } = get();
    const toast = details[id];
    if (!toast) return;
    clearTimeout(timeouts[id]);
    set({
      details: { ...details, [id]: { ...toast, status: TOAST_STATUS.OUT } },
      timeouts: without(timeouts, id),
    });
  },

  remove(id) {
    const { queue, details, timeouts } = get();
    clearTimeout(timeouts[id]);
    set({
      queue: queue.filter((queued) => queued !== id),
      details: without(details, id),
      timeouts: without(timeouts, id),
    });
  },

  clear() {
    for (const timer of Object.values(get().timeouts)) clearTimeout(timer);
    set({ queue: [], details: {}, timeouts: {} });
  },
}));
