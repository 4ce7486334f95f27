import { useDownloadStore } from '@/account/stores/downloads';
import { type ProgressById, talkKey, usePodcastInfoStore, useVideosProgressStore } from '@/account/stores/progress';
import { useUserSettingsStore } from '@/account/stores/settings';
import { useUserStore } from '@/account/stores/user';
import { Analytics } from '@/analytics/Analytics';
import { guarded } from '@/analytics/guarded';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { notificationsClient } from '@/core/notificationsClient';
import type { EngagementEvent, UserProfile } from '@/core/userTypes';

/**
 * How many different ones were begun and not finished. Counted up to the very end, like Keep Watching and Keep Listening
 * show them, although what is nearly over begins anew (`FINISHED` in `player/rules.ts`).
 */
function countBegun(ids: readonly string[], progress: ProgressById): number {
  const isBegun = (fraction = 0) => fraction > 0 && fraction < 1;
  return [...new Set(ids)].filter((id) => isBegun(progress[id])).length;
}

const userIdOf = ({ id, userVykIdInt, userVykId }: UserProfile): string =>
  String(id || userVykIdInt || userVykId || '');

function readProperties(): Readonly<Record<string, unknown>> {
  const user = useUserStore.getState();
  const settings = useUserSettingsStore.getState();
  const podcasts = usePodcastInfoStore.getState();
  return {
    light_mode: settings.appTheme === 'light',
    cellular_downloads: settings.cellularDownloads ? 'on' : 'off',
    video_resolution: settings.videoResolution,
    subtitle_language: settings.preferredSubtitleLanguage || 'not_set',
    vyk_recommends_notification_setting: settings.notifications.newRecommendations,
    notification_frequency_preference: settings.notifications.allTalks,
    vyk_recommends_topics: user.topics,
    signed_in_state: user.isAuthenticated,
    auth_state: user.isAuthenticated ? 'logged_in' : 'logged_out',
    app_language: settings.appLocale,
    talk_history_count: user.historyList.length,
    keep_watching_count: countBegun(user.historyList.map(talkKey), useVideosProgressStore.getState().progress),
    podcast_history_count: podcasts.history.length,
    keep_listening_count: countBegun(
      podcasts.history.map(({ id }) => String(id)),
      podcasts.progress,
    ),
    saved_list_count: user.savedList.length,
    liked_list_count: user.likedList.length,
    downloaded_list_count: useDownloadStore.getState().downloadedList.length,
  };
}

function identify(userId: string, profile: UserProfile) {
  // The service sends null for what it doesn't know.
  const email = profile.email ?? '';
  const name = `${profile.first_name ?? ''} ${profile.last_name ?? ''}`.trim();
  notificationsClient.setUserId(userId);
  void Analytics.setUserId(userId);
  ErrorTracker.setUserInfo({ userVykId: userId, email, name });
  return {
    $email: email,
    $name: name,
    vyk_member: profile.is_vyk_supporter ?? false,
    user_id: userId,
    vyk_recommends_user: Boolean(profile.has_sailthru),
  };
}

/**
 * Sends all that analytics keeps of the user, read anew from the stores each time. Without a test of its own, a run
 * counts as current; listeners hand over their event instead. Never fails.
 */
export async function syncAnalyticsProfile(isCurrent?: unknown): Promise<void> {
  await guarded('syncAnalyticsProfile', async () => {
    if (typeof isCurrent === 'function' && !isCurrent()) return;
    const properties = readProperties();
    const { isAuthenticated, profile } = useUserStore.getState();
    const userId = isAuthenticated && profile ? userIdOf(profile) : '';
    await Analytics.setUserProperties(userId && profile ? { ...properties, ...identify(userId, profile) } : properties);
  });
}

/** A watched talk changes what is known of the user; other engagements don't. */
export async function syncAnalyticsProfileOnWatch({ action }: EngagementEvent): Promise<void> {
  if (action === 'watch') await syncAnalyticsProfile();
}
