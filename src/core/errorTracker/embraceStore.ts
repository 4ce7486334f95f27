import { create } from 'zustand';
import type { Tracer } from '@/platform/observability/types';

/** Whether the observability service runs, and its tracer. In memory only. */
export interface EmbraceState {
  readonly tracer: Tracer | null;
  /** True from the first tracer on. */
  readonly isInitialized: boolean;
  setTracer(tracer: Tracer | null): void;
}

export const useEmbraceStore = create<EmbraceState>()((set, get) => ({
  tracer: null,
  isInitialized: false,
  setTracer: (tracer) => set({ tracer, isInitialized: get().isInitialized || tracer !== null }),
}));

export const getEmbraceStore = useEmbraceStore.getState;
