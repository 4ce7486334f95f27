import { type RouteProp, useRoute } from '@react-navigation/native';
import { useUserSettingsStore } from '@/account/stores/settings';
import type { VideoScreenParams } from '@/core/navigation/routes';
import { useDownloadStore } from '@/library/downloads/downloadStore';
import { VideoScreenPlayButton } from '@/player/VideoScreenPlayButton';
import { useVideoPlayerUI } from '@/player/videoPlayerContext';
import { ScreenTemplate } from '@/ui/ScreenTemplate';
import { resolveIsPlayingAs, resolveStartPlaying } from './handOver';
import { useHeldStart } from './useHeldStart';
import { usePlayerHandOver } from './usePlayerHandOver';
import { type TranslatedTalkProps, withTranslatedVideoFromRouteOrProp } from './wrappers';

type TalkRoute = RouteProp<{ VideoScreen: VideoScreenParams }, 'VideoScreen'>;

interface Props extends TranslatedTalkProps {
  /** A picture that the caller already shows. */
  readonly videoThumbUrl?: string;
}

/** The page of one talk. */
export const VideoScreen = withTranslatedVideoFromRouteOrProp(function TalkPage({ video, videoThumbUrl }: Props) {
  const { id, keepPlaying, startPlaying: routeStartPlaying } = useRoute<TalkRoute>().params;
  const autoplay = useUserSettingsStore((settings) => settings.autoplay);
  const localImage = useDownloadStore(({ downloads }) => downloads[String(id)]?.imageUrlLocal);
  const { source, playlist, currentIndex } = useVideoPlayerUI();

  const hasYoutube = Boolean(video?.youtubeIdentifier);
  const startPlaying = resolveStartPlaying({ keepPlaying, routeStartPlaying, hasYoutube, autoplay });
  const isStarting = useHeldStart(startPlaying, !keepPlaying && routeStartPlaying === true);
  usePlayerHandOver({ routeId: id, videoId: video?.id, isYoutube: hasYoutube });

  if (!video) return null;
  return (
    <ScreenTemplate.Scroll background testID="VideoScreen">
      <VideoScreenPlayButton
        item={video}
        imageUrl={localImage || videoThumbUrl}
        isPlayingAs={resolveIsPlayingAs(playlist, currentIndex, video.id, Boolean(source))}
        startPlaying={isStarting}
      />
      {/* not built yet: title and speakers, likes and saves, details, related talks, the transcript. */}
    </ScreenTemplate.Scroll>
  );
});
