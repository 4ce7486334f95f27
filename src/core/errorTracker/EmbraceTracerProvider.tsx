import { createContext, type ReactNode, useEffect, useMemo, useState } from 'react';
import { observability } from '@/platform/observability';
import type { Tracer } from '@/platform/observability/types';
import { startObservability } from './observabilityStart';

/** The observability service's tracer; null until there is one. */
export const EmbraceTracerContext = createContext<{ readonly tracer: Tracer | null }>({ tracer: null });

/** Asks for the observability service and hands its tracer to everything below. */
export function EmbraceTracerProvider({ children }: { readonly children?: ReactNode }) {
  const [tracer, setTracer] = useState<Tracer | null>(null);
  useEffect(() => {
    let isShown = true;
    startObservability().then(
      (isStarted) => isShown && setTracer(observability.tracer(isStarted)),
      () => {}, // the app runs without
    );
    return () => {
      isShown = false;
    };
  }, []);
  const value = useMemo(() => ({ tracer }), [tracer]);
  return <EmbraceTracerContext.Provider value={value}>{children}</EmbraceTracerContext.Provider>;
}
