/*
 * Reads the watched talks of a time frame and sums them up as totals and at most five topic
 * groups. getAggregatedWatchHistory joins the two halves: fetchAllWatchedVideos follows the cursor
 * from page to page, and aggregateWatchHistorySummary counts the edges without any request. A page
 * that fails rejects the whole call, so pages read before it are not passed off as a full result.
 * Reaching the page cap is only logged, and the talks read so far are counted.
 */
import { addDays } from 'date-fns/addDays';
import { format } from 'date-fns/format';
import { subMonths } from 'date-fns/subMonths';
import { subYears } from 'date-fns/subYears';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { client, getUserCookie } from '@/data/services/graphql';
import { type LearningHubDonutData, LearningHubDonutDataDocument } from '@/data/services/operations';
import { type TimeFrame, TimeFrameEnum, type WatchedTopic, type WatchHistorySummary } from './store';

/**
 * With PAGE_SIZE at 300 this allows up to 6,000 edges before reading stops.
 */
export const MAX_WATCH_HISTORY_PAGES = 20;
const PAGE_SIZE = 300;
const TOP_TOPICS = 4;

type Viewer = NonNullable<LearningHubDonutData['viewer']>;
type WatchedVideos = NonNullable<Viewer['watchedVideos']>;
type Edge = NonNullable<NonNullable<WatchedVideos['edges']>[number]>;

interface PageVariables {
  readonly watchedBefore?: string;
  readonly watchedAfter?: string;
  readonly first: number;
  readonly after: string | null;
  readonly videosFirst: number;
}

/** The service answered, but not as to somebody who is signed in. */
export class LearningHubViewerUnavailableError extends Error {
  override readonly name = 'LearningHubViewerUnavailableError';
  constructor(
    message = 'LearningHub.viewerUnavailable: no viewer in response',
    readonly graphQLErrors: readonly string[] = [],
    /** It says so itself: nobody is signed in with this session. */
    readonly isSessionOver = false,
  ) {
    super(message);
  }
}

/** From a month or a year ago to tomorrow, by the device's own calendar. */
export function getTimeFrameDates(timeFrame: TimeFrame | string): { watchedBefore?: string; watchedAfter?: string } {
  const today = new Date();
  // The cast only satisfies the type of the lookup. 'all' and unknown strings find no function
  // here and get an empty object, which means no date limits.
  const start = { [TimeFrameEnum.ONE_MONTH]: subMonths, [TimeFrameEnum.ONE_YEAR]: subYears }[timeFrame as '1yr'];
  if (!start) return {};
  const asDate = (day: Date) => format(day, 'yyyy-MM-dd');
  // On 31 March 2024 a month gives 2024-02-29 to 2024-04-01, since subMonths falls back to the
  // last day of a shorter month.
  return { watchedBefore: asDate(addDays(today, 1)), watchedAfter: asDate(start(today, 1)) };
}

/**
 * cookie has no effect unless sendsCookie is true; otherwise no header is added here.
 */
export async function fetchWatchedVideosPage(
  variables: PageVariables,
  sendsCookie = false,
  cookie?: string | null,
): Promise<WatchedVideos> {
  // With errorPolicy 'all', GraphQL errors come back beside the data instead of being thrown, and
  // the checks below need both.
  const { data, errors } = await client.query({
    query: LearningHubDonutDataDocument,
    variables,
    fetchPolicy: 'no-cache',
    errorPolicy: 'all',
    ...(sendsCookie && { context: { headers: { cookie } } }),
  });
  // An error without a text still has to count as one, because an empty list is read below as a
  // clean answer.
  const messages = (errors ?? []).map(({ message }) => message || 'unknown');
  if (!data?.viewer) {
    // Only an explicit null without errors ends the session. Missing data, or a null that comes
    // with errors, may pass, so figures.ts treats it as a failure that can be tried again.
    const isSessionOver = data?.viewer === null && messages.length === 0;
    throw new LearningHubViewerUnavailableError(undefined, messages, isSessionOver);
  }
  if (!data.viewer.watchedVideos) {
    const message = 'LearningHub.viewerUnavailable: viewer present but watchedVideos missing';
    throw new LearningHubViewerUnavailableError(message, messages);
  }
  return data.viewer.watchedVideos;
}

