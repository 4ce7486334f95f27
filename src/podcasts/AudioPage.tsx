/*
 * Lays out the full podcast page: a header that minimizes it, the cover, the scrolling texts and
 * the controls. Episode and mode come from the session, while the position is read only where the
 * transport is drawn. Two callbacks go the other way, telling the page's swipe whether the texts
 * are at their top and whether a finger holds the seek bar. Depending on the episode, the controls
 * show a loading sign, a replay button or the whole transport.
 */
import { useEffect } from 'react';
import { ScrollView, StyleSheet, View, type ViewStyle } from 'react-native';
import { styleInOwnDirection } from '@/i18n/inOwnDirection';
import { useTranslate } from '@/i18n/LocaleProvider';
import { useAudioPlayerProgress, useAudioSession } from '@/player/audioPlayerContext';
import { PLAYER_MODE } from '@/player/playerMode';
import { ControlsBottom } from '@/player/transport/ControlsBottom';
import { ControlsMiddle } from '@/player/transport/ControlsMiddle';
import { IconReplayThemed } from '@/player/transport/icons';
import { CacheableImage } from '@/ui/CacheableImage';
import { IconChevronThemed, IconLoadingThemed } from '@/ui/icons';
import { useIsNoticed } from '@/ui/ModalLayer';
import { APP_WIDTH, GUTTER_HORIZONTAL, GUTTER_VERTICAL_SMALL } from '@/ui/metrics';
import { useScreenDimensions } from '@/ui/navigation/navDimensions';
import { SafeAreaView } from '@/ui/SafeAreaView';
import { Touchable } from '@/ui/Touchable';
import { Typography } from '@/ui/Typography';
import { useTabletMetrics } from '@/ui/tablet';
import { useAppTheme } from '@/ui/theme';
import type { AudioPlayerControlsProps } from './audioPlayerControlsProps';
import { AudioPlayerControlPlaybackButton } from './PlaybackSpeed';
import { coverSource } from './PodcastCover';

/**
 * Both callbacks come from the swipe that moves the page. It has to know when a finger is
 * scrolling or seeking, and whoever sets one of these must also set it back.
 */
interface Props extends AudioPlayerControlsProps {
  setSeeking(isSeeking: boolean): void;
  setPageScrollAtTop(isAtTop: boolean): void;
}

/**
 * At most about one scroll report per frame, often enough for the swipe to learn promptly that the
 * top was reached.
 */
const FRAME_MS = 16;
/**
 * The loading and replay signs share one size, so changing between them moves nothing.
 */
const GLYPH = 60;

/** The page to listen on, from top to bottom. */
export function AudioPage({ setPageScrollAtTop, ...props }: Props) {
  const audioData = useAudioSession((session) => session.audioData);
  // At a height of 479 the cover is left out and the texts get smaller margins; at 480 both are
  // back. The height is read anew when the device is turned.
  const isLow = useScreenDimensions().height < LOWEST_WITH_COVER;
  return (
    <>
      <Header />
      {audioData?.thumbnailUrl && !isLow && (
        <CacheableImage source={coverSource(audioData.thumbnailUrl)} style={styles.cover} testID="AudioPlayer_Image" />
      )}
      <Texts key={audioData?.episodeId} isLow={isLow} setPageScrollAtTop={setPageScrollAtTop} />
      <SafeAreaView top="never" horizontal="never" style={styles.controls}>
        <View style={styles.box}>
          <Controls {...props} />
        </View>
      </SafeAreaView>
    </>
  );
}

/** What one can read of an episode, each from its beginning. */
function Texts({ isLow, setPageScrollAtTop }: Pick<Props, 'setPageScrollAtTop'> & { readonly isLow: boolean }) {
  const appTheme = useAppTheme();
  // The session may hold no episode yet; the empty object then leaves both texts blank.
  const { title, description } = useAudioSession((session) => session.audioData) ?? {};
  // The key on this component mounts it afresh for each episode, scrolled to the top. That gives
  // no scroll event of its own, so without this line a `false` left by the previous episode would
  // remain.
  useEffect(() => setPageScrollAtTop(true), [setPageScrollAtTop]);
  return (
    <ScrollView
      onScroll={({ nativeEvent }) => setPageScrollAtTop(nativeEvent.contentOffset.y <= 0)}
      scrollEventThrottle={FRAME_MS}
      showsVerticalScrollIndicator={false}
      style={[styles.scroll, isLow && styles.low]}
      contentContainerStyle={styles.texts}
    >
      <Typography type="subHeader1" appTheme={appTheme} textAlign="center" accessibilityRole="header">
        {title?.trim()}
      </Typography>
      <Typography type="body1" appTheme={appTheme} style={styleInOwnDirection(description)}>
        {description?.trim()}
      </Typography>
    </ScrollView>
  );
}

/**
 * The whole header is one button, not just the chevron. The chevron is placed absolutely, so the
 * words stay in the middle of the full width.
 */
