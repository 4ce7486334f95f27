/*
 * Gathers one options object for a component out of three places: the player's state, the progress
 * store of the session that is passed in, and the user's profile. The values read there are the
 * memo's dependencies, so the object keeps its identity until one of them changes. A value newly
 * read inside the memo must join that list, or the statistics go on with the old one.
 */
import { useMemo } from 'react';
import { useStore } from 'zustand';
import { useUserStore } from '@/account/stores/user';
import { facts } from '@/platform/facts';
import type { MuxOptions } from '@/platform/videoView/types';
import { playingUri } from '../session/dubbedAudio';
import type { VideoSession } from '../session/types';
import { SUBTITLES_OFF } from '../subtitles/subtitleEntry';
import { pick, useVideoSession } from '../videoPlayerContext';

const APPLICATION = 'VYKrn';

/** What the video statistics are told of the app, the device, the talk and its viewer. */
export function useMuxOptions({ progress }: VideoSession): MuxOptions {
  const { isPlayingLocal, selectedSubtitle, videoData, source, sourceUrl } = useVideoSession(
    pick('isPlayingLocal', 'selectedSubtitle', 'videoData', 'source', 'sourceUrl'),
  );
  // Only the length is selected. The same store is told the position again and again during play,
  // and selecting that would render the component each time.
  const durationMs = useStore(progress, (time) => time.durationMs);
  const userId = useUserStore(({ profile }) => profile?.id);
  return useMemo(() => {
    // Video 42 is told as '42'. Without an id the source address stands in, also for a missing
    // title, and with neither both become empty strings.
    const talk = videoData?.videoId === undefined ? source : String(videoData.videoId);
    return {
      application_name: APPLICATION,
      application_version: VERSION_STR,
      disableCookies: true,
      data: {
        player_software_name: 'VYKrn : MediaPlayer : MediaPlayerAdapterHLSPlayer',
        player_software_version: VERSION_STR,
        video_stream_type: 'on-demand',
        video_cdn: 'Fastly',
        video_source_mime_type: 'HLS',
        viewer_application_name: APPLICATION,
        viewer_application_version: VERSION_STR,
        viewer_device_category: facts.facts.isTablet ? 'tablet' : 'phone',
        viewer_os_family: 'Android',
        viewer_os_version: facts.facts.osVersion,
        player_is_paused: !isPlayingLocal,
        player_language_code: selectedSubtitle && selectedSubtitle !== SUBTITLES_OFF ? selectedSubtitle : 'en',
        video_id: talk ?? '',
        video_title: videoData?.title || talk || '',
        video_duration: durationMs === undefined ? undefined : durationMs / 1000,
        video_poster_url: videoData?.thumbnailUrl ?? '',
        video_source_url: playingUri({ source, sourceUrl }) ?? '',
        viewer_user_id: userId ? String(userId) : 'anonymous',
      },
    };
  }, [isPlayingLocal, selectedSubtitle, videoData, source, sourceUrl, durationMs, userId]);
}