/** Everything that was watched in a time frame, as far as the cap of pages goes. */
export async function fetchAllWatchedVideos(
  timeFrame: TimeFrame,
  sendsCookie = false,
  cookie?: string | null,
  pageSize = PAGE_SIZE,
): Promise<readonly Edge[]> {
  // Worked out once, so that all pages share the same limits even if midnight passes between two
  // requests.
  const dates = getTimeFrameDates(timeFrame);
  const watched: Edge[] = [];
  let after: string | null = null;
  try {
    for (let page = 0; page < MAX_WATCH_HISTORY_PAGES; page++) {
      const variables = { ...dates, first: pageSize, after, videosFirst: pageSize };
      const { edges, pageInfo } = await fetchWatchedVideosPage(variables, sendsCookie, cookie);
      if (!edges) return watched;
      watched.push(...edges.filter((edge) => edge !== null && edge !== undefined));
      // An empty cursor becomes null and ends the loop; sent as it is, null would ask for the
      // first page again.
      after = pageInfo.endCursor || null;
      if (!pageInfo.hasNextPage || after === null) return watched;
    }
  } catch (error) {
    if (error instanceof LearningHubViewerUnavailableError) reportMissingViewer(error, timeFrame);
    throw error;
  }
  // Reached only when the last allowed page still offers another one with a cursor.
  const pages = MAX_WATCH_HISTORY_PAGES;
  const message = `Stopped after ${pages} pages of watch history with more still offered (${watched.length} talks so far)`;
  ErrorTracker.logError('LearningHub.historyPageCap', new Error(message), { timeFrame, pages, talks: watched.length });
  return watched;
}

function sessionCookieCount(): number {
  try {
    return (getUserCookie() ?? '').split(';').filter((part) => part.trim() !== '').length;
  } catch {
    // A cookie that can't be read must not replace the error that is being reported.
    return 0;
  }
}

function reportMissingViewer(error: LearningHubViewerUnavailableError, timeFrame: TimeFrame): void {
  const { graphQLErrors } = error;
  const context = { timeFrame, cookieCount: sessionCookieCount(), graphQLErrors };
  ErrorTracker.logError('LearningHub.viewerUnavailable', error, context);
}

/**
 * Makes the list writable, so that talks can be pushed while counting.
 */
interface Counted extends WatchedTopic {
  readonly videoIds: { readonly id: string; readonly topic: unknown }[];
}

/**
 * True for '0' and '42', false for '07' and '-1'. These are the keys that JavaScript objects list
 * first, in ascending order.
 */
const isCanonicalNumber = (key: string) => /^(0|[1-9]\d*)$/.test(key) && Number(key) < 2 ** 32 - 1;

/** Each talk counts once, under its topic; topics with as many talks stand in the order of their numbers. */
export function aggregateWatchHistorySummary(edges: readonly (Edge | null)[]): WatchHistorySummary {
  const seen = new Set<string>();
  const topics = new Map<string, Counted>();
  for (const edge of edges) {
    const node = edge?.node;
    if (!node || seen.has(node.id)) continue;
    // Marked before the topic is looked at, so a talk without one still counts in totalTalks.
    // Edges for talks A, A and B, where B has no topic, give two talks and one topic.
    seen.add(node.id);
    const topic = node.learningProductTopic;
    if (!topic) continue;
    const id = String(topic.id);
    const counted = topics.get(id) ?? { id, name: topic.name ?? '', slug: topic.slug ?? '', count: 0, videoIds: [] };
    counted.videoIds.push({ id: node.id, topic });
    topics.set(id, counted);
  }
  const listed = [...topics.values()].map((topic): WatchedTopic => ({ ...topic, count: topic.videoIds.length }));
  const numbered = listed.filter(({ id }) => isCanonicalNumber(id)).sort((a, b) => Number(a.id) - Number(b.id));
  // The sort is stable, so ties keep the order from before: topics '10' and '9' with five talks
  // each come out as '9', '10'. Ids that are not plain numbers follow in the order they were first
  // met.
  const sorted = [...numbered, ...listed.filter(({ id }) => !isCanonicalNumber(id))].sort((a, b) => b.count - a.count);
  const rest = sorted.slice(TOP_TOPICS);
  const other: WatchedTopic = {
    id: 'other',
    name: 'Other',
    slug: 'other',
    count: rest.reduce((sum, { count }) => sum + count, 0),
    videoIds: rest.flatMap(({ videoIds }) => videoIds),
  };
  // Counts of 9, 7, 5, 4, 2 and 1 give four top topics and one 'other' of 3, while totalTopics
  // stays 6. A lone fifth topic keeps its own id and name.
  return {
    totalTalks: seen.size,
    totalTopics: sorted.length,
    topTopics: sorted.slice(0, TOP_TOPICS),
    otherTopics: rest.length > 1 ? [other] : rest,
  };
}

export const getAggregatedWatchHistory = async (
  timeFrame: TimeFrame,
  sendsCookie = false,
  cookie?: string | null,
): Promise<WatchHistorySummary> =>
  aggregateWatchHistorySummary(await fetchAllWatchedVideos(timeFrame, sendsCookie, cookie));
