import { Analytics } from '@/analytics/Analytics';
import type { RuntimeState } from '@/core/stores/runtimeStore';
import { configureHomeEntryTiming } from './homeEntryTiming';
import { markStartupHomeRendered } from './startupHomeTracker';

/** Sends each finished measurement as an event. To be called before the first view is drawn. */
export function installHomeEntryTimingAnalytics(
  getRuntime: () => Pick<RuntimeState, 'networkType' | 'isConnected'>,
): void {
  configureHomeEntryTiming((record) => {
    const { networkType, isConnected } = getRuntime();
    void Analytics.logEvent('home_entry_timing', {
      ...record,
      operating_system: 'android',
      build_mode: 'release',
      connection_type: networkType,
      has_internet: isConnected,
    });
  }, markStartupHomeRendered);
}
