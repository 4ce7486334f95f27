// What a link opens, and the way there. A link is looked up first; then it waits, with what was found, until the app can
// show it.

import { isSignInReversible } from '@/account/flows/beforeSignIn';
import { Analytics } from '@/analytics/Analytics';
import { DEEP_LINKS } from '@/core/constants';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { isFresh } from '@/core/isFresh';
import { INSIDE_ROUTE, NavigationService, navigationRef } from '@/core/navigation/NavigationService';
import { getRuntimeStore, useRuntimeStore } from '@/core/stores/runtimeStore';
import { getLiveStoreDatabase } from '@/data/database/front';
import type { LiveStoreDatabase } from '@/data/database/schema';
import { queryClient } from '@/data/queries/client';
import { fetchAndPersistVideoFromApi } from '@/data/queries/fetchAndPersistVideo';
import { fetchVideosByIdsWithFallback } from '@/data/queries/fetchVideosByIdsWithFallback';
import { findLatestPodcastEpisodeByTitle, findPodcastByTitle } from '@/data/queries/podcasts';
import { restAfter } from '@/data/queries/useServiceQuery';
import type { VideoRecord } from '@/data/queries/videos';
import { links } from '@/platform/links';
import type { IsCurrent, LinkTarget, LookOn, PendingDeepLinkEvent, SetPendingEvent } from './pendingLink';
import { isMagellanPodcastUrl, resolveMagellanPodcastLink } from './podcastLinks';
import {
  findVideoByIdOrSlug,
  getInfoFromDeeplinkUrl,
  isAppRoutableUrl,
  reportedParams,
  talkNumberOf,
} from './talkLinks';
import { decodeSailthruUrl, redactLinkForLog } from './trackedLinks';

const RETRY_MS = 1_000;
const MAX_FAILURES = 10;
/** Later nobody expects any more that a link opens by itself, least of all an episode that plays aloud. */
const LOOK_UP_MS = 120_000;
const COMPONENT = 'DeepLinksHandler';
const SOURCE = { sourceContext: 'deeplink' } as const;

/** Nothing was found now, but may be at the next try. */
interface Missing {
  readonly kind: 'missing';
  readonly talkIdentifier?: string;
  readonly field?: 'id' | 'slug';
}

