import { useEffect, useMemo, useRef } from 'react';
import { SailthruClient } from '@/account/sailthru';
import { useUserStore } from '@/account/stores/user';
import { Analytics } from '@/analytics/Analytics';
import type { VideoRecord } from '@/data/queries/videos';
import type { VideoState } from './useVideoState';

/** The same record for as long as it says the same: a sync may write a talk anew with another time and nothing else. */
export function useTalkAsTold(video: VideoRecord | undefined): VideoRecord | undefined {
  const content = useMemo(() => video && JSON.stringify({ ...video, createdAt: 0, updatedAt: 0 }), [video]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: what it says decides, not the record.
  return useMemo(() => video, [content]);
}

/** Tells analytics of every talk that a page shows, once for each of its records. */
export function useScreenViewReport(video: VideoRecord | undefined, state: VideoState, startPlaying: boolean): void {
  const reported = useRef<VideoRecord>(undefined);
  useEffect(() => {
    if (!video || video === reported.current) return;
    reported.current = video;
    void Analytics.logEvent('talk_screen_view', {
      talk_id: video.id,
      slug: video.slug,
      recommendation_id: state.recommendationToken,
      source_context: state.sourceContext,
      search_string: state.searchKeywords,
      is_recommendation: state.isRecommended,
      start_playing: startPlaying,
      subtitle_language: state.preferredSubtitleLanguage || 'off',
    });
  });
}

/** Lets the marketing service know which talks the user looks at, as far as there is a network. */
export function usePageview(video: VideoRecord | undefined, isConnected: boolean | undefined): void {
  useEffect(() => {
    if (video && isConnected) void recordPageview(video.slug);
  }, [video, isConnected]);
}

/** It may have missed the sign-in: then it is told who the user is, and once more what they look at. */
async function recordPageview(slug: string): Promise<void> {
  if (await SailthruClient.setPageview(slug)) return;
  const { email } = useUserStore.getState();
  if (!email) return;
  await SailthruClient.setUserEmail(email);
  await SailthruClient.setPageview(slug);
}
