import { type NavigationProp, type RouteProp, useIsFocused, useNavigation, useRoute } from '@react-navigation/native';
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { type ScrollView, StyleSheet, View } from 'react-native';
import { useDownloadStore } from '@/account/stores/downloads';
import { useUserSettingsStore } from '@/account/stores/settings';
import type { VideoScreenParams } from '@/core/navigation/routes';
import { useRuntimeStore } from '@/core/stores/runtimeStore';
import { useDatabase } from '@/data/queries/useDatabaseQuery';
import { hostingPage } from '@/platform/hostingPage';
import { PLAYER_MODE } from '@/player/playerMode';
import { TranscriptDrawer, type TranscriptDrawerHandle } from '@/player/transcript/TranscriptDrawer';
import { useSnapPoints } from '@/player/transcript/useSnapPoints';
import { useHasTranscript } from '@/player/transcript/useTranscriptText';
import { VideoScreenPlayButton } from '@/player/VideoScreenPlayButton';
import { isInBar, pick, useVideoSession } from '@/player/videoPlayerContext';
import { useHasSubtitles } from '@/talks/queries';
import { type TranslatedTalkProps, withTranslatedVideoFromRouteOrProp } from '@/talks/wrappers';
import { decodeHtmlEntities } from '@/ui/decodeHtmlEntities';
import { SeparateParts } from '@/ui/ErrorBoundary';
import { GatheringOverlay } from '@/ui/GatheringOverlay';
import { GUTTER_VERTICAL } from '@/ui/metrics';
import { ScreenTemplate } from '@/ui/ScreenTemplate';
import { useTabletMetrics } from '@/ui/tablet';
import { useIsLasting } from '@/ui/useIsLasting';
import { resolveIsPlayingAs, resolveStartPlaying, shouldRenderTranscriptDrawer } from './handOver';
import { EngagementAndTranscriptButton } from './sections/EngagementAndTranscriptButton';
import { RelatedVideos } from './sections/RelatedVideos';
import { TitleAndSpeakers } from './sections/TitleAndSpeakers';
import { VideoDetails } from './sections/VideoDetails';
import { TalkNotFound } from './TalkNotFound';
import { useHeldStart } from './useHeldStart';
import { useLastShown } from './useLastShown';
import { usePlayerHandOver } from './usePlayerHandOver';
import { usePageview, useScreenViewReport, useTalkAsTold } from './useTalkReports';
import { useVideoState } from './useVideoState';

type TalkRoute = RouteProp<{ VideoScreen: VideoScreenParams }, 'VideoScreen'>;

interface Props extends TranslatedTalkProps {
  /** A picture that the caller already shows. */
  readonly videoThumbUrl?: string;
}

const COVER_AFTER_MS = 150; // the device itself reads a talk in far less
const TURN_MS = 500; // until somebody has seen that the page shows another talk
const BOUNCE_FROM = 100; // above, a pull would tear the page from its player

