import { endSpanAsFailed, startSpan, stopSpan } from '@/core/errorTracker/spans';
import { appState } from '@/platform/appState';
import type { Span, SpanAttributes, SpanOptions } from '@/platform/observability/types';

interface Settings {
  readonly spanName: string;
  /** Set on a span whose user left before home came. */
  readonly abandonAttribute: string;
  readonly abandonReason: string;
  /** One span for each run of the app: after it, or after a home that came before the tracer, there is no other. */
  readonly latchDoneWhenIdle: boolean;
  readonly spanOptions: () => SpanOptions | undefined;
}

export interface HomeArrivalTracker {
  /** Begins the span. */
  arm(): void;
  /**
   * For a time in which the app may be in the background and still be on its way, such as a system's sign-in sheet.
   * Call the result when it is over.
   */
  beginExternalFlow(): () => void;
  markHomeRendered(attributes?: SpanAttributes): void;
}

/** After a system's sheet has closed, the app needs a moment to say that it is back. */
const GRACE_MS = 1_000;

type Ending = { readonly isArrived: boolean; readonly attributes: SpanAttributes };

/** One span from the moment it is armed to a visible home; it fails when the user leaves before that. */
export function createHomeArrivalTracker(settings: Settings): HomeArrivalTracker {
  const { spanName, abandonAttribute, abandonReason, latchDoneWhenIdle, spanOptions } = settings;
  let state: 'idle' | 'armed' | 'done' = 'idle';
  let armGeneration = 0;
  let span: Span | null = null;
  let creation: Promise<Span | null> = Promise.resolve(null);
  let unsubscribe = () => {};
  let lastReported = appState.current();
  let pendingRender: SpanAttributes | undefined;
  let openFlows = 0;
  let flowEpoch = 0;
  let graceTimer: ReturnType<typeof setTimeout> | undefined;

  const cancelGrace = () => {
    clearTimeout(graceTimer);
    graceTimer = undefined;
  };

  const endSpan = (target: Span | null, { isArrived, attributes }: Ending) => {
    for (const [name, value] of Object.entries(attributes)) target?.setAttribute(name, value);
    void (isArrived ? stopSpan(spanName) : endSpanAsFailed(spanName));
  };

  const finish = (ending: Ending) => {
    state = latchDoneWhenIdle ? 'done' : 'idle';
    if (span) endSpan(span, ending);
    else {
      const generation = armGeneration;
      void creation.then((created) => {
        if (generation === armGeneration) endSpan(created, ending);
      });
    }
    cancelGrace();
    openFlows = 0;
    flowEpoch += 1;
    unsubscribe();
    unsubscribe = () => {};
    span = null;
    pendingRender = undefined;
  };

  const abandon = () => finish({ isArrived: false, attributes: { [abandonAttribute]: abandonReason } });
  const isAwayOnBusiness = () => openFlows > 0 || graceTimer !== undefined;
  const isActive = () => appState.current() === 'active' && lastReported === 'active';

  const markHomeRendered = (attributes: SpanAttributes = {}) => {
    if (state === 'done') return;
    if (state === 'idle') {
      if (!latchDoneWhenIdle) return;
      if (appState.current() === 'active') state = 'done';
      else pendingRender ??= attributes;
      return;
    }
    if (appState.current() === 'background' && !isAwayOnBusiness()) abandon();
    else if (isActive()) finish({ isArrived: true, attributes });
    else pendingRender ??= attributes;
  };

  const onAppState = (reported: typeof lastReported) => {
    lastReported = reported;
    if (reported === 'background') {
      if (!isAwayOnBusiness()) abandon();
    } else if (isActive()) {
      cancelGrace();
      if (pendingRender) markHomeRendered(pendingRender);
    }
  };

  return {
    arm() {
      if (state !== 'idle') return;
      if (latchDoneWhenIdle && pendingRender && appState.current() === 'active') {
        state = 'done';
        pendingRender = undefined;
        return;
      }
      state = 'armed';
      lastReported = appState.current();
      armGeneration += 1;
      const generation = armGeneration;
      creation = startSpan(spanName, spanOptions());
      void creation.then((created) => {
        if (state === 'armed' && generation === armGeneration) span = created;
      });
      unsubscribe = appState.subscribe(onAppState);
      if (lastReported === 'background') onAppState('background');
    },

    beginExternalFlow() {
      cancelGrace();
      openFlows += 1;
      const epoch = flowEpoch;
      let isOpen = true;
      return () => {
        if (!isOpen || epoch !== flowEpoch) return;
        isOpen = false;
        openFlows -= 1;
        const isBack = appState.current() !== 'background' && lastReported !== 'background';
        if (openFlows > 0 || state !== 'armed' || isBack) return;
        const generation = armGeneration;
        graceTimer = setTimeout(() => {
          graceTimer = undefined;
          if (state === 'armed' && generation === armGeneration && !isActive()) abandon();
        }, GRACE_MS);
      };
    },

    markHomeRendered,
  };
}
