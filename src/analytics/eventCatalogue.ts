// Every event of the app with its properties. A new event, or a new property, is written down here first; without that,
// `Analytics` doesn't take it. First the free-form events, at the end those with a helper of their own (eventHelpers.ts).

type Text = string | null | undefined;
type Id = string | number | null | undefined;
type Flag = boolean | null | undefined;
type Count = number | null | undefined;

/** The event says it all. */
export type NoProperties = Readonly<Record<string, never>>;

interface TalkChoice {
  readonly talk_id: Id;
  readonly slug: Text;
}

interface HomeEntryTimingProperties {
  readonly flow: string;
  readonly duration_ms: number;
  readonly outcome: string;
  readonly start_boundary: string;
  readonly cache_status: string;
  readonly measurement_version: number;
  readonly auth_method?: Text;
  readonly auth_duration_ms?: Count;
  readonly preparation_duration_ms?: Count;
  readonly navigation_duration_ms?: Count;
  readonly operating_system: string;
  readonly build_mode: string;
  readonly connection_type: string;
  readonly has_internet?: Flag;
}

interface AppEvents {
  readonly app_open: { readonly requires_onboarding: boolean; readonly 'Operating System': string };
  readonly app_resume: NoProperties;
  readonly pull_to_refresh: {
    readonly trigger_source: string;
    readonly content_updated: Flag;
    readonly load_duration_ms: Count;
    readonly has_internet: Flag;
    readonly 'Operating System': string;
    /** Only when the user pulled. */
    readonly prompt_occurrence?: Count;
  };
  readonly home_entry_timing: HomeEntryTimingProperties;
  /** As the tracker of sign-ins builds them, with what its marks added. */
  readonly login_to_home: Readonly<Record<string, unknown>>;
  /** Every parameter of the link comes along. */
  readonly deeplink: Readonly<Record<string, unknown>>;
  readonly 'Experiment Viewed': {
    readonly experimentId: string;
    readonly variationId: string;
    readonly featureId: Text;
    readonly variationName: string | number | boolean;
  };
  readonly growthbook_feature_usage: {
    readonly feature_key: string;
    readonly feature_source: string;
    readonly feature_rule_id: Text;
    readonly feature_on: boolean;
    readonly feature_value: string | number | boolean | null;
  };
}

interface SignInEvents {
  readonly google_login_cancelled: NoProperties;
  readonly google_login_error_already_in_progress: NoProperties;
  readonly google_login_error_play_services_not_available: NoProperties;
  readonly google_login_error: NoProperties;
  readonly apple_login_cancelled: NoProperties;
  readonly apple_login_error: NoProperties;
  /** "email" or the social network's name. */
  readonly [signIn: `onboarding_signin_${string}`]: NoProperties;
  readonly sailthru_onboarding_skip: NoProperties;
  readonly sailthru_onboarding_cancel: NoProperties;
  readonly sailthru_onboarding_create_account: NoProperties;
  readonly onboarding_topics_submit: NoProperties;
  readonly sailthru_onboarding_lets_go: NoProperties;
}

interface HomeEvents {
  readonly homepage_toggle: { readonly toggle_state: 'on' | 'off' };
  readonly feature_tooltip_dismissed: {
    readonly event_interaction_context: 'Homepage translation toggle' | 'VYK Vocari';
  };
  readonly home_ribbon_impression: { readonly ribbon_type: string; readonly items_count: number };
  readonly home_ribbon_selection: TalkChoice & { readonly ribbon_type: Text };
  readonly discover_spotlight_impression: TalkChoice & {
    readonly is_recommendation: boolean;
    /** "not set" when there is none. */
    readonly recommendation_id: string;
  };
  readonly discover_spotlight_click: TalkChoice & { readonly toggle_state: Text };
  readonly home_pull_to_refresh_pill_shown: { readonly prompt_occurrence: number };
  readonly home_pull_to_refresh_pill_auto_dismissed: NoProperties;
}

interface TalkEvents {
  readonly search_input: { readonly search_string: string };
  readonly search_result_click: { readonly search_string: string };
  readonly topic_selection: { readonly topic: Text };
  readonly language_selection: { readonly language: Text };
  readonly duration_selection: { readonly duration: Text };
  readonly talk_screen_view: TalkChoice & {
    readonly recommendation_id: Text;
    readonly source_context: Text;
    readonly search_string: Text;
    readonly is_recommendation: Flag;
    readonly start_playing: Flag;
    /** "off" when none. */
    readonly subtitle_language: string;
  };
  readonly watch_next_ribbon_click: TalkChoice & {
    readonly is_recommendation: Flag;
    readonly recommendation_id: Text;
    readonly source_context: Text;
    readonly subtitle_language: string;
    readonly watch_next_talk_id: Id;
    readonly watch_next_slug: Text;
  };
  readonly library_downloaded_selection: TalkChoice;
  readonly library_keep_watching_selection: TalkChoice;
  readonly library_saved_list_selection: TalkChoice;
}

