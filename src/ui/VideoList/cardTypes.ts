import type { StyleProp, ViewStyle } from 'react-native';
import type { VideoRecord } from '@/data/queries/videos';
import type { ListName } from './filters';

/** What a card shows, whether it stands for a talk or for an episode. */
export interface CardFields {
  readonly title?: string;
  /** A web address or a local file. */
  readonly imageUrl?: string | null;
  /** Seconds. */
  readonly duration?: number;
  readonly publishedTimestamp?: number;
  /** The watched part, from 0 to 1. */
  readonly progress?: number;
  /** From 0 to 1; 0 when it is not downloaded. */
  readonly downloadProgress?: number;
  /** For example "12.3 MB". */
  readonly downloadSize?: string;
  /** The first one is shown. */
  readonly topics?: readonly { readonly name: string }[];
  /** The talk, for its views and for the card's menu. */
  readonly video?: VideoRecord | null;
  readonly showVocariBadge?: boolean;
  readonly listName?: ListName;
  /** Can be dragged away. */
  readonly swipeable?: boolean;
  readonly swipeLabel?: string;
  readonly onSwipeAction?: (contentId: string) => void;
  readonly engagementSourceContext?: string;
  readonly index?: number;
  /** Handed back with a tap. */
  readonly source?: string;
  /** The card's room in its list. */
  readonly wrapperStyle?: StyleProp<ViewStyle>;
  /** The picture above the text, as in a ribbon. */
  readonly sideBySide?: boolean;
  readonly smallThumb?: boolean;
}

/** Whether a download is going on, to which the card gives way. */
export const isDownloading = (downloadProgress = 0) => downloadProgress > 0 && downloadProgress < 1;
