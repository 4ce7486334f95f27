/** For tests: a start of the app as far as home's preparation knows it, with partners that do as they are told. */
import { setImmediate as turn } from 'node:timers/promises';
import { QueryClient } from '@tanstack/react-query';
import { vi } from 'vitest';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { keyValue as deviceKeyValue } from '@/platform/keyValue';
import type { KeyValue } from '@/platform/keyValue/types';
import { createHomePreparation } from './createHomePreparation';
import type { HomeData } from './snapshot';
import { homeData } from './testHome';

/** Lets storage and all that waits for it finish. */
async function rest(): Promise<void> {
  for (let turns = 0; turns < 40; turns++) await turn();
}

export async function pass(ms = 0): Promise<void> {
  await rest();
  await vi.advanceTimersByTimeAsync(ms);
  await rest();
}

export const after =
  <T>(ms: number, answer: T) =>
  () =>
    new Promise<T>((resolve) => setTimeout(resolve, ms, answer));

/** A device of its own, beside the one that all others start on. */
export function anotherDevice(): KeyValue {
  const pairs = new Map<string, string>();
  return {
    get: async (key) => pairs.get(key) ?? null,
    set: async (key, value) => void pairs.set(key, value),
    setMany: async (added) => Object.entries(added).forEach(([key, value]) => void pairs.set(key, value)),
    remove: async (...keys) => keys.forEach((key) => void pairs.delete(key)),
    keys: async () => [...pairs.keys()],
  };
}

interface Start {
  readonly keyValue?: KeyValue;
  readonly isConnected?: boolean | undefined;
}

export function startHome({ keyValue = deviceKeyValue, isConnected = true }: Start = {}) {
  const queryClient = new QueryClient();
  const appState = { subscribe: () => () => {} };
  const home = createHomePreparation({ keyValue, queryClient, appState });
  const logError = vi.spyOn(ErrorTracker, 'logError').mockReset().mockReturnValue();
  const partners = {
    catalogue: homeData() as HomeData,
    sync: vi.fn<() => Promise<boolean>>(async () => true),
    /** The recommendations that the next attempt brings, or none when it shall fail. */
    recommendations: [] as readonly (string | number)[] | null,
    /** Talks that have left the catalogue. */
    withdrawn: new Set<string>(),
    logError,
  };
  /** As the app does it: the talks by id where the catalogue has them. */
  home.registerHomeDataResolver(async (ids) => {
    const { catalogue } = partners;
    const known = new Map(catalogue.userRecommendedVideos.map((video) => [video.id, video]));
    return { ...catalogue, userRecommendedVideos: ids.flatMap((id) => known.get(id) ?? []) };
  });
  home.registerHomeTalkFinder(async (ids) => ids.filter((id) => !partners.withdrawn.has(id)));
  home.registerHomeSyncRequester(async () => {
    const isSynced = await partners.sync();
    if (isSynced) void home.refreshHomeEnrichmentAfterSync();
    return isSynced;
  });
  const enrich = vi.fn(async (identity: string) => {
    const attempt = home.beginHomeEnrichment(identity);
    await new Promise((resolve) => setTimeout(resolve, 100));
    if (partners.recommendations) return home.completeHomeEnrichment(identity, attempt, partners.recommendations);
    home.failHomeEnrichment(identity, attempt);
    throw new Error('no recommendations');
  });
  home.setHomeOnline(isConnected);
  return Object.assign(partners, home, { enrich, queryClient, state: home.getHomePreparationState });
}
