/*
 * Draws the contents of the small player bar: title, play button and close button, and separately
 * a thin line of progress. Both read the shared player state and write back only through its
 * functions. The picture itself is not drawn here; the row just keeps a gap for it.
 */
import { StyleSheet, View } from 'react-native';
import { useVideoTranslation } from '@/data/wiring/videoTranslations';
import { styleInOwnDirection } from '@/i18n/inOwnDirection';
import { useAppLocale, useTranslate } from '@/i18n/LocaleProvider';
import { IconPauseThemed, IconPlayThemed } from '@/player/transport/icons';
import { PlayerClose } from '@/player/transport/PlayerClose';
import { colors } from '@/ui/colors';
import { Touchable } from '@/ui/Touchable';
import { Typography } from '@/ui/Typography';
import { useAppTheme } from '@/ui/theme';
import { MINI_BOX_WIDTH } from './controls/swipeGeometry';
import { openPlayingTalk } from './openPlayingTalk';
import { PLAYER_MODE } from './playerMode';
import { pick, useVideoPlayerProgress, useVideoSession } from './videoPlayerContext';

/** What the bar above the tabs says of the talk that plays, beside the small picture. */
export function MiniBar() {
  const t = useTranslate();
  const appTheme = useAppTheme();
  // The whole `session` goes on to `openPlayingTalk`, so the list also names `setPlayerMode` and
  // `setMinimizedByUser`, which the bar itself doesn't use.
  const session = useVideoSession(
    pick(
      'videoData',
      'isPlayingLocal',
      'hasGivenUp',
      'togglePlaying',
      'setSource',
      'playerMode',
      'setPlayerMode',
      'setMinimizedByUser',
    ),
  );
  const { videoData, isPlayingLocal, hasGivenUp, togglePlaying, setSource, playerMode } = session;
  const { data: translation } = useVideoTranslation(videoData?.videoId, useAppLocale());
  // With `||` an empty translated title falls back to the talk's own, as a missing one does.
  const title = translation?.title || videoData?.title;
  // In its other modes the bar is there but not seen.
  const focusable = playerMode === PLAYER_MODE.MINI;
  // Outside the mini mode the row is hidden from screen readers and its buttons can't take the
  // focus, though it stays mounted. A player that has given up shows the play icon even while
  // `isPlayingLocal` is still true. Closing clears the source, and with it the condition under
  // which `MiniBarLayer` shows the bar.
  return (
    <View
      style={[styles.row, { backgroundColor: colors.background[appTheme === 'light' ? 'white' : 'black'] }]}
      aria-hidden={!focusable}
      importantForAccessibility={focusable ? 'auto' : 'no-hide-descendants'}
    >
      <View style={styles.picture} />
      <Touchable
        style={styles.title}
        onPress={() => openPlayingTalk(session, { sourceContext: 'MiniPlayer: title/thumb' })}
        accessibilityLabel={t('a11y.miniPlayer.openVideo')}
        focusable={focusable}
        testID="MiniPlayer_Title"
      >
        <Typography
          type="body1"
          appTheme={appTheme}
          numberOfLines={2}
          maxFontSizeMultiplier={LARGEST_TEXT}
          style={styleInOwnDirection(title)}
        >
          {title}
        </Typography>
      </Touchable>
      <View style={styles.controls} testID="MiniPlayer_RightControls">
        <Touchable
          style={styles.button}
          hitSlop={HIT_SLOP}
          onPress={togglePlaying}
          accessibilityLabel={t('a11y.miniPlayer.playPause')}
          focusable={focusable}
          testID="MiniPlayer_PlayPause"
        >
          {isPlayingLocal && !hasGivenUp ? (
            <IconPauseThemed appTheme={appTheme} />
          ) : (
            <IconPlayThemed appTheme={appTheme} />
          )}
        </Touchable>
        <Touchable
          style={styles.button}
          hitSlop={HIT_SLOP}
          onPress={() => setSource(undefined)}
          accessibilityLabel={t('a11y.miniPlayer.close')}
          focusable={focusable}
          testID="MiniPlayer_Close"
        >
          <PlayerClose appTheme={appTheme} />
        </Touchable>
      </View>
    </View>
  );
}

/** How much of the talk has played. Apart from the bar, which it would draw anew several times a second. */
export function MiniProgressLine() {
  const { positionMsLocal, durationMs } = useVideoPlayerProgress();
  // 30000 of 120000 ms gives 0.25, drawn as a width of 25%. A length that is null or 0 gives 0 and
  // avoids the division. The clamp keeps a position past the end at 1 and a negative one at 0, so
  // the line never leaves its track.
  const fraction = durationMs ? Math.min(Math.max(positionMsLocal / durationMs, 0), 1) : 0;
  return (
    <View style={styles.track} testID="MiniPlayer_Progress">
      <View style={[styles.played, { width: `${fraction * 100}%` }]} />
    </View>
  );
}

const LARGEST_TEXT = 1.4; // of which the bar holds two lines
/**
 * Makes a button of 34 by 34 answer to touches on 42 by 66. The 4 on each side just fill the gap
 * of 8 between the two buttons; more would make their areas overlap.
 */
const HIT_SLOP = { top: 16, bottom: 16, left: 4, right: 4 };

/**
 * The title takes what is left of the row: its width less the picture's, less 88 for the controls
 * with their end margin, less two gaps of 8.
 */
const styles = StyleSheet.create({
  row: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 8 },
  picture: { width: MINI_BOX_WIDTH },
  title: { flex: 1, minWidth: 0 },
  controls: { flexDirection: 'row', alignItems: 'center', gap: 8, marginEnd: 12 },
  button: { width: 34, height: 34, alignItems: 'center', justifyContent: 'center' },
  // Time runs from left to right in every language.
  track: { direction: 'ltr', height: 2, backgroundColor: colors.gray2 },
  played: { height: 2, backgroundColor: colors.red1 },
});
