/*
 * Draws one episode as a row of a fixed height that follows the text size: play or pause glyph,
 * title, and a line on how far it has been heard. What is loaded and playing comes from the page
 * as RowState, the same for all rows, and each row works out whether it is the one meant. The
 * stored progress is read from the podcast store by the row itself and handed down to the details,
 * which turn it into a mark and a text.
 */
import { memo } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { usePodcastInfoStore } from '@/account/stores/progress';
import { IMediaPlayerPlaybackState } from '@/core/enums';
import type { PodcastEpisode } from '@/data/queries/podcasts';
import { inOwnDirection, styleInOwnDirection } from '@/i18n/inOwnDirection';
import { useLocaleVersion } from '@/i18n/LocaleProvider';
import { IconPauseThemed, IconPlayThemed } from '@/player/transport/icons';
import { colors } from '@/ui/colors';
import { IconCheck } from '@/ui/icons';
import { GUTTER_HORIZONTAL } from '@/ui/metrics';
import { Touchable } from '@/ui/Touchable';
import { MAX_FONT_SCALE, Typography } from '@/ui/Typography';
import { useRouteAppTheme } from '@/ui/theme';
import { useFontScale } from '@/ui/useFontScale';
import { describeEpisodeStatus } from './episodeStatus';
import { withPodcastEpisode } from './queries';

/**
 * The length at normal text size, with the hairline of the separator included.
 */
const ROW_LENGTH = 68;
/** Of a title above a status line; what large text adds to, for every row alike. */
const TEXT_HEIGHT = 40;

/** How high each row is, its line counted in. The page counts with it to find a row that it has not drawn yet. */
export function useEpisodeRowLength(): number {
  // At a scale of 1.5, if the maximum allows it, the text adds 40 × 0.5 = 20 and a row is 88 long.
  // Text smaller than normal would give a negative number, so the row stays at 68. Rounding up
  // keeps the length whole.
  const scale = Math.min(useFontScale(), MAX_FONT_SCALE);
  return ROW_LENGTH + Math.max(0, Math.ceil(TEXT_HEIGHT * (scale - 1)));
}

/** What all rows need to know of the session. */
export interface RowState {
  /** The episode that is loaded. */
  readonly playingId?: string | number;
  /**
   * Concerns the loaded episode; the other rows get it too, but show the play glyph whatever it
   * says.
   */
  readonly currentPlaybackState: IMediaPlayerPlaybackState;
}

interface Props extends RowState {
  readonly podcastEpisode: PodcastEpisode;
  readonly index: number;
  onPress(episode: PodcastEpisode, index: number): void;
  readonly wrapperStyle?: ViewStyle;
}

export const PodcastEpisodeListItem = withPodcastEpisode(function EpisodeRow({
  podcastEpisode,
  index,
  onPress,
  playingId,
  currentPlaybackState,
  wrapperStyle,
}: Props) {
  // Selects this episode's entry alone, so that progress stored for another episode doesn't redraw
  // the row.
  const progress = usePodcastInfoStore((state) => state.progress[podcastEpisode.id]);
  // The separator takes up the hairline left out here, so row and line together make exactly the
  // length the page multiplies by. Any difference would grow with the index and make links land
  // beside their row.
  const height = useEpisodeRowLength() - StyleSheet.hairlineWidth;
  const isLight = useRouteAppTheme() === 'light';
  const isLoaded = podcastEpisode.id === playingId;
  // A loaded but paused episode keeps its background and shows the play glyph.
  const isPlaying = isLoaded && currentPlaybackState === IMediaPlayerPlaybackState.PLAYING;
  // The height comes after wrapperStyle in the style list, so a wrapper can't change it.
  return (
    <Touchable
      onPress={() => onPress(podcastEpisode, index)}
      accessibilityState={{ selected: isLoaded }}
      style={[styles.row, wrapperStyle, { height }, isLoaded && (isLight ? styles.loadedLight : styles.loadedDark)]}
      testID={`PodcastEpisodeListItem_${podcastEpisode.id}`}
    >
      <View style={styles.glyph}>
        {isPlaying ? (
          <IconPauseThemed testID="IconPause" />
        ) : (
          <IconPlayThemed colorLight={colors.gray1} testID="IconPlay" />
        )}
      </View>
      <PodcastEpisodeListItemDetails
        podcastEpisode={podcastEpisode}
        progress={progress === undefined ? undefined : Math.min(progress, 1)}
      />
    </Touchable>
  );
});

interface DetailsProps {
  readonly podcastEpisode: PodcastEpisode;
  /** From 0 to 1; absent for an episode that nobody has begun. */
  readonly progress?: number;
}

export const PodcastEpisodeListItemDetails = memo(function EpisodeDetails({ podcastEpisode, progress }: DetailsProps) {
  // The status text depends on the language. This component is memoised, so without the
  // subscription it could keep the old language while its props stay the same.
  useLocaleVersion();
  const isLight = useRouteAppTheme() === 'light';
  return (
    <View style={styles.details}>
      <Typography type="subHeader2" numberOfLines={1} style={styleInOwnDirection(podcastEpisode.title)}>
        {podcastEpisode.title}
      </Typography>
      <View style={styles.status}>
        <ProgressMark progress={progress} isLight={isLight} />
        <Typography type="body2" color={isLight ? colors.gray2 : colors.gray1} numberOfLines={1} style={styles.text}>
          {inOwnDirection(describeEpisodeStatus(podcastEpisode, progress))}
        </Typography>
      </View>
    </View>
  );
});

/**
 * Nothing for an absent progress or for 0, a check for exactly 1, a bar in between: 0.25 fills 12
 * of the track's 48. The test for 1 works because the row cuts larger values down to 1.
 */
function ProgressMark({ progress, isLight }: { readonly progress?: number; readonly isLight: boolean }) {
  if (!progress) return null;
  if (progress === 1) return <IconCheck size={16} color={colors.gray1} testID="EpisodePlayed" />;
  return (
    <View style={[styles.track, isLight && styles.trackLight]} testID="EpisodeProgress">
      <View style={[styles.heard, { width: `${progress * 100}%` }]} />
    </View>
  );
}

/**
 * Used as height and as radius, which makes the ends of the track round.
 */
const BAR = 4;

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', paddingEnd: GUTTER_HORIZONTAL },
  loadedLight: { backgroundColor: colors.white2 },
  loadedDark: { backgroundColor: colors.black3 },
  glyph: { minWidth: 60, alignItems: 'center', justifyContent: 'center' },
  details: { flex: 1, gap: 3 },
  status: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  text: { flexShrink: 1 },
  track: { width: 48, height: BAR, borderRadius: BAR, backgroundColor: colors.black4, overflow: 'hidden' },
  trackLight: { backgroundColor: colors.white3 },
  heard: { height: BAR, backgroundColor: colors.gray1 },
});
