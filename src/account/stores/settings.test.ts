/*
 * Checks the rules of the settings setters: which values they take, that the state is frozen, and
 * how they start the analytics refresh. The tests share one store that is never reset, so the
 * first relies on the defaults and must stay first.
 */
import { expect, it, vi } from 'vitest';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { useUserSettingsStore } from './settings';
import { setUserFlows } from './userFlows';

const logError = vi.spyOn(ErrorTracker, 'logError').mockReturnValue();
setUserFlows({ syncAnalyticsProfile: async () => {} });
const settings = () => useUserSettingsStore.getState();

it('refuses unknown values and keeps the other notification choices', () => {
  settings().appThemeSet('pink');
  settings().setVideoResolution('4K');
  settings().setNotificationsPersonalRecommendation(false, 5);
  const before = Date.now();
  // A timestamp of 0 counts as not given, so the time of the call is stored.
  settings().setNotificationsNewOnVyk('Weekly', 0);
  expect(settings()).toMatchObject({
    appTheme: 'dark',
    videoResolution: 'HD',
    notifications: { newRecommendations: false, newRecommendationsTimestamp: 5, allTalks: 'Weekly' },
  });
  expect(settings().notifications.allTalksTimestamp).toBeGreaterThanOrEqual(before);
});

it('can not be changed in place, at any depth', () => {
  // A state set from outside has to come out frozen too, with its nested objects.
  useUserSettingsStore.setState({ notifications: { ...settings().notifications, allTalks: 'Daily' } });
  expect(() => Object.assign(settings().notifications, { allTalks: 'Weekly' })).toThrow(TypeError);
  expect(() => Object.assign(settings(), { autoplay: false })).toThrow(TypeError);
});

it('refreshes analytics once at a time for each setter, and reports a failure', async () => {
  const syncAnalyticsProfile = vi.fn().mockRejectedValue(new Error('offline'));
  setUserFlows({ syncAnalyticsProfile });
  settings().autoplaySet(false);
  settings().autoplaySet(true);
  settings().cellularDownloadsSet(false);
  // Three calls make two runs, because the second autoplay call comes while the first run is
  // pending. Once that run has failed its setter is free again, which gives the third run below.
  expect(syncAnalyticsProfile).toHaveBeenCalledTimes(2);
  await vi.waitFor(() => expect(logError).toHaveBeenCalledTimes(2));
  const context = { sync: 'userSettingsAnalytics', setting: 'autoplaySet' };
  expect(logError).toHaveBeenCalledWith(expect.any(Error), { context });
  settings().autoplaySet(false);
  expect(syncAnalyticsProfile).toHaveBeenCalledTimes(3);
});
