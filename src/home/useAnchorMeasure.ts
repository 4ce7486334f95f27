import { type RefObject, useCallback, useEffect, useState } from 'react';
import type { View } from 'react-native';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';

/** The lower edge of a control, on the screen. */
export interface Anchor {
  /** Its middle. */
  readonly x: number;
  readonly y: number;
  readonly width: number;
}

interface Options {
  readonly enabled: boolean;
  readonly attempts?: number;
  /** Milliseconds. */
  readonly retryDelay?: number;
  /** Names the control when it can't be found. */
  readonly context?: string;
}

/** Finds where a control is on the screen. One that has no size yet is asked for again. */
export function useAnchorMeasure(
  view: RefObject<View | null>,
  { enabled, attempts = 6, retryDelay = 100, context }: Options,
) {
  const [anchor, setAnchor] = useState<Anchor | null>(null);
  const [measuring, setMeasuring] = useState(0);

  // biome-ignore lint/correctness/useExhaustiveDependencies: each call of `remeasure` begins anew.
  useEffect(() => {
    if (!enabled) return setAnchor(null);
    let remaining = attempts;
    let isOver = false;
    let retry: ReturnType<typeof setTimeout> | undefined;
    const finish = () => {
      isOver = true;
      clearTimeout(retry);
    };
    const ask = () => {
      view.current?.measure((_x, _y, width, height, pageX, pageY) => {
        if (isOver || !width || !height) return;
        finish();
        setAnchor({ x: pageX + width / 2, y: pageY + height, width });
      });
      if (isOver) return;
      remaining -= 1;
      if (remaining > 0) retry = setTimeout(ask, retryDelay);
      else ErrorTracker.leaveBreadcrumb('Anchor measure failed', { context, attempts });
    };
    ask();
    return finish;
  }, [view, enabled, attempts, retryDelay, context, measuring]);

  const remeasure = useCallback(() => setMeasuring((count) => count + 1), []);
  return { anchor, remeasure };
}
