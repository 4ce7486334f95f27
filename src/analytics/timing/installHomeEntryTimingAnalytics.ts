import type { RuntimeState } from '@/core/stores/runtimeStore';

// not built yet: sends each finished measurement as an event; nothing is measured so far.
export function installHomeEntryTimingAnalytics(_getRuntime: () => RuntimeState): void {}
