import {
  configureCache,
  type Experiment,
  type FeatureResult,
  GrowthBook,
  type Result,
  setPolyfills,
  useFeatureIsOn,
  useFeatureValue,
  useGrowthBook,
} from '@growthbook/growthbook-react';
import { useEffect } from 'react';
import '@/core/globals';
import { GROWTHBOOK_FEATURES_CACHE_KEY } from '@/core/constants';
import { logWithColor } from '@/data/database/log';
import { appState } from '@/platform/appState';
import { EventSource } from '@/platform/eventSource';
import { HOSTS } from '@/platform/hosts';
import { keyValue } from '@/platform/keyValue';
import { Analytics } from './Analytics';

/** Keys name an environment of the experiments service and open nothing. */
export const GROWTHBOOK_CLIENT_KEY_PRODUCTION = 'sdk-q7Lw2ZtK9xVb4RmN';
export const GROWTHBOOK_CLIENT_KEY_STAGING = 'sdk-h3Yc8PdF5sJa1GuE';

export const resolveGrowthbookClientKey = (): string =>
  __STAGING__ ? GROWTHBOOK_CLIENT_KEY_STAGING : GROWTHBOOK_CLIENT_KEY_PRODUCTION;

type PlainValue = string | number | boolean | null;

/** A flag may hold anything; analytics counts plain values. */
export function normalizeAnalyticsValue(value: unknown): PlainValue {
  if (value === null || value === undefined) return null;
  if (typeof value === 'boolean' || typeof value === 'number' || typeof value === 'string') return value;
  try {
    return JSON.stringify(value) ?? String(value);
  } catch {
    return String(value);
  }
}

export function trackExposure({ key }: Pick<Experiment<unknown>, 'key'>, result: Result<unknown>): void {
  const variationName = normalizeAnalyticsValue(result.value) ?? result.key;
  void Analytics.logEvent('Experiment Viewed', {
    experimentId: key,
    variationId: result.key,
    featureId: result.featureId || undefined,
    variationName,
  });
  void Analytics.registerSuperProperties({ [`experiment_${key}`]: variationName });
  void Analytics.recordExperimentExposure(key, variationName);
  console.log('Experiment Viewed', { experimentId: key, variationId: result.key, variationName });
}

export function trackFeatureUsage(key: string, { source, ruleId, on, value }: FeatureResult<unknown>): void {
  void Analytics.logEvent('growthbook_feature_usage', {
    feature_key: key,
    feature_source: source,
    feature_rule_id: ruleId || undefined,
    feature_on: on,
    feature_value: normalizeAnalyticsValue(value),
  });
}

setPolyfills({
  // Flags that change while the app runs arrive through it.
  EventSource,
  localStorage: {
    getItem: (key: string) => keyValue.get(key),
    setItem: (key: string, value: string) => keyValue.set(key, value),
  },
});
const STALE_AFTER_MS = 60_000;
configureCache({ cacheKey: GROWTHBOOK_FEATURES_CACHE_KEY, staleTTL: STALE_AFTER_MS, maxAge: 86_400_000 });

/** Then home is drawn with the flags of the last run. */
const LONGEST_WAIT_MS = 5_000;

const gb = new GrowthBook({
  apiHost: HOSTS.flags,
  clientKey: resolveGrowthbookClientKey(),
  enableDevMode: false,
  trackingCallback: trackExposure,
  onFeatureUsage: trackFeatureUsage,
});

type Payload = Parameters<GrowthBook['setPayload']>[0];

/** What the service answered last, however long ago: the client itself forgets it after a day. */
async function readLastAnswer(): Promise<{ readonly payload?: Payload; readonly isFromFuture?: boolean }> {
  try {
    const entries = JSON.parse((await keyValue.get(GROWTHBOOK_FEATURES_CACHE_KEY)) ?? '[]');
    const [, entry] = entries.find(([key]: [string]) => key.endsWith(`||${resolveGrowthbookClientKey()}`)) ?? [];
    if (!entry?.data?.features) return {};
    return { payload: entry.data, isFromFuture: Date.parse(entry.staleAt) > Date.now() + STALE_AFTER_MS };
  } catch {
    return {};
  }
}

/** For a first start, which has no flags of an earlier run to go by: each return to the app asks until they are there. */
function askOnReturn(): void {
  const stop = appState.subscribe(async (state) => {
    if (state !== 'active') return;
    await gb.refreshFeatures();
    if (gb.getPayload().features) stop();
  });
}

async function initGrowthBook(isShown: () => boolean): Promise<void> {
  try {
    const { payload: last, isFromFuture } = await readLastAnswer();
    // Noted by a clock that was ahead, an answer would count as fresh until then.
    const result = await gb.init({ streaming: true, timeout: last && LONGEST_WAIT_MS, skipCache: isFromFuture });
    // Without an answer the client takes it that there are no flags. Nobody has seen that yet.
    if (!result.success && last) await gb.setPayload(last);
    else if (!result.success) askOnReturn();
    if (!isShown()) return;
    if (result.success) logWithColor('[GrowthBook] SDK initialized successfully', 'green');
    else console.error('[GrowthBook] SDK initialization failed', result);
  } catch (error) {
    console.error('[GrowthBook] Error initializing SDK:', error);
  }
}

/** The app's one experiments client. It fetches its flags when the calling view first shows. */
export function useGrowthbookSetup(): { readonly gb: GrowthBook } {
  useEffect(() => {
    let isShown = true;
    void initGrowthBook(() => isShown);
    return () => {
      isShown = false;
    };
  }, []);
  return { gb };
}

export const useTypedGrowthBook = (): GrowthBook => useGrowthBook();
export const useTypedFeatureIsOn = (key: string): boolean => useFeatureIsOn(key);
export const useTypedFeatureValue = <T extends string | number | boolean>(key: string, fallback: T) =>
  useFeatureValue(key, fallback);
