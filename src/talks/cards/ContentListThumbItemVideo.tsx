import { memo, useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import type { VideoRecord } from '@/data/queries/videos';
import { useVideoTranslation } from '@/data/wiring/videoTranslations';
import { useAppLocale } from '@/i18n/LocaleProvider';
import { useDownloadProgressInformation, useVideo, useVideoProgressInfo, useVideoTopics } from '@/talks/queries';
import {
  GUTTER_VERTICAL_SMALL,
  VIDEO_THUMB_LARGE_HEIGHT,
  VIDEO_THUMB_LARGE_WIDTH,
  VIDEO_THUMB_SMALL_HEIGHT,
} from '@/ui/metrics';
import { ContentListThumbItem } from './ContentListThumbItem';
import { type CardFields, withTopicFirst } from './card';
import { ABOVE_FIRST_ROW } from './SwipeableCard';

export interface ContentListThumbItemVideoProps extends CardFields {
  /** The talk; without it the item of a list, without that the talk of this id. */
  readonly video?: VideoRecord | null;
  readonly item?: VideoRecord | string | number | null;
  readonly id?: string | number;
  readonly onPress: (video: VideoRecord, index: number, source: string) => void;
  /** The device may lack the talk of this id, which is being fetched then. */
  readonly isOnItsWay?: boolean;
  /** The topic to show, where the talk has it. */
  readonly priorityTopicName?: string;
}

/** The card of a talk. It reads what it shows from the device; a talk given as a record is not read again. */
export const ContentListThumbItemVideo = memo(function ContentListThumbItemVideo(
  props: ContentListThumbItemVideoProps,
) {
  const { video, item, id } = props;
  const given = video ?? (typeof item === 'object' ? item : null);
  if (given?.id) return <TalkCard {...props} video={given} />;
  return <TalkCardById {...props} id={id ?? (typeof item === 'object' ? undefined : item)} />;
});

function TalkCardById(props: ContentListThumbItemVideoProps) {
  const { data } = useVideo(props.id);
  if (data) return <TalkCard {...props} video={data} />;
  const isFirst = props.swipeable && props.index === 0;
  // A card that is being read keeps its place, else its list would take it for empty and draw many more at once.
  return data === undefined || props.isOnItsWay ? (
    <View
      style={[
        props.wrapperStyle,
        props.sideBySide ? styles.ribbonPlace : styles.rowPlace,
        isFirst && styles.firstPlace,
      ]}
    />
  ) : null;
}

function TalkCard({
  video,
  item: _item,
  id: _id,
  isOnItsWay: _isOnItsWay,
  onPress,
  priorityTopicName,
  ...card
}: ContentListThumbItemVideoProps & { readonly video: VideoRecord }) {
  const id = String(video.id);
  const translation = useVideoTranslation(id, useAppLocale()).data;
  const { data: topics } = useVideoTopics(id);
  const download = useDownloadProgressInformation(id);
  const progress = useVideoProgressInfo(id);
  const orderedTopics = useMemo(() => withTopicFirst(topics ?? [], priorityTopicName), [topics, priorityTopicName]);
  return (
    <ContentListThumbItem
      {...card}
      contentId={id}
      video={video}
      title={translation?.title || video.title}
      imageUrl={download?.imageUrlLocal || video.imageUrl}
      duration={card.smallThumb ? undefined : video.duration}
      publishedTimestamp={video.publishedTimestamp}
      progress={progress}
      downloadProgress={download?.downloadProgress ?? 0}
      downloadSize={download?.downloadSize ?? ''}
      topics={orderedTopics}
      showVocariBadge={card.showVocariBadge || video.hasDubbedStreams}
      onPress={(_contentId, index, source) => onPress(video, index, source)}
    />
  );
}

const styles = StyleSheet.create({
  ribbonPlace: { width: VIDEO_THUMB_LARGE_WIDTH, height: VIDEO_THUMB_LARGE_HEIGHT },
  firstPlace: { marginTop: ABOVE_FIRST_ROW },
  rowPlace: { height: VIDEO_THUMB_SMALL_HEIGHT + 2 * GUTTER_VERTICAL_SMALL },
});
