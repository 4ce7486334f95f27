/*
 * Gathers the app's analytics calls in one object in front of a single Mixpanel client. Free-form
 * events pass through `logEvent`, which adds the language, session source and build, cleans the
 * result and hands the sending to `detached`; events with a fixed shape go straight to their
 * helpers, by method or by key. The session source is module state that lasts until it is set
 * again. Importing the module has effects: it sets up the client and starts clearing away retired
 * experiments.
 */
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { getCurrentLocale } from '@/i18n/locale';
import type { EventArguments, KnownEvent } from './eventCatalogue';
import * as helpers from './eventHelpers';
import { createExperimentsListRegistry, RETIRED_EXPERIMENT_KEYS } from './experimentsList';
import { detached, guarded } from './guarded';
import { setUpMixpanel } from './mixpanelClient';
import type { PropertySet } from './mixpanelSlot';
import { mixpanelSetReachableBy, setUserProperties } from './peopleProperties';

const client = setUpMixpanel();

/** Where this stay in the app began: "direct", or "deeplink" after a link. */
let sessionSource = 'direct';

/** A copy without empty values, at every depth. Dates and the like are values, not containers. */
export function cleanEmpty<T>(value: T): T {
  // Filtering comes before cleaning, so an item that turns out empty stays: `[null, { f: null }]`
  // becomes `[{}]`. Later items move up when one is dropped, so positions are not kept.
  if (Array.isArray(value)) return value.filter((item) => item != null).map(cleanEmpty) as T;
  // Handed back as the same object, not a copy. A null at the top also ends here and is returned
  // as it is.
  if (!isPlainObject(value)) return value;
  // The loose comparison matches null and undefined alone; an empty text, 0 and false are kept.
  const kept = Object.entries(value).filter(([, item]) => item != null);
  return Object.fromEntries(kept.map(([name, item]) => [name, cleanEmpty(item)])) as T;
}

/**
 * Goes by the prototype: object literals and objects without a prototype pass, while a Date, a Map
 * or an instance of a class doesn't. Without this, `cleanEmpty` would turn a Date into `{}`, since
 * it has no entries of its own.
 */
function isPlainObject(value: unknown): value is PropertySet {
  if (typeof value !== 'object' || value === null) return false;
  const prototype: unknown = Object.getPrototypeOf(value);
  return prototype === Object.prototype || prototype === null;
}

/** Five of these keys differ from the names of the events that they send. */
const CALLBACKS = {
  player_set_playback_speed: helpers.playerSetPlaybackSpeedEvent,
  player_set_subtitle_language: helpers.playerSetSubtitleLanguageEvent,
  player_enter_full_screen: helpers.playerEnterFullScreenEvent,
  player_exit_full_screen: helpers.playerExitFullScreenEvent,
  player_cast_tap: helpers.playerCastTapEvent,
  player_cast_connected: helpers.playerCastConnectedEvent,
  player_paused: helpers.playerPausedEvent,
  player_scrub: helpers.playerScrubEvent,
  player_start: helpers.playerStartEvent,
  player_95_progress_time: helpers.player95ProgressTimeEvent,
  player_complete: helpers.playerCompleteEvent,
  player_preroll_start: helpers.playerPreRollStartEvent,
  player_preroll_complete: helpers.playerPreRollCompleteEvent,
  player_postroll_start: helpers.playerPostRollStartEvent,
  player_postroll_complete: helpers.playerPostRollCompleteEvent,
  account_deactivation_request: helpers.accountDeletionRequestEvent,
  deactivate_free_form_feedback: helpers.deletionSurveyFeedbackEvent,
} as const;

/**
 * Follows from the table, so a new entry there can be used in `logMixpanelEvent` without a change
 * here.
 */
export type MixpanelEventKey = keyof typeof CALLBACKS;

