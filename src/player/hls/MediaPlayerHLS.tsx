import { useCallback, useDeferredValue } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useStore } from 'zustand';
import { useUserSettingsStore } from '@/account/stores/settings';
import { useRuntimeStore } from '@/core/stores/runtimeStore';
import { useObservable } from '@/platform/useObservable';
import { VideoView } from '@/platform/videoView';
import type { VideoViewHandle } from '@/platform/videoView/types';
import { fillParent } from '@/ui/fillParent';
import { useIsLasting } from '@/ui/useIsLasting';
import { BackgroundControls } from '../BackgroundControls';
import { VocariFeatureTooltip } from '../dubbing/VocariFeatureTooltip';
import { useFullscreenTransition } from '../fullscreenTransition';
import { PLAYER_MODE } from '../playerMode';
import { shouldAutoEnterPictureInPicture } from '../rules';
import type { VideoSession } from '../session/types';
import { SubtitleOverlay } from '../subtitles/SubtitleOverlay';
import { openTranscript } from '../transcript/openTranscript';
import { pick, useVideoPlayerProgress, useVideoSession } from '../videoPlayerContext';
import WatchNext from '../WatchNext';
import { closeSoon, isOfferAtRest, playNext, takeEnd, takeQueueAdvance } from './endOfTalk';
import { takeFailure } from './failure';
import { LanguageSwitchCover, LoadingCover, Spinner } from './LoadingCover';
import { takeBuffering, takeLoad, takeLoadStart, takeReady, takeTextTracks } from './loading';
import { useMuxOptions } from './muxOptions';
import { PlaybackControls } from './PlaybackControls';
import type { Playback } from './playback';
import { takeReport } from './progress';
import { takeHeadphonesOut } from './recovery';
import { confirmSeek, seekBy } from './seeking';
import { describePresent } from './sources';
import { usePlayback, useViewCount } from './usePlayback';
import { useTextTracks } from './useTextTracks';

/** From the end of loading to a picture that moves. The controls take longer to draw, and would hold it up. */
const FIRST_PICTURE_MS = 100;

/** Plays a talk's stream, or the copy on the device, and keeps the session up to date with it. */
export function MediaPlayerHLS({ session }: { readonly session: VideoSession }) {
  const playback = usePlayback(session);
  const { isBuffering, isReloading, playbackReady, showWatchNext, reloadKey } = useStore(playback.shown);
  const { source, sourceUrl, videoData, playerMode, isPlayingLocal, hasGivenUp, playbackSpeed, isSwitchingLanguage } =
    useVideoSession(
      pick(
        'source',
        'sourceUrl',
        'videoData',
        'playerMode',
        'isPlayingLocal',
        'hasGivenUp',
        'playbackSpeed',
        'isSwitchingLanguage',
      ),
    );
  const { keepFullscreenWrapper, showFullscreenOverlay, fullscreenOverlayStyle } = useFullscreenTransition(playerMode);
  const keepView = useCallback(
    (view: VideoViewHandle | null) => {
      session.view = view;
    },
    [session],
  );
  const viewCount = useViewCount(playback, source);
  const muxOptions = useMuxOptions(session);
  const { selectedTextTrack, overlayUri } = useTextTracks(playback);
  const localTextTracks = useVideoSession((ui) => ui.localTextTracks);
  const inBackground = useRuntimeStore(({ appState }) => appState === 'background');
  const presentSource = describePresent({ source, sourceUrl, videoData, localTextTracks });
  const hasControls = playerMode !== PLAYER_MODE.MINI && !isBuffering && !showWatchNext;
  const isMoving = useIsLasting(!isBuffering, FIRST_PICTURE_MS);
  const areControlsDue = useDeferredValue(hasControls && isMoving);

  return (
    <View style={keepFullscreenWrapper ? styles.fullscreen : styles.inFrame}>
      {presentSource && (
        <VideoView
          // Another language of the same talk goes into the running view; another talk gets a new one.
          key={`${reloadKey} ${viewCount}`}
          ref={keepView}
          source={presentSource}
          paused={!isPlayingLocal || isSwitchingLanguage}
          muted={isBuffering || isSwitchingLanguage}
          rate={playbackSpeed || 1}
          selectedTextTrack={selectedTextTrack}
          pictureInPictureOnLeave={shouldAutoEnterPictureInPicture({ isPlaying: isPlayingLocal })}
          muxOptions={muxOptions}
          style={fillParent}
          testID="Player_HlsVideo"
          onLoadStart={() => takeLoadStart(playback)}
          onBuffer={(isWaiting) => takeBuffering(playback, isWaiting)}
          onLoad={(load) => takeLoad(playback, load)}
          onReadyForDisplay={() => takeReady(playback)}
          onProgress={(report) => takeReport(playback, report)}
          onSeek={(timeSec) => confirmSeek(playback, timeSec * 1000)}
          onEnd={() => takeEnd(playback)}
          onQueueAdvanced={(advance) => takeQueueAdvance(playback, advance)}
          onTextTracks={(tracks) => takeTextTracks(playback, tracks)}
          onError={(error) => takeFailure(playback, error)}
          onDevicePlayPause={(isPlaying) => session.ui.getState().setIsPlayingLocal(isPlaying)}
          onHeadphonesOut={() => takeHeadphonesOut(playback)}
        />
      )}
      {playerMode !== PLAYER_MODE.MINI && (
        <SubtitleOverlay
          currentTimeMsRef={playback.rawTimeMs}
          uri={overlayUri}
          isPaused={!isPlayingLocal || isSwitchingLanguage}
          rate={playbackSpeed || 1}
          isActive={!inBackground}
        />
      )}
      {hasGivenUp && !playbackReady && <LoadingCover thumbnailUrl={videoData?.thumbnailUrl} isAtRest />}
      {isReloading && !isSwitchingLanguage && <Spinner />}
      {hasControls && areControlsDue && <PlaybackControls playback={playback} playbackReady={playbackReady} />}
      <TalkBackgroundControls playback={playback} />
      {showWatchNext && <NextTalkOffer playback={playback} isHidden={playerMode === PLAYER_MODE.MINI} />}
      <VocariFeatureTooltip playbackReady={playbackReady} pillCovered={showWatchNext} />
      {isBuffering && <LoadingCover thumbnailUrl={videoData?.thumbnailUrl} />}
      {showFullscreenOverlay && <Animated.View style={[styles.flash, fullscreenOverlayStyle]} pointerEvents="none" />}
      {isSwitchingLanguage && <LanguageSwitchCover />}
    </View>
  );
}

