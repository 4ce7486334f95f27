/*
 * Starts the observability service and passes its tracer on to the app. The hook starts the
 * service after its first render, and the result sets state, which renders again and asks for the
 * tracer. A second effect then hands that tracer to the tracer service and the store and arms the
 * startup tracker.
 */
import { useEffect, useState } from 'react';
import { useEmbraceStore } from '@/core/errorTracker/embraceStore';
import { startObservability } from '@/core/errorTracker/observabilityStart';
import { initializeTracer } from '@/core/errorTracker/tracerService';
import { logWithColor } from '@/data/database/log';
import { observability } from '@/platform/observability';
import type { Tracer } from '@/platform/observability/types';
import { armStartupAbandonTracker } from './startupHomeTracker';

let start: Promise<boolean> | undefined;

/** Whether the observability service runs. Starts it once; a failed start is not tried again. */
export function initializeEmbrace(): Promise<boolean> {
  // The promise itself is kept, so callers that come during the start share it. A rejection
  // becomes false here, which is why the hook needs no catch.
  start ??= startObservability().then(
    (isStarted) => {
      if (isStarted) logWithColor('[Embrace] SDK initialized successfully', 'green');
      else logWithColor('[Embrace] SDK failed to initialize', 'red');
      return isStarted;
    },
    (failure: unknown) => {
      logWithColor(`[Embrace] Error initializing SDK: ${failure}`, 'red');
      return false;
    },
  );
  return start;
}

/** Starts the service with the app and hands its tracer to whoever records spans. */
export function useEmbraceInitializer(): { readonly isStarted: boolean; readonly tracer: Tracer | null } {
  const [isStarted, setStarted] = useState(false);
  const tracer = observability.tracer(isStarted);

  useEffect(() => {
    let isShown = true;
    // A view that has gone no longer takes the result, but the start itself runs on.
    void initializeEmbrace().then((result) => isShown && setStarted(result));
    return () => {
      isShown = false;
    };
  }, []);

  useEffect(() => {
    if (tracer) initializeTracer(tracer);
    // The store is also told of null, so it never keeps a tracer that the hook no longer has.
    useEmbraceStore.getState().setTracer(tracer);
    if (!tracer) return;
    armStartupAbandonTracker();
    logWithColor('[Embrace] Tracer connected to store', 'green');
  }, [tracer]);

  return { isStarted, tracer };
}
