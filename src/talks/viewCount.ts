import { focusManager, onlineManager } from '@tanstack/react-query';
import { inArray } from 'drizzle-orm';
import { useRef } from 'react';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { isFresh } from '@/core/isFresh';
import { toError } from '@/core/toError';
import { getLiveStoreDatabase } from '@/data/database/front';
import { type LiveStoreDatabase, videoViewCount } from '@/data/database/schema';
import { queryClient } from '@/data/queries/client';
import { gather } from '@/data/queries/gather';
import { type DatabaseQueryResult, useDatabaseQuery } from '@/data/queries/useDatabaseQuery';
import { restAfter } from '@/data/queries/useServiceQuery';
import { createOrUpdateVideoViewCount, type VideoViewCountRecord } from '@/data/queries/videos';
import { devicesApi } from '@/data/services/devicesApi';
import { isAnswered } from './isAnswered';

/** Every card that is drawn asks for its talk's count; nobody minds one that is a few hours old. */
const FRESH_MS = 21_600_000;

const recordOf = gather(async (database, ids) => {
  const records = await database
    .select()
    .from(videoViewCount)
    .where(inArray(videoViewCount.id, [...ids]));
  return new Map(records.map((record) => [record.id, record]));
});

export const viewCountQueryKey = (videoId: string) => ['video', videoId, 'viewCount'] as const;

export const readViewCount = async (database: LiveStoreDatabase, videoId: string) =>
  (await recordOf(database, videoId))?.viewCount ?? null;

/** The stored count; null while none is stored. */
export function useVideoViewCount(videoId: string | number | null | undefined): DatabaseQueryResult<number | null> {
  const id = String(videoId ?? '');
  return useDatabaseQuery(viewCountQueryKey(id), (database) => readViewCount(database, id), { enabled: id !== '' });
}

export { useVideoViewCount as useVideoViewCountFromVideo };

/**
 * The first count of a talk comes in late and often takes a line of its own. Its room is there before it, and stays where
 * the talk turns out to have few views: what lies below doesn't move.
 */
export function useIsRoomKept(videoId: string | undefined, count: number | null | undefined): boolean {
  const late = useRef<string>(undefined);
  if (count === null) late.current = videoId;
  return count === undefined || late.current === videoId;
}

export const isViewCountFresh = (
  stored: Pick<VideoViewCountRecord, 'viewCount' | 'updatedAt'> | null,
  nowMs?: number,
): boolean => stored !== null && stored.viewCount > 0 && isFresh(stored.updatedAt, FRESH_MS, nowMs);

/**
 * A phone lets few requests go to one host at a time, and likes, profiles and sign-ins go to the same one: the counts of
 * a whole page of cards must not stand in their way.
 */
const MOST_REQUESTS = 3;
let requests = 0;
/** How many cards wait for the count of a talk, in the order of the cards. */
const wanted = new Map<string, number>();
const asked = new Set<string>();

/** Since the last answer. After each, no count is asked for until the rest is over. */
let failures = 0;
let isResting = false;
let restTimer: ReturnType<typeof setTimeout> | undefined;

/**
 * Asks the service for the count of a card's talk unless a fresh one is stored. A failure is no answer: it is asked again
 * until there is one, or until the card is gone and calls what this returns.
 */
export function updateVideoViews(videoId: string | number | null | undefined): () => void {
  const id = String(videoId ?? '');
  let isGone = false;
  let isWanted = false;
  const wantUnlessFresh = async () => {
    const database = id ? await getLiveStoreDatabase() : null;
    if (!database || isViewCountFresh((await recordOf(database, id)) ?? null) || isGone) return;
    isWanted = true;
    wanted.set(id, (wanted.get(id) ?? 0) + 1);
    askForWanted();
  };
  wantUnlessFresh().catch((error) => report(error, id));
  return () => {
    isGone = true;
    if (!isWanted) return;
    const others = (wanted.get(id) ?? 1) - 1;
    if (others > 0) wanted.set(id, others);
    else wanted.delete(id);
  };
}

function askForWanted(): void {
  while (!isResting && requests < MOST_REQUESTS && wanted.size > asked.size) void askInTurn();
}

async function askInTurn(): Promise<void> {
  requests += 1;
  for (const id of wanted.keys()) {
    if (isResting) break;
    if (asked.has(id)) continue;
    asked.add(id);
    const isDone = await fetchCount(id).catch((error) => {
      report(error, id);
      return true;
    });
    asked.delete(id);
    const cards = wanted.get(id);
    wanted.delete(id);
    if (isDone) {
      failures = 0;
    } else {
      // Behind the others: a talk whose count is always refused would keep them from theirs.
      if (cards) wanted.set(id, cards);
      pause();
    }
  }
  requests -= 1;
}

/** False when there was no answer. */
async function fetchCount(id: string): Promise<boolean> {
  const answer = await devicesApi.getViewsById(id);
  if (!isAnswered(answer)) return false;
  const database = await getLiveStoreDatabase();
  if (!database || typeof answer.data?.value !== 'number') return true;
  await createOrUpdateVideoViewCount(database, id, answer.data.value);
  await queryClient.invalidateQueries({ queryKey: viewCountQueryKey(id) });
  return true;
}

function pause(): void {
  if (isResting) return;
  isResting = true;
  failures += 1;
  restTimer = setTimeout(goOn, restAfter(failures));
}

/** At once when the network returns or somebody comes back to the app. */
function goOn(): void {
  if (!isResting || !onlineManager.isOnline() || !focusManager.isFocused()) return;
  clearTimeout(restTimer);
  isResting = false;
  askForWanted();
}
onlineManager.subscribe(goOn);
focusManager.subscribe(goOn);

const report = (error: unknown, videoId: string) =>
  ErrorTracker.logError(toError(error), { context: { service: 'updateVideoViews', videoId } });
