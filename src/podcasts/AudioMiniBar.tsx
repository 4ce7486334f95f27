/*
 * Draws the small podcast bar: cover, title, one main button, a close button and a thin line of
 * progress. Pressing the cover or the title asks the session for the full page, and closing clears
 * the session's state. The main button calls back to the parent, which decides what playing and
 * replaying do. The bar itself reads only the session; the position is read by the line alone.
 */
import { StyleSheet, View } from 'react-native';
import { styleInOwnDirection } from '@/i18n/inOwnDirection';
import { useTranslate } from '@/i18n/LocaleProvider';
import { useAudioPlayerProgress, useAudioSession } from '@/player/audioPlayerContext';
import { PLAYER_MODE } from '@/player/playerMode';
import { IconPauseThemed, IconPlayThemed, IconReplayThemed } from '@/player/transport/icons';
import { PlayerClose } from '@/player/transport/PlayerClose';
import { CacheableImage } from '@/ui/CacheableImage';
import { colors } from '@/ui/colors';
import { Touchable } from '@/ui/Touchable';
import { Typography } from '@/ui/Typography';
import { useTabletMetrics } from '@/ui/tablet';
import { useAppTheme } from '@/ui/theme';
import type { AudioPlayerControlsProps } from './audioPlayerControlsProps';
import { coverSource } from './PodcastCover';

/**
 * The parent spreads all of its props into the bar, but these are the ones it uses.
 */
type Props = Pick<AudioPlayerControlsProps, 'isLastEpisode' | 'onPlayPause' | 'onReplay'>;

/** The player above the tabs: what plays, and what one needs most. */
export function AudioMiniBar({ isLastEpisode, onPlayPause, onReplay }: Props) {
  const t = useTranslate();
  const appTheme = useAppTheme();
  const { audioMiniPlayerHeight } = useTabletMetrics();
  const { audioData, isPlayingLocal, setPlayerMode, cleanState } = useAudioSession((session) => ({
    audioData: session.audioData,
    isPlayingLocal: session.isPlayingLocal,
    setPlayerMode: session.setPlayerMode,
    cleanState: session.cleanState,
  }));
  // Changing the mode is all it takes: the layer around the bar then draws the page in its place.
  const expand = () => setPlayerMode(PLAYER_MODE.NORMAL);
  // The icon shows what a press will do, so it is the pause sign while the episode plays.
  const PlayPause = isPlayingLocal ? IconPauseThemed : IconPlayThemed;
  // A square as high as the bar, so the cover fills it from top to bottom on phones and tablets
  // alike.
  const cover = { width: audioMiniPlayerHeight, height: audioMiniPlayerHeight };
  return (
    <View style={styles.bar}>
      <Touchable
        onPress={expand}
        activeOpacity={0.7}
        accessibilityLabel={t('a11y.player.expand')}
        testID="AudioPlayerMini_ImageButton"
      >
        {audioData?.thumbnailUrl && (
          <CacheableImage source={coverSource(audioData.thumbnailUrl)} style={cover} testID="AudioPlayerMini_Image" />
        )}
      </Touchable>
      <Touchable
        onPress={expand}
        accessibilityLabel={t('a11y.player.expand')}
        style={styles.title}
        testID="AudioPlayerMini_Expand"
      >
        <Typography
          type="body1"
          appTheme={appTheme}
          numberOfLines={2}
          maxFontSizeMultiplier={LARGEST_TEXT}
          style={styleInOwnDirection(audioData?.title)}
        >
          {audioData?.title?.trim()}
        </Typography>
      </Touchable>
      {isLastEpisode ? (
        <Touchable
          onPress={onReplay}
          hitSlop={HIT_SLOP}
          accessibilityLabel={t('a11y.player.replay')}
          style={styles.button}
          testID="AudioPlayerMini_Replay"
        >
          <IconReplayThemed appTheme={appTheme} />
        </Touchable>
      ) : (
        <Touchable
          onPress={onPlayPause}
          hitSlop={HIT_SLOP}
          accessibilityLabel={t('a11y.miniPlayer.playPause')}
          style={styles.button}
          testID="AudioPlayerMini_PlayPause"
        >
          <PlayPause appTheme={appTheme} />
        </Touchable>
      )}
      <Touchable
        onPress={cleanState}
        hitSlop={HIT_SLOP}
        accessibilityLabel={t('a11y.miniPlayer.close')}
        style={styles.button}
        testID="AudioPlayerMini_Close"
      >
        <PlayerClose appTheme={appTheme} />
      </Touchable>
      <ProgressLine />
    </View>
  );
}

/** How much has been heard. Apart from the bar, which it would draw anew with each position. */
function ProgressLine() {
  const { positionMsLocal, durationMs } = useAudioPlayerProgress();
  // An unknown or zero length gives an empty line instead of a division by zero. Otherwise 150,000
  // of 600,000 ms is 0.25, drawn as 25%, and a position beyond the length stays at 100%.
  const fraction = durationMs ? Math.min(Math.max(positionMsLocal / durationMs, 0), 1) : 0;
  return (
    <View style={styles.track} pointerEvents="none" testID="AudioPlayerMini_Progress">
      <View style={[styles.heard, { width: `${fraction * 100}%` }]} />
    </View>
  );
}

/**
 * Sideways there is little to add: buttons 34 wide with a gap of 8 between them become 38 wide to
 * the finger and keep 4 apart. With more than 4 on each side, neighbours would overlap and a press
 * meant for play could close the player. Upwards and downwards there is room, which makes 58.
 */
const HIT_SLOP = { top: 12, bottom: 12, left: 2, right: 2 };
/**
 * Track and filled part share this height, so the one covers the other exactly.
 */
const LINE = 2;
const LARGEST_TEXT = 1.4; // two lines fill the bar

/**
 * The track is laid over the top edge and takes no room in the row. `minWidth: 0` lets a long
 * title shrink instead of pushing the buttons out.
 */
const styles = StyleSheet.create({
  bar: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 8, paddingEnd: 12 },
  title: { flex: 1, minWidth: 0, paddingStart: 4 },
  button: { width: 34, height: 34, alignItems: 'center', justifyContent: 'center' },
  // Time runs from left to right in every language.
  track: {
    direction: 'ltr',
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    height: LINE,
    backgroundColor: colors.gray2,
  },
  heard: { height: LINE, backgroundColor: colors.red1 },
});
