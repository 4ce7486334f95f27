// not built yet: the experiments client; every flag has its default until then.
import { GrowthBook } from '@growthbook/growthbook-react';
import { facts } from '@/platform/facts';

export interface ExperimentsClient {
  readonly ready: boolean;
  getFeatureValue<T>(key: string, fallback: T): T;
  getAttributes(): Record<string, unknown>;
  setAttributes(attributes: Record<string, unknown>): Promise<void>;
}

const neutralClient: ExperimentsClient = {
  ready: false,
  getFeatureValue: (_key, fallback) => fallback,
  getAttributes: () => ({}),
  setAttributes: () => Promise.resolve(),
};

export const GROWTHBOOK_CLIENT_KEY_STAGING = 'sdk-staging-vyk';
const GROWTHBOOK_CLIENT_KEY_PRODUCTION = 'sdk-production-vyk';

export const resolveGrowthbookClientKey = (): string =>
  facts.facts.isStaging ? GROWTHBOOK_CLIENT_KEY_STAGING : GROWTHBOOK_CLIENT_KEY_PRODUCTION;

export const useTypedGrowthBook = (): ExperimentsClient => neutralClient;
export const useTypedFeatureIsOn = (_key: string): boolean => false;
export const useTypedFeatureValue = <T>(_key: string, fallback: T): T => fallback;

const gb = new GrowthBook();

/** The app's one experiments client, and whether it has its flags. */
export const useGrowthbookSetup = (): { readonly gb: GrowthBook; readonly initialized: boolean } => ({
  gb,
  initialized: false,
});
