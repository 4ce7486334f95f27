/*
 * Builds the functions that the app calls to send one named event each. Three factories share a
 * path: the properties are copied, completed by mixpanelPropertyFixer and handed to the client
 * from requireMixpanel, all inside detached, which has failures logged under a tag with the
 * event's name. They differ in that plainEvent sends what it is given, datedEvent converts
 * `video_post_date` first, and campaignEvent converts it and reports to CleverTap too. The client
 * is looked up at each call, so the helpers can be made at import, before setUpMixpanel has run;
 * an event sent that early to Mixpanel is logged as a failure.
 */
import { cleverTap } from '@/platform/cleverTap';
import { mixpanelDateConverter } from './dateConverter';
import type {
  DeepLinkProperties,
  DeletionSurveyProperties,
  DiscoveryProperties,
  LibraryProperties,
  NoProperties,
  NotificationSettingsProperties,
  PageProperties,
  PlayerProperties,
  SignInProperties,
} from './eventCatalogue';
import { detached } from './guarded';
import { mixpanelPropertyFixer, type PropertySet, requireMixpanel } from './mixpanelSlot';

// The events with a fixed name and a helper of their own. Each fulfils at once and never fails.

/** The properties as given; the type checker shows the sentence for one that the event hasn't. */
type Checked<Given, Known> = {
  /**
   * Given is inferred from the argument, extra keys included, so `extends Known` alone would let a
   * misspelt name through. Such a key gets a sentence as its type here: the value 3 for `talk_idd`
   * does not fit it, and the compiler's error quotes the sentence.
   */
  readonly [Name in keyof Given]: Name extends keyof Known
    ? Given[Name]
    : `${Name & string} is not in eventCatalogue.ts`;
};

/**
 * The argument may be left out, which the dated helpers do not allow.
 */
export type EventHelper<Known = NoProperties> = <Given extends Known>(
  properties?: Checked<Given, Known>,
) => Promise<void>;
/** `video_post_date` may be whatever names a time; it is sent as ISO text. */
export type DatedEventHelper<Known = PageProperties> = <Given extends Known>(
  properties: Checked<Given, Known>,
) => Promise<void>;

/**
 * Works on a copy, so the caller's object keeps its own date. The key is written even when the
 * event had none; should the converter return undefined, mixpanelPropertyFixer drops it again.
 */
const withIsoDate = (properties: PropertySet): PropertySet => ({
  ...properties,
  video_post_date: mixpanelDateConverter(properties.video_post_date),
});

/**
 * The spread makes an empty object of a missing argument, so the fixer still has a set to add the
 * common properties to. Known has no default: without a type argument it would be unknown, which
 * has no keys, and the helper would refuse every property.
 */
const plainEvent =
  <Known>(name: string): EventHelper<Known> =>
  (properties) =>
    detached(`Analytics.${name}`, () => requireMixpanel().track(name, mixpanelPropertyFixer({ ...properties })));

/**
 * detached starts the work within the call itself, so the properties are read and converted before
 * the helper returns. Only the client's answer is still open then.
 */
const datedEvent =
  <Known = PageProperties>(name: string): DatedEventHelper<Known> =>
  (properties) =>
    detached(`Analytics.${name}`, () => requireMixpanel().track(name, mixpanelPropertyFixer(withIsoDate(properties))));

/** Campaigns follow these events as well. They get them even when product analytics is not there. */
const campaignEvent =
  <Known = PageProperties>(name: string): DatedEventHelper<Known> =>
  (properties) =>
    detached(`Analytics.${name}`, () => {
      // Prepared before the client is asked for, because CleverTap needs these values even when
      // there is no client.
      const sent = mixpanelPropertyFixer(withIsoDate(properties));
      // CleverTap gets the values twice: under `payload` as the caller gave them, with the date
      // unconverted, and flat as Mixpanel gets them. `sent` is spread last, so a property that is
      // itself named `payload` would replace the nested one.
      cleverTap.recordEvent(name, { payload: { ...properties }, ...sent });
      // Has to come last: requireMixpanel throws when no client is set, and by then CleverTap has
      // its event. Returning the promise lets guarded log a failed track as well.
      return requireMixpanel().track(name, sent);
    });

/**
 * The text is the name under which the event is sent, so changing it starts a different event,
 * whereas the constant can be renamed with its callers.
 */