function Header() {
  const t = useTranslate();
  const appTheme = useAppTheme();
  const { navbarHeight } = useTabletMetrics();
  const setPlayerMode = useAudioSession((session) => session.setPlayerMode);
  return (
    <SafeAreaView bottom="never" horizontal="never">
      <Touchable
        withoutFeedback
        onPress={() => setPlayerMode(PLAYER_MODE.MINI)}
        accessibilityLabel={t('a11y.player.minimize')}
        style={[styles.header, { height: navbarHeight }]}
        testID="AudioPlayer_Minimize"
      >
        <View style={styles.chevron}>
          <IconChevronThemed.Down appTheme={appTheme} />
        </View>
        <Typography type="body1" appTheme={appTheme}>
          {t('player.audio.listening')}
        </Typography>
      </Touchable>
    </SafeAreaView>
  );
}

function Controls({ isLoading, isLastEpisode, onReplay, ...transport }: Omit<Props, 'setPageScrollAtTop'>) {
  const t = useTranslate();
  const appTheme = useAppTheme();
  // The order matters: loading goes before replay, so a last episode that is still loading can't
  // be replayed yet.
  if (isLoading) return <IconLoadingThemed size={GLYPH} appTheme={appTheme} />;
  // When this gives way to loading or replay, the transport is unmounted, and its cleanup lets go
  // of the seek bar.
  if (!isLastEpisode) return <Transport {...transport} />;
  return (
    <Touchable onPress={onReplay} accessibilityLabel={t('a11y.player.replay')} testID="AudioPlayer_ReplayButton">
      <IconReplayThemed size={GLYPH} appTheme={appTheme} />
    </Touchable>
  );
}

/**
 * What `Controls` has used up itself is left out; the remaining props are passed on as they are.
 */
type TransportProps = Omit<Props, 'setPageScrollAtTop' | 'isLoading' | 'isLastEpisode' | 'onReplay'>;

/** Alone drawn anew with each position. */
function Transport({ setSeeking, onSeekTo, onTimePickStart, ...buttons }: TransportProps) {
  const appTheme = useAppTheme();
  const isPaused = useAudioSession((session) => !session.isPlayingLocal);
  // The length may be unknown. As 0 it gives a duration of 0 and a progress of 0, never NaN.
  const { positionMsLocal, durationMs = 0 } = useAudioPlayerProgress();
  // The session counts in milliseconds, the controls and `onSeekTo` in seconds: 360,000 ms becomes
  // 360, and letting go of the thumb at 0.5 seeks to 180.
  const duration = durationMs / 1000;
  // Kept between 0 and 1, since a reported position may run slightly past the length: 361,000 of
  // 360,000 ms still counts as 1.
  const progress = durationMs ? Math.min(1, Math.max(0, positionMsLocal / durationMs)) : 0;
  // The episode may end, and the seek bar go, under the finger that holds the thumb.
  useEffect(() => () => setSeeking(false), [setSeeking]);
  // It comes where a row was pressed: the second tap of a double tap would cost the listener their place.
  const canSeek = useIsNoticed(true);
  return (
    <View style={styles.transport}>
      <ControlsBottom
        duration={duration}
        progress={progress}
        canSeek={canSeek}
        appTheme={appTheme}
        onTimePickStart={() => {
          setSeeking(true);
          onTimePickStart();
        }}
        onTimePickFinish={(fraction) => {
          setSeeking(false);
          onSeekTo(duration * fraction);
        }}
      />
      <ControlsMiddle
        duration={duration}
        progress={progress}
        isPaused={isPaused}
        isPortrait
        themed
        appTheme={appTheme}
        onPressPlayPause={buttons.onPlayPause}
        onPressSkipBackward={buttons.onSkipBackward}
        onPressSkipForward={buttons.onSkipForward}
      />
      <View style={styles.speed}>
        <AudioPlayerControlPlaybackButton withLabel themed />
      </View>
    </View>
  );
}

/**
 * Width and height alike, so the cover is square whatever the width of the page.
 */
const COVER = 160;
/** On a device held sideways the buttons take the room. */
const LOWEST_WITH_COVER = 480;
const TEXT_WIDTH = 600; // beyond this a line of a tablet is hard to follow

/**
 * `pan-y` lets a browser scroll the texts although the player around them sets `touchAction` to
 * none. The texts take the height that is left, while the controls keep at least 200, so a lone
 * loading or replay sign doesn't make the texts jump.
 */
const styles = StyleSheet.create({
  header: { alignItems: 'center', justifyContent: 'center' },
  chevron: { position: 'absolute', start: 0, top: 0, bottom: 0, justifyContent: 'center' },
  cover: { width: COVER, height: COVER, alignSelf: 'center' },
  scroll: { flex: 1, marginVertical: GUTTER_HORIZONTAL, touchAction: 'pan-y' } as ViewStyle,
  low: { marginVertical: GUTTER_VERTICAL_SMALL },
  texts: { width: '100%', maxWidth: TEXT_WIDTH, alignSelf: 'center', gap: GUTTER_VERTICAL_SMALL },
  controls: { minHeight: 200, marginBottom: GUTTER_VERTICAL_SMALL },
  box: {
    width: '100%',
    maxWidth: APP_WIDTH,
    minHeight: 200,
    alignSelf: 'center',
    alignItems: 'center',
    justifyContent: 'center',
  },
  transport: { alignSelf: 'stretch', gap: GUTTER_VERTICAL_SMALL },
  speed: { flexDirection: 'row', justifyContent: 'center' },
});
