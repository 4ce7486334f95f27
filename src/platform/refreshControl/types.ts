import type { ReactElement } from 'react';

export interface RefreshControlProps {
  /** While true the indicator shows and no pull counts. */
  readonly refreshing: boolean;
  /** Once for each pull that was let go far enough down. */
  readonly onRefresh?: () => void;
}

/** For the `refreshControl` of a scroll view or a list: a drag down at its top asks for something newer. */
export type RefreshControlView = (props: RefreshControlProps) => ReactElement;