/** The page of one talk. It stays the same page when the user goes on to a related talk. */
export const VideoScreen = withTranslatedVideoFromRouteOrProp(function TalkPage(props: Props) {
  const { videoThumbUrl } = props;
  const { id, keepPlaying, startPlaying: routeStartPlaying } = useRoute<TalkRoute>().params;
  const read = useMemo(
    () => (props.video ? { video: props.video, translation: props.translation } : undefined),
    [props.video, props.translation],
  );
  // A link from outside is faster than the database: before that is open, no talk is known to be missing.
  const isReading = useDatabase() === null || props.isFetching;
  const { source, playlist, currentIndex, playerMode } = useVideoSession(
    pick('source', 'playlist', 'currentIndex', 'playerMode'),
  );
  const isPlayingAs = resolveIsPlayingAs(playlist, currentIndex, id, Boolean(source));
  // The catalogue may withdraw a talk while it plays.
  const { video, translation } = useLastShown(read, isReading || isPlayingAs !== undefined) ?? {};
  const isWaiting = useIsLasting(!read && isReading, COVER_AFTER_MS);
  const isMissing = useIsLasting(!read && !isReading, COVER_AFTER_MS);

  const autoplay = useUserSettingsStore((settings) => settings.autoplay);
  const isConnected = useRuntimeStore((state) => state.isConnected);
  const localImage = useDownloadStore(({ downloads }) => downloads[String(video?.id)]?.imageUrlLocal);
  const isBarShown = useVideoSession(isInBar);
  const { miniPlayerBarHeight } = useTabletMetrics();
  const talkState = useVideoState();
  const hasTranscript = useHasTranscript(video?.id);
  // Read together with the talk, so that the page has the right height from its first moment.
  const hasSubtitles = useHasSubtitles(id);
  const transcript = useRef<TranscriptDrawerHandle>(null);
  const transcriptHeights = useSnapPoints();

  const hasYoutube = Boolean(video?.youtubeIdentifier);
  const startPlaying = resolveStartPlaying({ keepPlaying, routeStartPlaying, hasYoutube, autoplay });
  const isStarting = useHeldStart(startPlaying, !keepPlaying && routeStartPlaying === true);
  usePlayerHandOver({ talkId: String(id), isYoutube: hasYoutube });
  const told = useTalkAsTold(video);
  useScreenViewReport(told, talkState, startPlaying);
  usePageview(told, isConnected);
  const { page, isTurning, turnTo } = useTurnToTalk(video?.id);
  const [isBouncing, setIsBouncing] = useState(false);
  useTitleOfPage(translation?.title || video?.title);

  if (!video) return isMissing ? <TalkNotFound /> : <GatheringOverlay isGathering={isWaiting} />;
  const isMini = playerMode === PLAYER_MODE.MINI;
  const hasRoomForTranscript =
    transcriptHeights.length > 0 && shouldRenderTranscriptDrawer({ mode: playerMode, hasActiveSource: isBarShown });
  return (
    <>
      <ScreenTemplate.Scroll
        background
        ref={page}
        bounces={isBouncing}
        pointerEvents={isTurning ? 'none' : 'auto'}
        onScroll={({ nativeEvent }) => setIsBouncing(nativeEvent.contentOffset.y > BOUNCE_FROM)}
        persistScrollPositionFromBottom={2 * GUTTER_VERTICAL + (isMini ? miniPlayerBarHeight : 0)}
        testID="VideoScreen"
      >
        <VideoScreenPlayButton
          item={video}
          imageUrl={localImage || videoThumbUrl}
          isPlayingAs={resolveIsPlayingAs(playlist, currentIndex, video.id, Boolean(source))}
          startPlaying={isStarting}
        />
        <View style={styles.sections}>
          <SeparateParts>
            <TitleAndSpeakers video={video} translation={translation} showInfoMsg />
            <EngagementAndTranscriptButton
              video={video}
              isConnected={isConnected}
              hasTranscript={hasTranscript}
              mayHaveTranscript={hasTranscript ?? hasSubtitles}
              canReadTranscript={hasRoomForTranscript}
              bottomSheetRef={transcript}
            />
            {/* Each talk begins with its details closed and its ribbon at the first card. */}
            <VideoDetails key={`details ${video.id}`} video={video} translation={translation} />
            <RelatedVideos
              key={`related ${video.id}`}
              video={video}
              isRecommended={talkState.isRecommended}
              recommendationToken={talkState.recommendationToken}
              preferredSubtitleLanguage={talkState.preferredSubtitleLanguage}
              sourceContext={talkState.sourceContext}
              onChangeVideo={turnTo}
            />
          </SeparateParts>
        </View>
      </ScreenTemplate.Scroll>
      {hasTranscript && hasRoomForTranscript && <TranscriptDrawer key={video.id} ref={transcript} video={video} />}
      <GatheringOverlay isGathering={isWaiting} />
    </>
  );
});

/** A browser's tab names the talk whose page is in front. */
function useTitleOfPage(title: string | undefined): void {
  const isFocused = useIsFocused();
  useEffect(() => {
    if (!isFocused || !title) return;
    hostingPage.setTitle(decodeHtmlEntities(title));
    return () => hostingPage.setTitle();
  }, [isFocused, title]);
}

/** Turns the page to another talk, from its top; the talk that plays goes on in the bar. */
function useTurnToTalk(shownId: string | undefined) {
  const navigation = useNavigation<NavigationProp<Record<string, Partial<VideoScreenParams>>>>();
  const page = useRef<ScrollView & View>(null);
  // The second tap of a double tap would press whatever the new talk has at that place. So would a finger on its way to
  // "Like" when the next talk takes the page by itself.
  const [isTurning, setTurning] = useState(false);
  const [drawnId, setDrawnId] = useState(shownId);
  if (drawnId !== shownId) {
    setDrawnId(shownId);
    setTurning(drawnId !== undefined);
  }
  useEffect(() => {
    if (!isTurning) return;
    const timer = setTimeout(() => setTurning(false), TURN_MS);
    return () => clearTimeout(timer);
  }, [isTurning]);
  const turnTo = useCallback(
    (videoId: string) => {
      setTurning(true);
      navigation.setParams({ id: String(videoId), isNativeAutoAdvance: false, startPlaying: false });
      page.current?.scrollTo({ y: 0, animated: false });
    },
    [navigation],
  );
  return { page, isTurning, turnTo };
}

const styles = StyleSheet.create({ sections: { paddingVertical: 16, gap: 18 } });