export const playerStartEvent = campaignEvent<PlayerProperties>('player_start');
export const player95ProgressTimeEvent = campaignEvent<PlayerProperties>('player95_progress_time');
export const playerCompleteEvent = campaignEvent<PlayerProperties>('player_complete');
export const playerPausedEvent = datedEvent<PlayerProperties>('player_paused');
export const playerScrubEvent = datedEvent<PlayerProperties>('player_scrub');
export const playerEnterFullScreenEvent = datedEvent<PlayerProperties>('player_enter_full_screen');
export const playerExitFullScreenEvent = datedEvent<PlayerProperties>('player_exit_full_screen');
export const playerCastTapEvent = datedEvent<PlayerProperties>('player_cast_tap');
export const playerCastConnectedEvent = datedEvent<PlayerProperties>('player_cast_connected');
export const playerSetPlaybackSpeedEvent = datedEvent<PlayerProperties>('player_set_playback_speed');
export const playerSetSubtitleLanguageEvent = datedEvent<PlayerProperties>('player_set_subtitle_language');
export const playerPreRollStartEvent = datedEvent<PlayerProperties>('player_pre_roll_start');
export const playerPreRollCompleteEvent = datedEvent<PlayerProperties>('player_pre_roll_complete');
export const playerPostRollStartEvent = datedEvent<PlayerProperties>('player_post_roll_start');
export const playerPostRollCompleteEvent = datedEvent<PlayerProperties>('player_post_roll_complete');
/**
 * The one campaign event outside the player; it takes the default PageProperties.
 */
export const screenViewEvent = campaignEvent('screen_view');
export const talkAddToLikeEvent = datedEvent('talk_add_to_like');
export const talkAddToListEvent = datedEvent('talk_add_to_list');
export const talkShareStartEvent = datedEvent('talk_share_start');
export const talkDownloadedEvent = datedEvent('talk_downloaded');
export const talkReadTranscriptEvent = datedEvent('talk_read_transcript');
export const talkTranscriptClickEvent = datedEvent('talk_transcript_click');
export const talkSetTranscriptLanguageEvent = datedEvent('talk_set_transcript_language');
export const vocariToggleEvent = datedEvent<PlayerProperties>('vocari_toggle');
export const setDubbedLanguageEvent = datedEvent<PlayerProperties>('set_dubbed_language');
export const signInStartEvent = plainEvent<SignInProperties>('sign_in_start');
export const signInCompleteEvent = plainEvent<SignInProperties>('sign_in_complete');
export const signUpDetailsSubmitEvent = plainEvent<SignInProperties>('sign_up_details_submit');
export const signUpCompleteEvent = plainEvent<SignInProperties>('sign_up_complete');
export const signOutEvent = plainEvent<NoProperties>('sign_out');
export const submitVykRecommendsInterestsEvent = plainEvent<NoProperties>('submit_vyk_recommends_interests');
export const submitVykRecommendsMotivatorsEvent = plainEvent<NoProperties>('submit_vyk_recommends_motivators');
export const vykTalkDiscoveryEvent = plainEvent<DiscoveryProperties>('vyk_talk_discovery');
/**
 * This event and the next are sent under names that say `deactivation` or `deactivate`, not
 * deletion as their constants do.
 */
export const accountDeletionRequestEvent = plainEvent<NoProperties>('account_deactivation_request');
export const deletionSurveyFeedbackEvent = plainEvent<DeletionSurveyProperties>('deactivate_free_form_feedback');
export const deepLinkEvent = plainEvent<DeepLinkProperties>('deeplink_redirect');
export const modalDismissEvent = plainEvent<PageProperties>('modal_dismiss_click');
/**
 * The name holds a space, and so does the tag of its logged failures: `Analytics.component click`.
 */
export const notificationBannerEvent = plainEvent<{ readonly component: string }>('component click');
export const settingsNotificationsViewedEvent = plainEvent<NotificationSettingsProperties>(
  'settings_notifications_viewed',
);
export const topicClickEvent = plainEvent<LibraryProperties>('topic_click');
export const timeframeClickEvent = plainEvent<LibraryProperties>('timeframe_click');
export const donutClickEvent = plainEvent<LibraryProperties>('donut_click');
