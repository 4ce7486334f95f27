/*
 * Sends analytics events for what a user does with talks and topics. `screenView` looks up the
 * event's action in a table, which supplies the sender, an optional check against the user store
 * and whether the talk comes from the event or from the page. It then combines the current route,
 * the talk's fields and the home ribbons into one set of properties for that sender. `handleTopic`
 * goes its own short way and needs only the store. Both merely read the store, so a change to it
 * must be in place before they are called.
 */
import { useUserStore } from '@/account/stores/user';
import { Analytics } from '@/analytics/Analytics';
import type { PageProperties } from '@/analytics/eventCatalogue';
import type { DatedEventHelper } from '@/analytics/eventHelpers';
import type { PropertySet } from '@/analytics/mixpanelSlot';
import { type AnyRoute, NavigationService } from '@/core/navigation/NavigationService';
import type { EngagementEvent, TopicEvent, UserData } from '@/core/userTypes';
import {
  getToggleState,
  homepageImpressionOn,
  processCTAImpressionContent,
  showsTalk,
  talkProperties,
  talkStartPlaying,
  textParam,
} from './routeContext';

interface Engagement {
  readonly send: DatedEventHelper;
  /** The user's lists have already changed when analytics hears of it. */
  readonly isSent?: (event: EngagementEvent, user: UserData) => boolean;
  /** The event names its own talk, wherever the user is. The others belong to the page. */
  readonly hasOwnTalk: boolean;
  /**
   * Called only when the event carries extras. Its result is spread last, so a key that it returns
   * replaces a shared property of the same name.
   */
  readonly extra?: (extras: PropertySet) => PageProperties;
}

interface ShareResult {
  readonly success?: unknown;
  readonly message?: unknown;
}
/**
 * The cast checks nothing at run time, hence the unknown fields and the `?.` at each use: a null
 * or absent result counts as not shared.
 */
const shareResult = (extras: PropertySet | undefined) => extras?.shareResult as ShareResult | null | undefined;

/**
 * Keyed by plain strings, since an event may carry an action that has no row; `screenView` drops
 * those. A row without `isSent` is sent whenever its action arrives.
 */
const ENGAGEMENTS: Readonly<Record<string, Engagement>> = {
  like: {
    send: Analytics.logTalkAddToLikeEvent,
    // An id that is not in the list by now sends nothing, so taking a like back is not reported as
    // a like.
    isSent: ({ id }, { likedList }) => likedList.includes(id),
    hasOwnTalk: true,
  },
  save: {
    send: Analytics.logTalkAddToListEvent,
    isSent: ({ id }, { savedList }) => savedList.includes(id),
    hasOwnTalk: true,
  },
  share: {
    send: Analytics.logTalkShareStartEvent,
    isSent: ({ extras }) => Boolean(shareResult(extras)?.success),
    hasOwnTalk: true,
    extra: (extras) => ({ sharing_service: shareResult(extras)?.message }),
  },
  download_done: { send: Analytics.logTalkDownloadedEvent, hasOwnTalk: true },
  talkReadTranscript: { send: Analytics.logTalkReadTranscriptEvent, hasOwnTalk: false },
  talkTranscriptClick: { send: Analytics.logTalkTranscriptClickEvent, hasOwnTalk: false },
  talkSetTranscriptLanguage: {
    send: Analytics.logTalkSetTranscriptLanguageEvent,
    hasOwnTalk: false,
    extra: ({ transcript_language }) => ({ transcript_language }),
  },
};

/** A download may end while no screen is there. */
const NOWHERE: AnyRoute = { name: '', params: undefined };

/**
 * Finds where the user discovered the talk. With extras, an event with its own talk asks the
 * extras, then the route's `sourceContextEngagement`, then the page. A like on HomeScreen with
 * empty extras and `sourceContextEngagement` 'Home: [newest]' yields that text; without extras it
 * yields undefined, as HomeScreen shows no talk.
 */
function discoveryContext(route: AnyRoute, extras: PropertySet | undefined, hasOwnTalk: boolean): unknown {
  const { name, params } = route;
  const isOnPage = showsTalk(route) || (name === 'PodcastDetailsScreen' && !hasOwnTalk);
  const ofPage = isOnPage ? params?.sourceContext : undefined;
  if (!extras) return ofPage;
  // `||` lets an empty text in the extras fall back to the page, while the `??` below keeps an
  // empty text as the answer.
  if (!hasOwnTalk) return extras.sourceContext || ofPage;
  return extras.sourceContext ?? params?.sourceContextEngagement ?? ofPage;
}

/** Tells analytics of a like, a save, a share, a finished download and of what is done with a transcript. */
export async function screenView(event: EngagementEvent): Promise<void> {
  const { type, id, action, extras } = event;
  // A plain lookup of an action such as 'toString' would find the member inherited from
  // Object.prototype and pass for a row.
  const engagement = Object.hasOwn(ENGAGEMENTS, action) ? ENGAGEMENTS[action] : undefined;
  if (type !== 'HANDLE_ENGAGEMENT' || !engagement) return;
  const { send, isSent, hasOwnTalk, extra } = engagement;
  if (isSent && !isSent(event, useUserStore.getState())) return;
  const isDownload = action === 'download_done';
  const route = NavigationService.getCurrentRoute() ?? (isDownload ? NOWHERE : undefined);
  if (!route) return;

  const { params } = route;
  const isOnTalk = showsTalk(route);
  // NOWHERE is compared by identity, so it must stay one shared object. A download that ends with
  // no screen is still sent, but without its talk's fields.
  const hasTalk = isOnTalk || (hasOwnTalk && route !== NOWHERE);
  const context = discoveryContext(route, extras, hasOwnTalk);
  const [talk, ribbons] = await Promise.all([
    // Cards and downloads are about other talks than the page that they are seen on.
    hasTalk ? talkProperties(hasOwnTalk ? id : params?.id, true) : undefined,
    homepageImpressionOn(route),
  ]);
  // The order of the spreads matters: named properties win over the talk's fields, and the row's
  // extras win over both.
  await send({
    ...talk,
    content_discovery_context: context,
    content_discovery_page_type: textParam(params, 'contentDiscoveryPageType'),
    cta_impression_content: isDownload ? undefined : processCTAImpressionContent(params),
    homepage_ribbon_impression: ribbons,
    talk_start_playing: isOnTalk || !hasOwnTalk ? talkStartPlaying(route) : undefined,
    toggle_state: getToggleState(context, route),
    topic: textParam(params, 'topic'),
    ...(extras && extra?.(extras)),
  });
}

/** Tells analytics that a signed-in user has taken up a topic. */
export async function handleTopic({ id }: TopicEvent): Promise<void> {
  const { isAuthenticated, topics } = useUserStore.getState();
  // The list is checked after the change, so dropping a topic sends nothing.
  if (isAuthenticated && topics.includes(id)) await Analytics.logSubmitVykRecommendsInterests();
}