interface SettingsEvents {
  readonly about_vyk: NoProperties;
  readonly feedback_submit: NoProperties;
  readonly privacy_policy_click: NoProperties;
  readonly light_mode_on: NoProperties;
  readonly light_mode_off: NoProperties;
  readonly cellular_downloads_on: NoProperties;
  readonly cellular_downloads_off: NoProperties;
  readonly autoplay_on: NoProperties;
  readonly autoplay_off: NoProperties;
  readonly video_resolution_hd: NoProperties;
  readonly video_resolution_sd: NoProperties;
  readonly subtitle_language_setting: { readonly subtitle_language: string };
  readonly interests_topics_updates: NoProperties;
  readonly new_notifications_on: NoProperties;
  readonly new_notifications_off: NoProperties;
  readonly rec_notifications_on: NoProperties;
  readonly rec_notifications_off: NoProperties;
}

/** Property sets by event name. */
export interface EventProperties extends AppEvents, SignInEvents, HomeEvents, TalkEvents, SettingsEvents {}

export type EventName = keyof EventProperties;

/** The name as it is, or the sentence that the type checker shows for one that isn't known. */
export type KnownEvent<N extends string> = N extends EventName ? N : `${N} is not in eventCatalogue.ts`;

/** What follows the name in a call: nothing where the event has no properties. */
export type EventArguments<N extends string> = [N] extends [EventName]
  ? EventProperties[N] extends NoProperties
    ? [properties?: NoProperties]
    : [properties: EventProperties[N]]
  : [properties?: unknown];

/** What every event of a player says of the talk or episode, and what single ones add. */
export interface PlayerProperties {
  readonly talk_id?: Text;
  readonly talk_slug?: Text;
  readonly media_type?: Text;
  readonly video_topics?: readonly string[];
  readonly video_post_date?: unknown;
  /** The page and ribbon that led here, as the route's parameter says. */
  readonly content_discovery_context?: unknown;
  readonly pellmark_context?: Text;
  readonly recommendation_id?: Text;
  readonly episode_id?: Text;
  readonly episode_title?: Text;
  readonly podcast_name?: Text;
  readonly category?: Text;
  /** Where the picture is: "LANDSCAPE", "PORTRAIT", "INLINE" or "BACKGROUND". */
  readonly player_presentation?: Text;
  /** In seconds, as `action_time`. */
  readonly video_duration?: Count;
  readonly action_time?: Count;
  readonly playback_rate?: Count;
  readonly subtitle_language?: Text;
  readonly dubbed_language?: Text;
  readonly stream_host?: Text;
  readonly progress?: Count;
  readonly scrub_direction?: Count;
  readonly cast_type?: Text;
  readonly vocari_toggle_state?: Flag;
  readonly vocari_toggle_previous_state?: Flag;
}

/** What the events of a page say: where the user is, how they came there and which talk it is about. */
export interface PageProperties extends PlayerProperties {
  readonly app_internal_route?: Text;
  readonly app_route?: Text;
  readonly content_discovery_page_type?: Text;
  readonly cta_impression_content?: Text;
  readonly homepage_ribbon_impression?: Text;
  readonly signed_in_state?: Flag;
  readonly talk_page_view_context?: Text;
  readonly talk_start_playing?: unknown;
  readonly toggle_state?: Text;
  readonly topic?: Text;
  readonly video_slug?: Text;
  readonly sharing_service?: unknown;
  readonly transcript_language?: unknown;
}

export interface SignInProperties {
  /** The app and its version. */
  readonly auth_context?: string;
  readonly sign_in_method?: string;
  readonly sign_up_method?: string;
  readonly $email?: Text;
  readonly $name?: Text;
}

export interface DiscoveryProperties {
  readonly search_term?: Text;
  readonly topics_filter?: Text;
  readonly languages_filter?: Text;
  readonly duration_filter?: Text;
}

export interface DeletionSurveyProperties {
  readonly reason?: Text;
  readonly free_form_feedback?: Text;
}

export interface DeepLinkProperties {
  readonly screen?: string;
  readonly podcast_id?: Id;
  readonly episode_id?: Id;
  readonly video_id?: Id;
}

export interface NotificationSettingsProperties {
  readonly notification_global_state?: string;
  readonly notification_news_updates?: boolean;
  readonly notification_personalized_recommendations?: boolean;
  readonly push_device_permission_enabled?: boolean;
}

/** Of the Library's filters and the Learning Hub. */
export interface LibraryProperties {
  readonly topic?: Text;
  readonly timeframe?: Text;
  readonly content_discovery_context?: Text;
  readonly content_discovery_page_type?: Text;
}
