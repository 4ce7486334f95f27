import { memo, useState, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import type { PodcastRecord } from '@/data/queries/podcasts';
import { plimpPodcastCover } from '@/data/services/imagePresets';
import { formatDate } from '@/i18n/format/formatDate';
import { useLocaleVersion } from '@/i18n/LocaleProvider';
import { appState } from '@/platform/appState';
import { CacheableImage, fromHttpToHttps } from '@/ui/CacheableImage';
import { colors } from '@/ui/colors';
import { GUTTER_VERTICAL, GUTTER_VERTICAL_SMALL } from '@/ui/metrics';
import { Touchable } from '@/ui/Touchable';
import { Typography } from '@/ui/Typography';
import { useIsLasting } from '@/ui/useIsLasting';

const NAME_AFTER_MS = 1_000; // a picture that the device has is there long before that

/** On a small phone a cover is hardly wider than "Yesterday" at this size. */
const LARGEST_TEXT = 1.6;

/** "Today" also becomes "Yesterday" where the app comes back after a night in memory. */
function useDay(time: number): string {
  useLocaleVersion();
  const read = () => formatDate(time, 'PP');
  return useSyncExternalStore(appState.subscribe, read, read);
}

/** The same for each place that shows it, so that it is on the device once one of them has been seen. */
export const coverSource = (imageUrl: string | null | undefined) => ({
  uri: plimpPodcastCover(fromHttpToHttps(imageUrl)),
});

interface Props {
  readonly podcast: PodcastRecord;
  onPress(podcast: PodcastRecord, source: string): void;
  readonly source?: string;
}

/** A show in the grid: its picture, and the day of its newest episode. */
export const PodcastCover = memo(function PodcastCover({ podcast, onPress, source = 'podcasts' }: Props) {
  const day = useDay(podcast.lastPublished);
  return (
    <Touchable
      onPress={() => onPress(podcast, source)}
      accessibilityLabel={[podcast.title, day].filter(Boolean).join(', ')}
      testID={`PodcastCover_${podcast.id}`}
    >
      <PodcastCoverImage title={podcast.title} imageUrl={podcast.imageUrl} />
      <PodcastCoverDetails lastPublished={podcast.lastPublished} />
    </Touchable>
  );
});

/** The name of a show stands in its picture. Where that doesn't come, nobody could tell one show from another. */
export function PodcastCoverImage({ title, imageUrl }: Pick<PodcastRecord, 'title' | 'imageUrl'>) {
  const [hasPicture, setHasPicture] = useState(false);
  const isNamed = useIsLasting(!hasPicture, NAME_AFTER_MS);
  return (
    <View style={styles.picture}>
      {isNamed && (
        <Typography type="body1" textAlign="center" numberOfLines={4} maxFontSizeMultiplier={LARGEST_TEXT}>
          {title}
        </Typography>
      )}
      <CacheableImage
        source={coverSource(imageUrl)}
        resizeMode="cover"
        onLoad={() => setHasPicture(true)}
        style={StyleSheet.absoluteFill}
      />
    </View>
  );
}

export function PodcastCoverDetails({ lastPublished }: Pick<PodcastRecord, 'lastPublished'>) {
  const day = useDay(lastPublished);
  return (
    <View style={styles.details}>
      <Typography type="body4" textAlign="center" maxFontSizeMultiplier={LARGEST_TEXT}>
        {day}
      </Typography>
    </View>
  );
}

const styles = StyleSheet.create({
  picture: {
    width: '100%',
    aspectRatio: 1,
    justifyContent: 'center',
    padding: GUTTER_VERTICAL_SMALL,
    backgroundColor: colors.black3_50p,
  },
  details: { minHeight: GUTTER_VERTICAL, justifyContent: 'center' },
});
