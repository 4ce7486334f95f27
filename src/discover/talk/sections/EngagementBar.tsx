/*
 * Draws share, like, save and, where there is one, download as a row that scrolls sideways. One
 * engagement state feeds the labels, the active marks and the press handlers, and the same state
 * goes into the download hook, which returns a button for the row and overlays to draw beside it.
 * Nothing is drawn until that state exists.
 */
import { ScrollView, StyleSheet, View } from 'react-native';
import { useUserStore } from '@/account/stores/user';
import { ENGAGEMENT_TYPES } from '@/core/enums';
import type { VideoRecord } from '@/data/queries/videos';
import { useTranslate } from '@/i18n/LocaleProvider';
import type { TextKey } from '@/i18n/textKeys';
import { EngagementButton } from '@/talks/engagement/EngagementButton';
import { type EngagementState, isDownloading, useEngagement } from '@/talks/engagement/useEngagement';
import { GUTTER_HORIZONTAL } from '@/ui/metrics';
import { useIsTablet } from '@/ui/tablet';
import { useDownloadButton } from '../../useDownloadButton';

/**
 * A finished download is asked for first, so it wins should the state also report one under way.
 */
function downloadLabel(engagement: EngagementState): TextKey {
  if (engagement.isDownloaded) return 'engagement.labels.downloaded';
  return isDownloading(engagement) ? 'engagement.labels.downloading' : 'engagement.labels.download';
}

/** Everything that can be done with the talk of a page, in one row. */
export function EngagementBar({ video }: { readonly video: VideoRecord }) {
  const t = useTranslate();
  const isAuthenticated = useUserStore((user) => user.isAuthenticated);
  const engagement = useEngagement(video, isAuthenticated);
  // Called before the early return although the state may still be missing, because hooks must run
  // in the same order on every render.
  const download = useDownloadButton(video, engagement, { hasPlayer: true });
  const isTablet = useIsTablet();
  if (!engagement) return null;

  const { isFavorite, isSaved } = engagement;
  // The overlays stand outside the ScrollView, so they neither scroll with the buttons nor take a
  // place among them. Without a download button the row simply ends after save.
  return (
    <View>
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        style={!isTablet && styles.toEdges}
        contentContainerStyle={[styles.row, !isTablet && styles.inset]}
        testID="EngagementBar"
      >
        <EngagementButton
          type={ENGAGEMENT_TYPES.SHARE}
          label={t('engagement.labels.share')}
          onPress={engagement.onPressShare}
          testID="ShareEngagementButton"
        />
        <EngagementButton
          type={ENGAGEMENT_TYPES.LIKE}
          active={isFavorite}
          label={t(isFavorite ? 'engagement.labels.liked' : 'engagement.labels.like')}
          onPress={engagement.onPressLike}
          testID="LikeEngagementButton"
        />
        <EngagementButton
          type={ENGAGEMENT_TYPES.SAVE}
          active={isSaved}
          label={t(isSaved ? 'engagement.labels.saved' : 'engagement.labels.save')}
          onPress={engagement.onPressSave}
          testID="QueueEngagementButton"
        />
        {download.button?.({ label: t(downloadLabel(engagement)) })}
      </ScrollView>
      {download.overlays}
    </View>
  );
}

/**
 * On a phone the negative margin cancels the page's gutter and the inset puts it back inside the
 * scrolled content. The first button thus still lines up with the text above, while scrolled
 * buttons run to the edge of the screen.
 */
const styles = StyleSheet.create({
  row: { gap: 8, alignItems: 'center' },
  // Long words need more than a phone's width: the row then scrolls from edge to edge, and its cut shows that it does.
  toEdges: { marginHorizontal: -GUTTER_HORIZONTAL },
  inset: { paddingHorizontal: GUTTER_HORIZONTAL },
});
