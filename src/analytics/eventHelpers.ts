import { cleverTap } from '@/platform/cleverTap';
import { mixpanelDateConverter } from './dateConverter';
import { detached } from './guarded';
import { mixpanelPropertyFixer, type PropertySet, requireMixpanel } from './mixpanelSlot';

// The events with a fixed name and a helper of their own. Each fulfils at once and never fails.

type EventHelper = (properties?: PropertySet) => Promise<void>;
/** `video_post_date` may be whatever names a time; it is sent as ISO text. */
type DatedEventHelper = (properties: PropertySet) => Promise<void>;

const withIsoDate = (properties: PropertySet): PropertySet => ({
  ...properties,
  video_post_date: mixpanelDateConverter(properties.video_post_date),
});

const plainEvent =
  (name: string): EventHelper =>
  (properties = {}) =>
    detached(`Analytics.${name}`, () => requireMixpanel().track(name, mixpanelPropertyFixer(properties)));

const datedEvent =
  (name: string): DatedEventHelper =>
  (properties) =>
    detached(`Analytics.${name}`, () => requireMixpanel().track(name, mixpanelPropertyFixer(withIsoDate(properties))));

/** Campaigns follow these events as well. They get them even when product analytics is not there. */
const campaignEvent =
  (name: string): DatedEventHelper =>
  (properties) =>
    detached(`Analytics.${name}`, () => {
      const sent = mixpanelPropertyFixer(withIsoDate(properties));
      cleverTap.recordEvent(name, { payload: { ...properties }, ...sent });
      return requireMixpanel().track(name, sent);
    });

export const playerStartEvent = campaignEvent('player_start');
export const player95ProgressTimeEvent = campaignEvent('player95_progress_time');
export const playerCompleteEvent = campaignEvent('player_complete');
export const playerPausedEvent = datedEvent('player_paused');
export const playerScrubEvent = datedEvent('player_scrub');
export const playerEnterFullScreenEvent = datedEvent('player_enter_full_screen');
export const playerExitFullScreenEvent = datedEvent('player_exit_full_screen');
export const playerCastTapEvent = datedEvent('player_cast_tap');
export const playerCastConnectedEvent = datedEvent('player_cast_connected');
export const playerSetPlaybackSpeedEvent = datedEvent('player_set_playback_speed');
export const playerSetSubtitleLanguageEvent = datedEvent('player_set_subtitle_language');
export const playerPreRollStartEvent = datedEvent('player_pre_roll_start');
export const playerPreRollCompleteEvent = datedEvent('player_pre_roll_complete');
export const playerPostRollStartEvent = datedEvent('player_post_roll_start');
export const playerPostRollCompleteEvent = datedEvent('player_post_roll_complete');
export const screenViewEvent = campaignEvent('screen_view');
export const talkAddToLikeEvent = datedEvent('talk_add_to_like');
export const talkAddToListEvent = datedEvent('talk_add_to_list');
export const talkShareStartEvent = datedEvent('talk_share_start');
export const talkDownloadedEvent = datedEvent('talk_downloaded');
export const talkReadTranscriptEvent = datedEvent('talk_read_transcript');
export const talkTranscriptClickEvent = datedEvent('talk_transcript_click');
export const talkSetTranscriptLanguageEvent = datedEvent('talk_set_transcript_language');
export const vocariToggleEvent = datedEvent('vocari_toggle');
export const setDubbedLanguageEvent = datedEvent('set_dubbed_language');
export const signInStartEvent = plainEvent('sign_in_start');
export const signInCompleteEvent = plainEvent('sign_in_complete');
export const signUpDetailsSubmitEvent = plainEvent('sign_up_details_submit');
export const signUpCompleteEvent = plainEvent('sign_up_complete');
export const signOutEvent = plainEvent('sign_out');
export const submitVykRecommendsInterestsEvent = plainEvent('submit_vyk_recommends_interests');
export const submitVykRecommendsMotivatorsEvent = plainEvent('submit_vyk_recommends_motivators');
export const vykTalkDiscoveryEvent = plainEvent('vyk_talk_discovery');
export const accountDeletionRequestEvent = plainEvent('account_deactivation_request');
export const deletionSurveyFeedbackEvent = plainEvent('deactivate_free_form_feedback');
export const deepLinkEvent = plainEvent('deeplink_redirect');
export const modalDismissEvent = plainEvent('modal_dismiss_click');
export const notificationBannerEvent = plainEvent('component click');
export const settingsNotificationsViewedEvent = plainEvent('settings_notifications_viewed');
export const topicClickEvent = plainEvent('topic_click');
export const timeframeClickEvent = plainEvent('timeframe_click');
export const donutClickEvent = plainEvent('donut_click');
