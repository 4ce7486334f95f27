import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import type { SpeakerRecord, VideoRecord } from '@/data/queries/videos';
import { numberPrettier } from '@/i18n/format/numberPrettier';
import { secondsRoundUp } from '@/i18n/format/secondsPrettier';
import { useTranslate } from '@/i18n/LocaleProvider';
import { updateVideoViews, useIsRoomKept, useVideoViewCount } from '@/talks/viewCount';
import { colors } from '@/ui/colors';
import { Typography } from '@/ui/Typography';
import { useRouteAppTheme } from '@/ui/theme';
import { Separator } from './Separator';

/** Fewer say little about a talk. */
const FEW_VIEWS = 10_000;
/** As long as most counts that are shown. */
const USUAL_VIEWS = 100_000;

const Fact = ({ text }: { readonly text: string }) => (
  <Typography
    type="caption"
    weight="regular"
    color={useRouteAppTheme() === 'light' ? colors.light.tertiary : colors.dark.tertiary}
    textAlign="center"
  >
    {text}
  </Typography>
);

/** Who speaks, for how long, and how many have watched. */
export const SurprisemeVideoData = ({
  speaker,
  video,
}: {
  readonly speaker: SpeakerRecord | undefined;
  readonly video: VideoRecord;
}) => (
  <View style={styles.line} testID="SurpriseMe_VideoData">
    {speaker && (
      <>
        <Fact text={speaker.name} />
        <Separator variant="dot" />
      </>
    )}
    <Fact text={secondsRoundUp(video.duration)} />
    <ViewCounter video={video} />
  </View>
);

/** The views in few characters, behind a separator. */
export function ViewCounter({ video }: { readonly video: VideoRecord }) {
  const t = useTranslate();
  const { data: count } = useVideoViewCount(video.id);
  // Runs again when the record is another object, even with the same id. The arrow has no braces,
  // so what the call returns goes to React as the effect's cleanup.
  useEffect(() => updateVideoViews(video.id), [video]);
  const isRoomKept = useIsRoomKept(video.id, count);
  // The limit itself is excluded: 10,000 stays hidden and 10,001 is shown. An undefined count
  // fails the type check.
  const isShown = typeof count === 'number' && count > FEW_VIEWS;
  if (!isShown && !isRoomKept) return null;
  return (
    <View style={[styles.views, !isShown && styles.unseen]} aria-hidden={!isShown}>
      <Separator variant="dot" />
      <Fact text={`${numberPrettier(isShown ? count : USUAL_VIEWS)} ${t('videoScreen.views')}`} />
    </View>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', justifyContent: 'center', gap: 5 },
  views: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  unseen: { opacity: 0 },
});
