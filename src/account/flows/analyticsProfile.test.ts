import { beforeEach, expect, it, vi } from 'vitest';
import { usePodcastInfoStore, useVideosProgressStore } from '@/account/stores/progress';
import { useUserSettingsStore } from '@/account/stores/settings';
import { useUserStore } from '@/account/stores/user';
import { Analytics } from '@/analytics/Analytics';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { syncAnalyticsProfile, syncAnalyticsProfileOnWatch } from './analyticsProfile';

const setUserProperties = vi.spyOn(Analytics, 'setUserProperties').mockResolvedValue();
const setUserId = vi.spyOn(Analytics, 'setUserId').mockResolvedValue();
const setUserInfo = vi.spyOn(ErrorTracker, 'setUserInfo').mockReturnValue();
const sent = () => setUserProperties.mock.lastCall?.[0];

beforeEach(() => {
  useUserStore.setState(useUserStore.getInitialState(), true);
  vi.clearAllMocks();
});

it('counts what an anonymous user does, and identifies nobody', async () => {
  useUserStore.setState({ historyList: ['12', '12', '7'], likedList: ['1'] });
  useVideosProgressStore.getState().videoProgressSet('12', 0.5);
  useVideosProgressStore.getState().videoProgressSet('7', 1);
  usePodcastInfoStore.getState().historySet('e');
  usePodcastInfoStore.getState().progressSet('e', 0.2);
  useUserSettingsStore.setState({ preferredSubtitleLanguage: '' });
  await syncAnalyticsProfile();
  expect(sent()).toMatchObject({
    auth_state: 'logged_out',
    subtitle_language: 'not_set',
    talk_history_count: 3,
    keep_watching_count: 1,
    podcast_history_count: 1,
    keep_listening_count: 1,
    liked_list_count: 1,
  });
  expect(sent()).not.toHaveProperty('user_id');
  expect(setUserId).not.toHaveBeenCalled();
});

it('identifies a signed-in user by the profile, whose names may be missing', async () => {
  const profile = { id: 5, userVykIdInt: 9, email: 'ada@vyk.example', first_name: 'Ada', last_name: null as never };
  useUserStore.setState({ isAuthenticated: true, profile });
  await syncAnalyticsProfile({ type: 'HANDLE_TOPIC' });
  expect(sent()).toMatchObject({ user_id: '5', $name: 'Ada', vyk_member: false, vyk_recommends_user: false });
  expect(setUserId).toHaveBeenCalledWith('5');
  expect(setUserInfo).toHaveBeenCalledWith({ userVykId: '5', email: 'ada@vyk.example', name: 'Ada' });
});

it('runs while it is current, and for watched talks only', async () => {
  await syncAnalyticsProfile(() => false);
  await syncAnalyticsProfileOnWatch({ type: 'HANDLE_ENGAGEMENT', id: '1', action: 'like' });
  expect(setUserProperties).not.toHaveBeenCalled();
  await syncAnalyticsProfileOnWatch({ type: 'HANDLE_ENGAGEMENT', id: '1', action: 'watch' });
  expect(setUserProperties).toHaveBeenCalledOnce();
});