/** By a key that only the running app knows: what it takes can't be checked. */
export const getAnalyticsCallback = (key: string): ((properties: PropertySet) => Promise<void>) | undefined =>
  Object.hasOwn(CALLBACKS, key)
    ? (CALLBACKS[key as MixpanelEventKey] as (properties: PropertySet) => Promise<void>)
    : undefined;

/**
 * Where `guarded` yields nothing, callers get an empty set, so they needn't check for undefined.
 */
const getSuperProperties = async (): Promise<PropertySet> =>
  (await guarded('Analytics.getSuperProperties', () => client.getSuperProperties())) ?? {};

/**
 * Mixpanel attaches super properties to every event tracked afterwards, so what is registered here
 * reaches more than the next call.
 */
const registerSuperProperties = (properties: PropertySet): Promise<void> =>
  guarded('Analytics.registerSuperProperties', () => client.registerSuperProperties(properties), { properties });

/**
 * Keeps its list in the super properties, through the two functions above. Both are constants
 * passed by value, so they must be defined before this line runs.
 */
const experiments = createExperimentsListRegistry(
  getSuperProperties,
  registerSuperProperties,
  (error) => ErrorTracker.logError('Analytics.recordExperimentExposure', error),
  RETIRED_EXPERIMENT_KEYS,
);

/**
 * Clears a retired experiment from two places: the super property of its own, such as
 * `experiment_a` for the key `a`, and the shared list that the registry keeps.
 */
function retireExperiments(): Promise<void> {
  for (const key of RETIRED_EXPERIMENT_KEYS) {
    const superPropertyName = `experiment_${key}`;
    const unregister = () => client.unregisterSuperProperty(superPropertyName);
    // Each removal is guarded separately and not awaited, so one that fails or hangs doesn't keep
    // the other keys from being handled.
    void guarded('Analytics.retireExperiments', unregister, { superPropertyName });
  }
  // The promise covers the list alone; the single properties may still be on their way out when it
  // fulfils.
  return experiments.purgeRetired();
}

/**
 * All that the app tells product analytics. Nothing here fails or makes anybody wait: what goes wrong is reported and
 * the app goes on.
 */
