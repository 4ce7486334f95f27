import { facts } from '@/platform/facts';

const ANDROID_ASKS_FROM = 33; // Android 13

export interface SubPreferences {
  readonly newsUpdates: boolean;
  readonly personalizedRecs: boolean;
}

export function deriveGlobalState(
  isGranted: boolean,
  { newsUpdates, personalizedRecs }: SubPreferences,
): 'on' | 'soft_on' | 'off' {
  if (!isGranted || !(newsUpdates || personalizedRecs)) return 'off';
  return newsUpdates && personalizedRecs ? 'on' : 'soft_on';
}

// not built yet: the messaging service's profile of this user.
const operations = {
  /** The system wants to be asked before it lets the app post notifications. */
  needsNotifRuntimePermission: facts.facts.os === 'android' && facts.facts.apiLevel >= ANDROID_ASKS_FROM,
  updateProperty(_name: string, _value: unknown): void {},
  handleNotificationPermission: (_isGranted: boolean): Promise<void> => Promise.resolve(),
  syncGrantedSubPreferences: (): Promise<void> => Promise.resolve(),
};

export const useClevertap = () => operations;
