import type { Dispatch, SetStateAction } from 'react';
import type { DeepLinkProperties } from '@/analytics/eventCatalogue';
import type { LinkParams } from './talkLinks';

/** The one link that waits to be opened. */
export interface PendingDeepLinkEvent {
  readonly url: string;
  readonly failedCount?: number;
  /** What an earlier try has found; only the way there was still closed. */
  readonly target?: LinkTarget;
  /** The page that was in sight when a try first failed. */
  readonly page?: string;
}

export type SetPendingEvent = Dispatch<SetStateAction<PendingDeepLinkEvent | null>>;

/** Where a link leads: a place whose way is known, or a talk. */
export type LinkTarget =
  | {
      readonly kind: 'route';
      readonly record: DeepLinkProperties;
      readonly open: (isCurrent: IsCurrent) => void | Promise<void>;
    }
  | { readonly kind: 'talk'; readonly id: string; readonly slug: string; readonly searchParams: LinkParams };

export type IsCurrent = () => boolean;