/** Opens what a link leads to, or tries again later. Never rejects. */
export async function processPendingEvent(
  event: PendingDeepLinkEvent,
  profile: unknown,
  setPendingEvent: SetPendingEvent,
  isCurrent: IsCurrent = () => true,
): Promise<void> {
  const { since = Date.now(), hasLeft = watchPage() } = event;
  const isWanted = () => isCurrent() && !hasLeft();
  const tryAgain = (next: PendingDeepLinkEvent) =>
    afterRest(next, () => {
      const isOver = next.since !== undefined && !isFresh(next.since, LOOK_UP_MS);
      // A newer link that waits by now stays.
      if (isCurrent() && !isOver && !next.hasLeft?.()) setPendingEvent((waiting) => waiting ?? next);
    });
  try {
    const url = event.url && decodeSailthruUrl(event.url);
    if (!url) return;
    const isListenLink = isMagellanPodcastUrl(url);
    if (!isListenLink && !isAppRoutableUrl(url)) {
      if (/^https?:\/\//i.test(url) && isCurrent()) await openInBrowser(url);
      return;
    }
    const target = event.target ?? (isListenLink ? await findEpisode(url, isWanted) : await findTarget(url));
    if (!target || !isWanted()) return;
    if (target.kind === 'missing') {
      const failedCount = (event.failedCount ?? 0) + 1;
      if (failedCount === MAX_FAILURES) {
        reportGivenUp(url, failedCount, target, profile);
        if (isListenLink) return await openInBrowser(url);
      }
      tryAgain({ url, failedCount, since, hasLeft });
    } else if (isWayOpen(target, profile)) {
      await open(target, isWanted, (next) => tryAgain({ url: next, failedCount: 1, since, hasLeft: watchPage() }));
      if (isCurrent()) Analytics.setSessionSource('deeplink');
    } else {
      tryAgain({ url, target });
    }
  } catch (error) {
    const method = 'urlEventReceived';
    const component = `${COMPONENT}.${method}`;
    report(error, { error, component, method, componentAndMethod: component, eventUrl: redactLinkForLog(event.url) });
  }
}

const isOnline = () => getRuntimeStore().isConnected !== false;

/**
 * Each second at first, then more and more seldom; at once when somebody returns to the app, or the network does. What was
 * found already needs none: a downloaded talk opens in a gap, too.
 */
function afterRest({ target, failedCount = 0 }: PendingDeepLinkEvent, retry: () => void): void {
  const isWorthIt = () => (target !== undefined || isOnline()) && getRuntimeStore().appState !== 'background';
  let wasWorthIt = isWorthIt();
  const goOn = () => {
    clearTimeout(timer);
    stop();
    retry();
  };
  const restMs = failedCount < MAX_FAILURES ? RETRY_MS : restAfter(failedCount - MAX_FAILURES + 1);
  const timer = setTimeout(() => {
    if (isWorthIt()) goOn();
  }, restMs);
  const stop = useRuntimeStore.subscribe(() => {
    const isReturn = isWorthIt() && !wasWorthIt;
    wasWorthIt = isWorthIt();
    if (isReturn) goOn();
  });
}

/** Tells whether the page in sight has been left since, also by somebody who is back there. */
function watchPage(): () => boolean {
  // Whoever is about to enter the app goes on from there by itself.
  if (!NavigationService.isInside()) return () => false;
  let path = NavigationService.getCurrentRoutePath();
  let hasLeft = false;
  const stop = navigationRef.addListener('state', () => {
    const now = NavigationService.getCurrentRoutePath();
    // A tab that opens for the first time is there before its page is.
    if (`${now}/`.startsWith(`${path}/`)) {
      path = now;
      return;
    }
    hasLeft = true;
    stop();
  });
  return () => hasLeft;
}

/**
 * Whoever is signed in is taken to a place of the app from its sign-in pages, too, once the tabs are there below them, but
 * not from the one that still asks for a name.
 */
function isWayOpen(target: LinkTarget, profile: unknown): boolean {
  if (NavigationService.isInside()) return true;
  const areTabsThere = NavigationService.getState()?.routes.some(({ name }) => name === INSIDE_ROUTE) ?? false;
  return target.kind === 'route' && Boolean(profile) && areTabsThere && !isSignInReversible();
}

async function open(target: LinkTarget, isWanted: IsCurrent, lookOn: LookOn): Promise<void> {
  if (target.kind === 'route') {
    void Analytics.logDeepLinkEvent(target.record);
    await target.open(isWanted, lookOn);
    return;
  }
  const { id, slug, searchParams } = target;
  void Analytics.logEvent('deeplink', { ...reportedParams(searchParams), talk_id: id, talk_slug: slug });
  NavigationService.navigateToVideo(id, { ...SOURCE, ...searchParams });
}

async function findTarget(url: string): Promise<LinkTarget | Missing | undefined> {
  const lowered = url.toLowerCase();
  if (lowered.startsWith(DEEP_LINKS.MY_LIBRARY)) {
    return {
      kind: 'route',
      record: { screen: 'MyLibraryScreen' },
      open: () => NavigationService.navigateToMyLibrary(),
    };
  }
  if (lowered.startsWith(DEEP_LINKS.PODCASTS)) {
    const openList = () => NavigationService.navigateToPodcastList();
    return { kind: 'route', record: { screen: 'PodcastListScreen' }, open: openList };
  }
  const number = lowered.startsWith(DEEP_LINKS.VIDEOS) ? talkNumberOf(url) : undefined;
  return number === undefined ? findTalk(url) : numberedTalk(number);
}

/** These links come from the app's own messages: one whose talk can't be had yet leads home, and to the talk from there. */
function numberedTalk(number: number): LinkTarget {
  const id = String(number);
  return {
    kind: 'route',
    record: { screen: 'VideoScreen', video_id: number },
    async open(isWanted, lookOn) {
      const talk = await lookUp('id', id);
      if (!isWanted()) return;
      if (talk) return NavigationService.navigateToVideo(talk.id, SOURCE);
      NavigationService.navigateToHome();
      if (talk === undefined) lookOn(`vyk://talks/${id}`);
    },
  };
}

async function findTalk(url: string): Promise<LinkTarget | Missing | undefined> {
  const { urlObj, talkIdentifier, searchParams } = getInfoFromDeeplinkUrl(url);
  if (!urlObj) throw new Error('Failed to parse sourceURL');
  if (!talkIdentifier) throw new Error('urlObj has no talkIdentifier');
  if (talkIdentifier === 'INVALID') return undefined;
  const field = /^\d+$/.test(talkIdentifier) ? 'id' : 'slug';
  const talk = await lookUp(field, talkIdentifier);
  if (talk === undefined) return { kind: 'missing', talkIdentifier, field };
  return talk ? { kind: 'talk', id: talk.id, slug: talk.slug, searchParams } : undefined;
}

/** null where there is no such talk; undefined while nobody can tell. */
async function lookUp(field: 'id' | 'slug', identifier: string): Promise<VideoRecord | null | undefined> {
  const database = await getLiveStoreDatabase();
  if (!database) return undefined;
  const stored = await findVideoByIdOrSlug(database, field, identifier);
  if (!stored) return fetchAndPersistVideoFromApi(database, identifier, field).catch(() => undefined);
  completeTalk(stored.id).catch((error) => report(error, { component: COMPONENT, method: 'completeTalk' }));
  return stored;
}

/** A talk of which only a part had come opens with that, and shows the rest once it is there. */
async function completeTalk(id: string): Promise<void> {
  await fetchVideosByIdsWithFallback([id], COMPONENT);
  await queryClient.invalidateQueries({ queryKey: ['video', id] });
}

/** The episode of a shared podcast link; without one the browser shows the link. */
async function findEpisode(url: string, isWanted: IsCurrent): Promise<LinkTarget | Missing | undefined> {
  try {
    const database = await getLiveStoreDatabase();
    if (!database) return { kind: 'missing' };
    const titles = await resolveMagellanPodcastLink(url);
    // Without a network the browser would only show that there is none.
    if (titles.fallbackReason && !isOnline()) return { kind: 'missing' };
    const found = titles.fallbackReason ?? (await findByTitles(database, titles));
    if (!isWanted()) return undefined;
    if (typeof found !== 'string') return found;
    logPodcastLinkFallback(url, found);
  } catch (error) {
    if (!isWanted()) return undefined;
    report(error, { component: COMPONENT, method: 'resolvePodcastLink' });
  }
  await openInBrowser(url);
  return undefined;
}

async function findByTitles(
  database: LiveStoreDatabase,
  titles: { readonly podcastTitle: string; readonly episodeTitle: string },
): Promise<LinkTarget | string> {
  const podcast = await findPodcastByTitle(database, titles.podcastTitle);
  if (!podcast) return 'podcast_not_in_catalog';
  const episode = await findLatestPodcastEpisodeByTitle(database, podcast.id, titles.episodeTitle);
  if (!episode) return 'episode_not_in_catalog';
  return {
    kind: 'route',
    record: { screen: 'PodcastDetailsScreen', podcast_id: podcast.id, episode_id: episode.id },
    open: () => NavigationService.navigateToPodcast(podcast, { episodeId: episode.id, startPlaying: true, ...SOURCE }),
  };
}

async function openInBrowser(url: string): Promise<void> {
  if (await links.openBrowser(url)) return;
  const method = 'Linking.openURL fallback';
  report(new Error('No browser took the link'), { component: COMPONENT, method, url: redactLinkForLog(url) });
}

function logPodcastLinkFallback(link: string, reason: string): void {
  const context = { component: COMPONENT, method: 'resolvePodcastLink', reason, url: redactLinkForLog(link) };
  report(new Error(`Podcast link fallback: ${reason}`), context);
}

function reportGivenUp(url: string, failedCount: number, target: LinkTarget | Missing, profile: unknown): void {
  const error = new Error('Failed to display');
  const { talkIdentifier, field } = target.kind === 'missing' ? target : {};
  report(error, {
    error,
    component: COMPONENT,
    eventUrl: redactLinkForLog(url),
    failedCount,
    ...(talkIdentifier && { talkIdentifier, field }),
    isInside: NavigationService.isInside(),
    hasProfile: Boolean(profile),
    hasRouteCallback: target.kind === 'route',
  });
}

function report(error: unknown, context: Readonly<Record<string, unknown>>): void {
  ErrorTracker.logError(error instanceof Error ? error : new Error(String(error)), { context });
}
