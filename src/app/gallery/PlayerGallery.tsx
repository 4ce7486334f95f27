// The controls of both players on a talk that only pretends to play: /app?gallery=player
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';
import type { VideoRecord } from '@/data/queries/videos';
import { useObservable } from '@/platform/useObservable';
import { MediaPlayerAdapterHLSControlsPlayback } from '@/player/controls/ControlsOverlay';
import { MiniBar, MiniProgressLine } from '@/player/MiniBar';
import type { PlayerMode } from '@/player/playerMode';
import { createVideoSession } from '@/player/session/createVideoSession';
import { ControlsBottom } from '@/player/transport/ControlsBottom';
import { ControlsMiddle } from '@/player/transport/ControlsMiddle';
import { VideoPlayerProgressContext, VideoPlayerUIContext } from '@/player/videoPlayerContext';
import { colors } from '@/ui/colors';
import { ScreenTemplate } from '@/ui/ScreenTemplate';
import { GallerySwitches } from './GallerySwitches';
import { galleryTheme } from './galleryTheme';
import { Section, State } from './Section';
import { Talks } from './Talks';

/**
 * In seconds: 1 h 2 min 5 s, long enough for the time to need an hours part.
 */
const DURATION_SEC = 3_725;
const nothing = () => {};

/**
 * The theme comes from the gallery's own source, so the switches and the players below follow the
 * same value. With an empty catalogue nothing is drawn under the switches.
 */
export function PlayerGallery() {
  const theme = useObservable(galleryTheme);
  // Undefined leaves the column at the full width that `styles.column` gives it.
  const [width, setWidth] = useState<number>();
  return (
    <ScreenTemplate background testID="Gallery">
      <ScreenTemplate.Scroll forceSafeArea testID="Gallery_Scroll">
        <View style={[styles.column, width !== undefined && { width }]}>
          <GallerySwitches theme={theme} onTheme={galleryTheme.set} width={width} onWidth={setWidth} />
          <Talks>{(talks) => talks[0] && <Players talk={talks[0]} />}</Talks>
        </View>
      </ScreenTemplate.Scroll>
    </ScreenTemplate>
  );
}

/**
 * Builds a session and fills its two stores by hand, so the controls find a title and a position
 * although no media is loaded.
 */
function pretendToPlay(talk: VideoRecord) {
  const session = createVideoSession();
  session.ui.setState({
    playerMode: 'mini',
    videoData: { mediaType: 'video', videoId: Number(talk.id), title: talk.title },
  });
  // With a duration of 1 the position is also the fraction played, here 60 %. The controls below
  // take it as `progress` without converting it.
  session.progress.setState({ positionMsLocal: 0.6, durationMs: 1 });
  return session;
}

function Players({ talk }: { readonly talk: VideoRecord }) {
  const appTheme = useObservable(galleryTheme);
  // The initialiser runs once per mount, so a redraw keeps the session with its position and play
  // state. A different `talk` passed later would not change it.
  const [session] = useState(() => pretendToPlay(talk));
  const isPaused = !useStore(session.ui, (ui) => ui.isPlayingLocal);
  const progress = useStore(session.progress, (time) => time.positionMsLocal);
  // Read without subscribing, since only the setter is needed.
  const setProgress = session.progress.getState().setPositionMsLocal;

  // Turns seconds into a fraction of the duration and keeps the result between 0 and 1. Ten
  // seconds are 10 / 3725, about 0.0027, so a skip forward from 0.6 ends near 0.6027, and a skip
  // back from 0 stays at 0.
  const skip = (seconds: number) => () => setProgress(Math.min(Math.max(progress + seconds / DURATION_SEC, 0), 1));
  // Spread into each set of controls below, so pausing or seeking in one shows in all that take
  // these props.
  const transport = {
    isPaused,
    progress,
    duration: DURATION_SEC,
    // `isPaused` is the opposite of the present play state, so passing it on toggles: paused gives
    // true and starts the pretended playback.
    onPressPlayPause: () => session.ui.getState().setIsPlayingLocal(isPaused),
    onPressSkipBackward: skip(-10),
    onPressSkipForward: skip(10),
    onTimePickStart: nothing,
    onTimePickFinish: setProgress,
  };
  // Draws the same controls for either mode; anything but 'full' counts as portrait.
  const overlay = (playerMode: PlayerMode) => (
    <View style={styles.picture}>
      <MediaPlayerAdapterHLSControlsPlayback
        {...transport}
        media={{ title: talk.title, speakers: talk.speakerName ?? '' }}
        playerMode={playerMode}
        isPortrait={playerMode !== 'full'}
        playbackReady
        onPressPlaybackSpeed={nothing}
        onPressSubtitles={nothing}
        onPressMaximize={nothing}
        onPressMinimize={nothing}
      />
    </View>
  );
  // The mini bar and its progress line get no props, so the session's stores are provided by
  // context above them.
  return (
    <VideoPlayerUIContext.Provider value={session.ui}>
      <VideoPlayerProgressContext.Provider value={session.progress}>
        <Section title="Player">
          <State title="over the picture of a page">{overlay('normal')}</State>
          <State title="in full screen">{overlay('full')}</State>
          <State title="above the tabs">
            <MiniProgressLine />
            <View style={styles.bar}>
              <MiniBar />
            </View>
          </State>
          <State title="themed; before anything has played">
            <ControlsBottom {...transport} appTheme={appTheme} />
            <ControlsMiddle {...transport} isPortrait themed appTheme={appTheme} />
            <ControlsMiddle {...transport} progress={0} isPortrait themed appTheme={appTheme} />
          </State>
        </Section>
      </VideoPlayerProgressContext.Provider>
    </VideoPlayerUIContext.Provider>
  );
}

const styles = StyleSheet.create({
  column: { alignSelf: 'center', width: '100%' },
  picture: { aspectRatio: 16 / 9, backgroundColor: colors.black4 },
  bar: { height: 67.5 },
});
