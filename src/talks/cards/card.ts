import type { StyleProp, ViewStyle } from 'react-native';
import type { VideoRecord } from '@/data/queries/videos';
import { secondsPrettier } from '@/i18n/format/secondsPrettier';
import { t } from '@/i18n/locale';
import { cutText } from '@/ui/cutText';
import { decodeHtmlEntities } from '@/ui/decodeHtmlEntities';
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

/** What a screen reader says of a card: the talk first, then what the badges on its picture show. */
export function cardLabel(card: CardFields): string {
  const { title = '', video, duration = 0, progress = 0, downloadProgress = 0, downloadSize } = card;
  const name = String(decodeHtmlEntities(title));
  const length = duration > 0 && secondsPrettier(duration);
  const watched = progress > 0 && progress <= 1 && secondsPrettier(duration * progress);
  const download = isDownloading(downloadProgress)
    ? `${t('videoList.downloading')}${Math.trunc(downloadProgress * 100)}%`
    : downloadSize;
  const time = length && watched ? `${watched} / ${length}` : length;
  return [name, video?.speakerName, time, download].filter(Boolean).join(', ');
}

/** Characters of a title beside a picture: three lines at most. */
const ROW_TITLE_LENGTH = 40;

export function shortenTitle(title: string): string {
  return title.length > ROW_TITLE_LENGTH ? `${cutText(title, ROW_TITLE_LENGTH)}...` : title;
}

export function withTopicFirst<Topic extends { readonly name: string }>(
  topics: readonly Topic[],
  name: string | undefined,
): readonly Topic[] {
  const wanted = name?.toLowerCase();
  const first = wanted && topics.find((topic) => topic.name.toLowerCase() === wanted);
  return first && first !== topics[0] ? [first, ...topics.filter((topic) => topic !== first)] : topics;
}

const fieldsOf = (item: unknown) =>
  typeof item === 'object' && item !== null ? (item as { readonly id?: unknown; readonly videoId?: unknown }) : {};

export const idOf = (item: unknown) => String(fieldsOf(item).id ?? item);

/** Bound to the place: an item that moves is drawn anew. */
export function itemKey(item: unknown, index: number): string {
  if (item === null || item === undefined) return `_?_${index}_`;
  const { id, videoId } = fieldsOf(item);
  return `_${id || videoId || item}_${index}_`;
}
