// Fetches the figures of the Learning Hub into its store. An answer counts only for the account that asked, and a
// period's only while that period is the chosen one.
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { isFresh } from '@/core/isFresh';
import { createTurns } from '@/core/turns';
import { type AccountKey, type HubData, type TimeFrame, TimeFrameEnum, useLearningHubStore } from './store';
import { getAggregatedWatchHistory, LearningHubViewerUnavailableError } from './watchHistory';

const FRESH_MS = 30_000;

const hub = () => useLearningHubStore.getState().hubData;
const change = (news: Partial<HubData>) => useLearningHubStore.getState().setHubData(news);

/** The page for somebody else: nothing of the person before stays. */
export function startForAccount(allTimeAccountKey: AccountKey): void {
  change({
    loading: true,
    donutData: undefined,
    timeFrame: TimeFrameEnum.ONE_MONTH,
    allTimeTotalTalks: undefined,
    allTimeStatus: 'pending',
    allTimeAccountKey,
    periodAggregate: undefined,
  });
  const { setTopicData, setTopicTalks } = useLearningHubStore.getState();
  setTopicData(null);
  setTopicTalks([]);
}

const allTimeTurns = createTurns();
const periodTurns = createTurns();

export async function fetchAllTime({ isSilent = false } = {}): Promise<void> {
  const { allTimeAccountKey } = hub();
  const isLatest = allTimeTurns.take();
  const isCurrent = () => isLatest() && hub().allTimeAccountKey === allTimeAccountKey;
  if (!isSilent) change({ allTimeStatus: 'pending' });
  try {
    const { totalTalks } = await getAggregatedWatchHistory(TimeFrameEnum.ALL);
    if (isCurrent()) change({ allTimeTotalTalks: totalTalks, allTimeStatus: 'resolved' });
  } catch (error) {
    ErrorTracker.logError('LearningHub.allTimeWatchHistory', error);
    if (isCurrent() && !endSession(error)) change({ allTimeStatus: 'failed' });
  }
}

/** Whether only a new sign-in brings figures. Nobody asks for more until then, and those that are there stay. */
function endSession(error: unknown): boolean {
  const isOver = error instanceof LearningHubViewerUnavailableError && error.isSessionOver;
  if (isOver) change({ allTimeStatus: 'skipped', ...(!summaryOf(hub()) && { allTimeTotalTalks: undefined }) });
  return isOver;
}

/** Returns the way to call it off, which leaves nothing loading. */
export function fetchPeriod(timeFrame: TimeFrame, failureTag = 'LearningHub.fetchWatchHistory'): () => void {
  const accountKey = hub().allTimeAccountKey ?? null;
  const isLatest = periodTurns.take();
  const isWanted = () =>
    isLatest() && hub().timeFrame === timeFrame && (hub().allTimeAccountKey ?? null) === accountKey;
  change({ loading: true });
  getAggregatedWatchHistory(timeFrame).then(
    (donutData) => {
      if (!isWanted()) return;
      change({ donutData, loading: false, periodAggregate: { timeFrame, at: Date.now(), accountKey } });
    },
    (error) => {
      if (!isWanted()) return;
      ErrorTracker.logError(failureTag, error, { timeFrame });
      // The period whose figures are there: without any, the page would offer no way back to them.
      change({ loading: false, timeFrame: hub().periodAggregate?.timeFrame ?? timeFrame });
      endSession(error);
    },
  );
  return () => {
    if (!isLatest()) return;
    periodTurns.take();
    change({ loading: false });
  };
}

const isOfChosenPeriod = ({ periodAggregate, timeFrame, allTimeAccountKey }: HubData): boolean =>
  periodAggregate?.timeFrame === timeFrame && periodAggregate.accountKey === (allTimeAccountKey ?? null);

/** The figures of the chosen period; those of another one are none. */
export const summaryOf = (data: HubData) => (isOfChosenPeriod(data) ? data.donutData : undefined);

export function isPeriodFresh(): boolean {
  const data = hub();
  return isOfChosenPeriod(data) && isFresh(data.periodAggregate?.at, FRESH_MS);
}

const lacksPeriod = (data: HubData) => !data.loading && !summaryOf(data);

/** Something could not be had. */
export const isIncomplete = (data: HubData): boolean =>
  data.allTimeStatus === 'failed' || (data.allTimeStatus === 'resolved' && lacksPeriod(data));

/** What could not be had the last time. */
export function fetchMissing(): void {
  const data = hub();
  if (data.allTimeStatus === 'skipped') return;
  if (data.allTimeStatus === 'failed') void fetchAllTime();
  if (lacksPeriod(data)) fetchPeriod(data.timeFrame);
}