/** In the bar the last picture stays until the next talk begins. */
function NextTalkOffer({ playback, isHidden }: { readonly playback: Playback; readonly isHidden: boolean }) {
  const autoplay = useUserSettingsStore((settings) => settings.autoplay);
  const thumbnailUrl = useVideoSession(
    ({ nextVideoData, videoData }) => nextVideoData?.thumbnailUrl || videoData?.thumbnailUrl,
  );
  const hasNext = useVideoSession(({ nextVideoData }) => Boolean(nextVideoData));
  const readTalk = useObservable(openTranscript);
  // The next talk would take the page, and the transcript with it. Only for whoever is there: out of sight it begins.
  const isWaiting = useVideoSession((ui) => isOfferAtRest(ui) || readTalk === String(ui.videoData?.videoId));
  if (!hasNext) return null;
  return (
    <View style={[fillParent, isHidden && styles.hidden]} aria-hidden={isHidden}>
      <WatchNext
        autoPlayNext={autoplay}
        isWaiting={isWaiting}
        thumbnailUrl={thumbnailUrl}
        onPressPlayNext={() => playNext(playback)}
        onAutoPlayNext={() => playNext(playback)}
        onPressCancel={() => closeSoon(playback)}
      />
    </View>
  );
}

/** Apart from the player, which the passing seconds would draw anew. */
function TalkBackgroundControls({ playback }: { readonly playback: Playback }) {
  const { source, isPlayingLocal, hasGivenUp, togglePlaying, videoData } = useVideoSession(
    pick('source', 'isPlayingLocal', 'hasGivenUp', 'togglePlaying', 'videoData'),
  );
  const isPlaying = isPlayingLocal && !hasGivenUp;
  return (
    <BackgroundControls
      source={source}
      isPlaying={isPlaying}
      videoData={videoData}
      {...useVideoPlayerProgress()}
      onPlay={() => !isPlaying && togglePlaying()}
      onPause={() => isPlaying && togglePlaying()}
      onSeekBy={(seconds) => seekBy(playback, seconds)}
    />
  );
}

const styles = StyleSheet.create({
  inFrame: { flex: 1, backgroundColor: 'black' },
  fullscreen: { ...fillParent, zIndex: 1000, backgroundColor: 'black', alignItems: 'center', justifyContent: 'center' },
  hidden: { opacity: 0 },
  flash: { ...fillParent, zIndex: 1002, backgroundColor: 'black' },
});
