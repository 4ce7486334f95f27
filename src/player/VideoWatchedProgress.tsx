/*
 * Fills a thin track in proportion to the share of the talk that the progress store keeps for it.
 */
import { StyleSheet, View } from 'react-native';
import { talkKey, useVideosProgressStore } from '@/account/stores/progress';
import { colors } from '@/ui/colors';

/** How much of a talk was watched, along the bottom of its poster. */
export function VideoWatchedProgress({ id }: { readonly id: string | number }) {
  const fraction = useVideosProgressStore(({ progress }) => progress[talkKey(id)] ?? 0);
  // Turned round so that NaN is refused as well; a fraction of 0.257 passes and is cut to 25%.
  if (!(fraction > 0 && fraction <= 1)) return null;
  return (
    <View style={styles.track} testID="VideoWatchedProgress">
      <View style={[styles.bar, { width: `${Math.trunc(fraction * 100)}%` }]} />
    </View>
  );
}

const styles = StyleSheet.create({
  track: { position: 'absolute', bottom: 0, start: 0, width: '100%', height: 4, backgroundColor: colors.gray2 },
  bar: { height: 4, backgroundColor: colors.red1 },
});
