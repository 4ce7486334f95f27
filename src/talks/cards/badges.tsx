/*
 * Small dark labels laid over the lower corners of a picture, one for the size of a download and
 * one for the length of a talk. Both draw nothing without a value, so callers can pass on what
 * they have. `Duration.Video` finds the talk first and then hands its seconds to `Duration`.
 */
import { StyleSheet, View } from 'react-native';
import type { VideoRecord } from '@/data/queries/videos';
import { secondsPrettier } from '@/i18n/format/secondsPrettier';
import { inOwnDirection } from '@/i18n/inOwnDirection';
import { withVideoFromRouteOrProp } from '@/talks/wrappers';
import { colors } from '@/ui/colors';
import { Typography } from '@/ui/Typography';

/** Larger ones would hide the picture and each other. */
const LARGEST_TEXT = 1.5;

/** How much room a download takes on the device. */
export function DownloadSize({ size = '' }: { readonly size?: string }) {
  if (!size) return null;
  return (
    <View style={[styles.badge, styles.size]} testID="DownloadSize">
      <Typography
        type="caption"
        color={colors.white1}
        textAlign="center"
        numberOfLines={1}
        maxFontSizeMultiplier={LARGEST_TEXT}
        style={styles.text}
      >
        {inOwnDirection(size)}
      </Typography>
    </View>
  );
}

interface DurationProps {
  /** Seconds. */
  readonly duration?: number;
  /**
   * Left out by `Duration.Video` too when it has none: passing `undefined` on still brings the
   * default into play.
   */
  readonly testID?: string;
}

export function Duration({ duration = 0, testID = 'Duration' }: DurationProps) {
  // Catches 0 as well as a missing length, so no badge claims that a talk lasts no time.
  if (!duration) return null;
  return (
    <View style={[styles.badge, styles.duration]} testID={testID}>
      <Typography
        type="caption"
        weight="semibold"
        color={colors.white1}
        textAlign="center"
        numberOfLines={1}
        maxFontSizeMultiplier={LARGEST_TEXT}
        style={[styles.text, styles.durationText]}
      >
        {secondsPrettier(duration)}
      </Typography>
    </View>
  );
}

/** The length of a talk that is given, or named by `id` or by the screen. */
Duration.Video = withVideoFromRouteOrProp(
  ({ video, testID }: { readonly video?: VideoRecord | null; readonly testID?: string }) =>
    video ? <Duration duration={video.duration} testID={testID} /> : null,
);

/**
 * Placed against the nearest parent view, at opposite ends of the same bottom edge. `start` and
 * `end` swap sides with the reading direction.
 */
const styles = StyleSheet.create({
  badge: { position: 'absolute', bottom: 4, backgroundColor: colors.black1_70p },
  size: { start: 4, borderRadius: 3, padding: 4 },
  duration: { end: 4, borderRadius: 2 },
  text: { minWidth: 40 },
  durationText: { padding: 4 },
});
