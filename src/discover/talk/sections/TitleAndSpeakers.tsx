/*
 * Stacks the first topic, the title, the view count and a partner line. The topic is read
 * separately from the talk, so its line holds a blank while loading, and goes away if reading ends
 * without a topic. Title and topic are text ready to show: entities are decoded in the one,
 * capitals set in the other.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import type { VideoRecord, VideoTranslationRecord } from '@/data/queries/videos';
import { inOwnDirection } from '@/i18n/inOwnDirection';
import { VocariPartnerLine } from '@/player/dubbing/VocariPartnerLine';
import TalkViewCounter from '@/talks/cards/ViewCounter';
import { useVideoTopics } from '@/talks/queries';
import { colors } from '@/ui/colors';
import { decodeHtmlEntities } from '@/ui/decodeHtmlEntities';
import { GUTTER_HORIZONTAL } from '@/ui/metrics';
import { useHeldInSight } from '@/ui/navigation/useHeldInSight';
import { Typography } from '@/ui/Typography';
import { useRouteAppTheme } from '@/ui/theme';

interface Props {
  readonly video: VideoRecord;
  readonly translation: VideoTranslationRecord | undefined;
  /** Offers an explanation of the views. */
  readonly showInfoMsg?: boolean;
}

/**
 * Kept outside the component, so the hook below receives the same function on every render.
 */
const isNone = (topic: unknown) => topic === undefined;

/** The head of a talk's page. */
export const TitleAndSpeakers = memo(function TitleAndSpeakers({ video, translation, showInfoMsg = false }: Props) {
  const isLight = useRouteAppTheme() === 'light';
  const { data: topics, isLoading } = useVideoTopics(video.id);
  // Only the first topic is used; the optional index covers a list that has not arrived.
  const topic = useHeldInSight(topics?.[0], isNone, video.id);
  // An empty translated title counts as missing, and the talk's own title takes its place.
  return (
    <View style={styles.block}>
      {/* Its line stands before it is read, so that nothing moves below a finger. */}
      {(topic || isLoading) && (
        <Typography
          type="label2"
          weight="bold"
          color={isLight ? colors.brand.primary : colors.dark.tertiary}
          testID="VideoScreen_Topic"
        >
          {topic ? topic.name.toUpperCase() : ' '}
        </Typography>
      )}
      <Typography type="h3" weight="semibold" accessibilityRole="header" testID="VideoScreen_Title">
        {inOwnDirection(decodeHtmlEntities(translation?.title || video.title))}
      </Typography>
      <TalkViewCounter video={video} showInfoMsg={showInfoMsg} />
      <VocariPartnerLine videoId={video.id} />
    </View>
  );
});

const styles = StyleSheet.create({ block: { paddingHorizontal: GUTTER_HORIZONTAL, gap: 8 } });
