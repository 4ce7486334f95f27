import { type RouteProp, useRoute } from '@react-navigation/native';
import { useUserSettingsStore } from '@/account/stores/settings';
import type { VideoScreenParams } from '@/core/navigation/routes';
import { useDatabaseQuery } from '@/data/queries/useDatabaseQuery';
import { findVideoById } from '@/data/queries/videos';
import { useDownloadStore } from '@/library/downloads/downloadStore';
import { VideoScreenPlayButton } from '@/player/VideoScreenPlayButton';
import { useVideoPlayerUI } from '@/player/videoPlayerContext';
import { ScreenTemplate } from '@/ui/ScreenTemplate';
import { resolveIsPlayingAs, resolveStartPlaying } from './handOver';
import { useHeldStart } from './useHeldStart';
import { usePlayerHandOver } from './usePlayerHandOver';

type TalkRoute = RouteProp<{ VideoScreen: VideoScreenParams }, 'VideoScreen'>;

/** The page of one talk. */
export function VideoScreen() {
  const { id, keepPlaying, startPlaying: routeStartPlaying } = useRoute<TalkRoute>().params;
  const { data: video } = useDatabaseQuery(['video', String(id)], (database) => findVideoById(database, id));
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
        imageUrl={localImage}
        isPlayingAs={resolveIsPlayingAs(playlist, currentIndex, video.id, Boolean(source))}
        startPlaying={isStarting}
      />
      {/* not built yet: title and speakers, likes and saves, details, related talks, the transcript. */}
    </ScreenTemplate.Scroll>
  );
}
