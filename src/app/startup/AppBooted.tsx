/*
 * Draws nothing and ties work of the whole app to mounting: clearing the media player, watching
 * the session, evicting an old slice, carrying over the user and listening for engagements and
 * topics. The effects have empty dependency lists, so drawing again doesn't repeat them.
 */
import { memo, useEffect } from 'react';
import { handleEngagement } from '@/account/engagement/pendingEngagement';
import { syncAnalyticsProfile, syncAnalyticsProfileOnWatch } from '@/account/flows/analyticsProfile';
import { watchSession } from '@/account/flows/sessionEnd';
import { handleTopic, screenView } from '@/account/reports/engagementAnalytics';
import { evictLegacyPersistedSlice } from '@/account/stores/legacy';
import { registerEngagementListener, registerTopicListener } from '@/account/stores/user';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { toError } from '@/core/toError';
import { clearMediaPlayerOnAppMounted } from '@/player/controls/mediaPlayerStore';
import { waitForUserCarryOver } from './userCarryOver';

/** What each run of the app does once, beside its screens. */
export const AppBooted = memo(function AppBooted() {
  useEffect(() => {
    clearMediaPlayerOnAppMounted().catch((error) => ErrorTracker.logError(toError(error)));
  }, []);

  // watchSession is itself the effect, so what it returns is what React runs on unmount.
  useEffect(watchSession, []);

  useEffect(() => {
    void evictLegacyPersistedSlice('videos');
    void waitForUserCarryOver();
  }, []);

  useEffect(() => {
    // Told one after the other: the toast first, analytics last.
    const removers = [
      registerEngagementListener(handleEngagement),
      registerEngagementListener(screenView),
      registerEngagementListener(syncAnalyticsProfileOnWatch),
      registerTopicListener(handleTopic),
      registerTopicListener(syncAnalyticsProfile),
    ];
    return () => {
      // Taken off in the opposite order of registration, the topic listeners before those for
      // engagements.
      for (const remove of removers.reverse()) remove();
    };
  }, []);
  return null;
});
