import { memo, useCallback } from 'react';
import { StyleSheet, View } from 'react-native';
import { useDatabaseQuery } from '@/data/queries/useDatabaseQuery';
import { findVocariVideos, type VideoRecord, type VocariVideo } from '@/data/queries/videos';
import { useTranslate } from '@/i18n/LocaleProvider';
import { toAppUpperCase, withLocaleDirection } from '@/i18n/upperCase';
import { VideoList } from '@/talks/cards/VideoList';
import { colors } from '@/ui/colors';
import { GUTTER_HORIZONTAL, GUTTER_VERTICAL_SMALL } from '@/ui/metrics';
import { Typography } from '@/ui/Typography';
import { ribbonStyles } from './Ribbon';

const MAX_TALKS = 20;
const NONE: readonly VocariVideo[] = [];

/** Talks that can be heard in other languages, drawn at random and kept until the catalogue changes. */
export function useVocariVideos(limit = MAX_TALKS) {
  const { data, isLoading } = useDatabaseQuery(['vocariVideos', limit], (database) =>
    findVocariVideos(database, limit),
  );
  return { vocariVideos: data ?? NONE, isLoading };
}

interface VocariRibbonProps {
  readonly onPress: (video: VideoRecord, index: number, source: string) => void;
}

/** The ribbon of dubbed talks. */
export const VocariRibbon = memo(function VocariRibbon({ onPress }: VocariRibbonProps) {
  const t = useTranslate();
  const { vocariVideos } = useVocariVideos();
  const open = useCallback(
    (video: VideoRecord, index: number) => onPress(video, index, 'ribbon-VYK-Vocari'),
    [onPress],
  );
  if (vocariVideos.length === 0) return null;

  const title = t('vocari.ribbon.title');
  const badge = t('common.new');
  return (
    <View role="group" accessibilityLabel={`${title}, ${badge}`} style={ribbonStyles.ribbon} testID="VocariRibbon">
      <View style={styles.titleRow} testID="VocariRibbon_TitleRow">
        <View style={styles.badge} testID="VocariRibbon_NewBadge">
          <Typography
            type="caption"
            weight="bold"
            color={colors.white1}
            style={styles.badgeText}
            testID="VocariRibbon_NewBadgeText"
          >
            {toAppUpperCase(badge)}
          </Typography>
        </View>
        <Typography
          type="label1"
          weight="bold"
          accessibilityRole="header"
          style={[ribbonStyles.heading, styles.title]}
          testID="VocariRibbon_Title"
        >
          {withLocaleDirection(toAppUpperCase(title))}
        </Typography>
      </View>
      <VideoList horizontal data={vocariVideos} showVocariBadge onPress={open} />
    </View>
  );
});

const styles = StyleSheet.create({
  titleRow: {
    flexDirection: 'row',
    alignItems: 'flex-start',
    minHeight: 37,
    paddingHorizontal: GUTTER_HORIZONTAL,
    paddingBottom: GUTTER_VERTICAL_SMALL,
  },
  badge: {
    marginTop: 1.1,
    marginEnd: 8,
    paddingHorizontal: 4,
    paddingVertical: 2,
    borderRadius: 2,
    backgroundColor: colors.brand.primary,
  },
  badgeText: { fontSize: 12, lineHeight: 16.8, letterSpacing: 0.15 },
  title: { flexShrink: 1 },
});