export const Analytics = {
  /** Fulfils at once. The event is delivered when the service can be reached. */
  logEvent<N extends string>(name: KnownEvent<N>, ...[properties]: EventArguments<N>): Promise<void> {
    // The order of the fields decides who wins: a caller's `system_language` replaces the locale,
    // but a caller's `session_source` or `dev_build_version` is overwritten.
    const track = () => {
      const all: PropertySet = {
        system_language: getCurrentLocale(),
        ...(properties as PropertySet | undefined),
        session_source: sessionSource,
        dev_build_version: BUILD_VERSION,
      };
      // Cleaned after merging, so a null from the caller first replaces the default and then goes:
      // with `system_language: null` the event carries no language. Returning the promise lets
      // `detached` see a rejection.
      return client.track(name, cleanEmpty(all));
    };
    // The label names the event, as in `Analytics.logEvent(app_resume)`. `params` holds what the
    // caller gave, before anything was added or dropped.
    return detached(`Analytics.logEvent(${name})`, track, { eventName: name, params: properties });
  },
  registerSuperProperties,
  getSuperProperties,
  // Not wrapped in `guarded`: the registry was given its own error callback for this.
  recordExperimentExposure: (key: string, variation: unknown): Promise<void> => experiments.record(key, variation),
  retireExperiments,
  // An empty or absent id does nothing, so whoever was identified before stays so.
  setUserId(userId?: string): Promise<void> {
    const identify = async () => {
      if (userId) await client.identify(userId);
    };
    // The type tells a call without an id ("undefined") from one with an empty text ("string").
    return detached('Analytics.setUserId', identify, { userId, userIdTypeOf: typeof userId });
  },
  setUserProperties: (properties: PropertySet = {}): Promise<void> => setUserProperties(properties),
  /** Who signs out stays the same person to analytics. */
  clearUserProperties(): void {},
  setSessionSource(source?: string | null): void {
    // `||` rather than `??`, so that an empty text also falls back to "direct".
    sessionSource = source || 'direct';
  },

  logScreenViewEvent: helpers.screenViewEvent,
  logTalkAddToLikeEvent: helpers.talkAddToLikeEvent,
  logTalkAddToListEvent: helpers.talkAddToListEvent,
  logTalkDownloadedEvent: helpers.talkDownloadedEvent,
  logTalkShareStartEvent: helpers.talkShareStartEvent,
  logSubmitVykRecommendsInterests: helpers.submitVykRecommendsInterestsEvent,
  logSubmitVykRecommendsMotivators: helpers.submitVykRecommendsMotivatorsEvent,
  logVykTalkDiscoveryEvent: helpers.vykTalkDiscoveryEvent,
  logTalkReadTranscriptEvent: helpers.talkReadTranscriptEvent,
  logTalkTranscriptClickEvent: helpers.talkTranscriptClickEvent,
  logTalkSetTranscriptLanguageEvent: helpers.talkSetTranscriptLanguageEvent,
  logNotificationBannerEvent: helpers.notificationBannerEvent,
  logNotificationBannerReachableByEvent: mixpanelSetReachableBy,
  logPlayerPausedEvent: helpers.playerPausedEvent,
  logPlayerPreRollStartEvent: helpers.playerPreRollStartEvent,
  logPlayerPreRollCompleteEvent: helpers.playerPreRollCompleteEvent,
  logPlayerPostRollStartEvent: helpers.playerPostRollStartEvent,
  logPlayerPostRollCompleteEvent: helpers.playerPostRollCompleteEvent,
  logPlayerStartEvent: helpers.playerStartEvent,
  logPlayerCompleteEvent: helpers.playerCompleteEvent,
  logPlayerEnterFullScreenEvent: helpers.playerEnterFullScreenEvent,
  logPlayerExitFullScreenEvent: helpers.playerExitFullScreenEvent,
  logPlayerCastTapEvent: helpers.playerCastTapEvent,
  logPlayerCastConnectedEvent: helpers.playerCastConnectedEvent,
  logPlayer95ProgressTimeEvent: helpers.player95ProgressTimeEvent,
  logSignInStartEvent: helpers.signInStartEvent,
  logSignInCompleteEvent: helpers.signInCompleteEvent,
  logSignUpDetailsSubmitEvent: helpers.signUpDetailsSubmitEvent,
  logSignUpCompleteEvent: helpers.signUpCompleteEvent,
  logPlayerScrubEvent: helpers.playerScrubEvent,
  logPlayerSetSubtitleLanguage: helpers.playerSetSubtitleLanguageEvent,
  logPlayerSetPlaybackSpeedEvent: helpers.playerSetPlaybackSpeedEvent,
  logDeepLinkEvent: helpers.deepLinkEvent,
  logVocariToggleEvent: helpers.vocariToggleEvent,
  logSetDubbedLanguageEvent: helpers.setDubbedLanguageEvent,
  logDismissModalEvent: helpers.modalDismissEvent,

  // The copy turns absent properties into an empty object, so a helper always gets one. The
  // promise is dropped, and a key that isn't in the table sends nothing.
  logMixpanelEvent: <K extends MixpanelEventKey>(key: K, properties?: Parameters<(typeof CALLBACKS)[K]>[0]): void =>
    void getAnalyticsCallback(key)?.({ ...properties }),
  getUserId: () => client.getDistinctId(),
  getDeviceId: () => client.getDeviceId(),
  // The event is started before the flush so that the flush can take it along, and neither is
  // awaited. The client isn't reset, so its identity outlasts the sign-out.
  signOut(): void {
    void helpers.signOutEvent();
    void guarded('Analytics.signOut.flush', () => client.flush());
  },
};

// Stands last because `experiments` must exist by now: the function is hoisted, but the constant
// it uses is not. Importers don't wait for it.
void retireExperiments();
