/*
 * Lists the talks to watch next and, on a press, logs the choice before it asks the page to turn.
 * The optional props describe how the user came to the present talk and serve the log alone.
 */
import { memo } from 'react';
import { Analytics } from '@/analytics/Analytics';
import type { VideoRecord } from '@/data/queries/videos';
import { useTranslate } from '@/i18n/LocaleProvider';
import { VideoList } from '@/talks/cards/VideoList';
import { useWatchNext } from './useWatchNext';

interface Props {
  readonly video: VideoRecord;
  readonly isRecommended?: boolean;
  readonly recommendationToken?: string;
  readonly preferredSubtitleLanguage?: string;
  readonly sourceContext?: string;
  /** Turns the page to another talk. */
  readonly onChangeVideo: (videoId: string) => void;
}

/** What to watch after this talk; nothing when the catalogue knows of none. */
export const RelatedVideos = memo(function RelatedVideos({
  video,
  isRecommended = false,
  recommendationToken = '',
  preferredSubtitleLanguage = '',
  sourceContext = '',
  onChangeVideo,
}: Props) {
  const t = useTranslate();
  const related = useWatchNext(video.id);
  // A list still being read and an empty one look the same here: no title, no ribbon.
  if (!related?.length) return null;

  const open = (next: VideoRecord) => {
    // The log is not awaited, so it cannot delay the turn. An empty subtitle language is logged as
    // 'off'.
    void Analytics.logEvent('watch_next_ribbon_click', {
      talk_id: video.id,
      slug: video.slug,
      is_recommendation: isRecommended,
      recommendation_id: recommendationToken,
      source_context: sourceContext,
      subtitle_language: preferredSubtitleLanguage || 'off',
      watch_next_talk_id: next.id,
      watch_next_slug: next.slug,
    });
    onChangeVideo(next.id);
  };
  return (
    <VideoList
      horizontal
      nested
      data={related}
      listTitle={t('player.watchNext')}
      onPress={open}
      testID="RelatedVideosList"
    />
  );
});
