import type { Dispatch, SetStateAction } from 'react';
import type { DeepLinkProperties } from '@/analytics/eventCatalogue';
import type { LinkParams } from './talkLinks';

/** The one link that waits to be opened. */
export interface PendingDeepLinkEvent {
  readonly url: string;
  readonly failedCount?: number;
  /** What an earlier try has found; only the way there was still closed. */
  readonly target?: LinkTarget;
  /** When it was first looked up. */
  readonly since?: number;
  /** Whether the page on which it was tapped has been left since. */
  readonly hasLeft?: () => boolean;
}

export type SetPendingEvent = Dispatch<SetStateAction<PendingDeepLinkEvent | null>>;

/** Where a link leads: a place whose way is known, or a talk. */
export type LinkTarget =
  | {
      readonly kind: 'route';
      readonly record: DeepLinkProperties;
      readonly open: (isWanted: IsCurrent, lookOn: LookOn) => void | Promise<void>;
    }
  | { readonly kind: 'talk'; readonly id: string; readonly slug: string; readonly searchParams: LinkParams };

export type IsCurrent = () => boolean;
/** Has a link looked up from the page that has just opened. */
export type LookOn = (url: string) => void;
