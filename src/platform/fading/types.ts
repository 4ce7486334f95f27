import type { ReactNode } from 'react';
import type { ViewProps } from 'react-native';

/**
 * A view that comes and goes by its opacity, evenly also while the app's own thread is busy.
 */
export interface FadingProps extends ViewProps {
  /** The opacity that the view is mounted with. */
  readonly from: 0 | 1;
  /** A change sets out from wherever the last fade has come to. */
  readonly to: 0 | 1;
  readonly durationMs: number;
  /** Before the fade sets in. */
  readonly delayMs?: number;
  /** The fade has come to its end, and no other one has taken its place. */
  readonly onEnd: () => void;
  readonly children?: ReactNode;
}
