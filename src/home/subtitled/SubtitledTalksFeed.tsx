/*
 * Draws a scrolling list of talks, each as one large card, and sets a section of surprises once
 * among the first cards. The list hands a card its talk, its index and the caller's
 * `onSelectVideo`; a press goes back through that callback with a fixed source text and the
 * subtitle language. Talks, loading flag and header come from the caller, and while there are no
 * talks the flag decides between the loader and the empty notice.
 */
import { memo, type ReactElement, type Ref, useCallback } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import type { VideoRecord } from '@/data/queries/videos';
import { SearchNoResults } from '@/discover/search/SearchNoResults';
import { SurpriseMeSection } from '@/talks/surprise';
import { useBottomContentPadding } from '@/ui/bottomCover';
import { LoadingIndicator } from '@/ui/form/LoadingIndicator';
import type { SelectVideo } from '../ribbons/Ribbon';
import { Spotlight } from '../Spotlight';

interface Props {
  readonly videos: readonly VideoRecord[];
  readonly isLoading: boolean;
  readonly onSelectVideo: SelectVideo;
  /** Its code: a talk that is opened from here begins with these subtitles. */
  readonly subtitleLanguage?: string;
  readonly listRef?: Ref<FlatList<VideoRecord>>;
  readonly ListHeaderComponent?: ReactElement;
}

const SOURCE = 'homepage-translation-toggle';
const SURPRISE_AFTER = 2; // the third card, or the last of a short feed

/** Talks with subtitles in the reader's language, each as a large card. */
export function SubtitledTalksFeed({
  videos,
  isLoading,
  onSelectVideo,
  subtitleLanguage,
  listRef,
  ListHeaderComponent,
}: Props) {
  // Five talks give min(2, 4) = 2, the third card; two talks give 1, the last. An empty list gives
  // -1, which no index equals.
  const surpriseIndex = Math.min(SURPRISE_AFTER, videos.length - 1);
  // Keeps its identity while these three values stay the same, so a render of the parent alone
  // doesn't hand the list a new function.
  const renderItem = useCallback(
    ({ item, index }: { readonly item: VideoRecord; readonly index: number }) => (
      <Card
        video={item}
        index={index}
        isSurpriseNext={index === surpriseIndex}
        subtitleLanguage={subtitleLanguage}
        onSelectVideo={onSelectVideo}
      />
    ),
    [surpriseIndex, subtitleLanguage, onSelectVideo],
  );
  return (
    <FlatList
      ref={listRef}
      data={videos}
      renderItem={renderItem}
      keyExtractor={keyOf}
      ListHeaderComponent={ListHeaderComponent}
      ListEmptyComponent={isLoading ? Loading : Empty}
      contentContainerStyle={[styles.content, { paddingBottom: useBottomContentPadding() }]}
      showsVerticalScrollIndicator={false}
      {...PACE}
      testID="SubtitledTalksFeed"
    />
  );
}

/**
 * The index keeps the keys apart when the same talk stands in the list twice, as `7_0` and `7_3`.
 */
const keyOf = ({ id }: VideoRecord, index: number) => `${id}_${index}`;

/** Cards are high: two fill the first screen. */
const PACE = { initialNumToRender: 2, maxToRenderPerBatch: 1, windowSize: 5, updateCellsBatchingPeriod: 16 };

interface CardProps {
  readonly video: VideoRecord;
  readonly index: number;
  readonly isSurpriseNext: boolean;
  readonly subtitleLanguage: string | undefined;
  readonly onSelectVideo: SelectVideo;
}

/**
 * Memoised, so a card is drawn anew only when its own props differ. When a list grows from two
 * talks to five, the surprise moves from index 1 to 2, and the card at 1 has to change for it.
 */
const Card = memo(function Card({ video, index, isSurpriseNext, subtitleLanguage, onSelectVideo }: CardProps) {
  const press = useCallback(
    () => onSelectVideo(video, index, SOURCE, subtitleLanguage),
    [onSelectVideo, video, index, subtitleLanguage],
  );
  // Only the card at index 0 has its click logged as one on the spotlight.
  return (
    <>
      <View testID={`SubtitledTalksFeed_Card_${index}`}>
        <Spotlight video={video} isFocused={false} toggleState="on" logSpotlightClick={index === 0} onPress={press} />
      </View>
      {isSurpriseNext && <SurpriseMeSection toggleState="on" />}
    </>
  );
});

const Loading = () => (
  <View testID="SubtitledTalksFeed_Loading">
    <LoadingIndicator />
  </View>
);

const Empty = () => (
  <View style={styles.empty} testID="SubtitledTalksFeed_Empty">
    <SearchNoResults />
  </View>
);

const styles = StyleSheet.create({
  content: { flexGrow: 1 },
  empty: { flexGrow: 1 },
});
