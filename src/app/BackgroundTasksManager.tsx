import { useEffect } from 'react';
import { Analytics } from '@/analytics/Analytics';
import { backgroundTask } from '@/platform/backgroundTask';

const TASK = 'BACKGROUND_DATA_SYNC';
const MINIMUM_INTERVAL_MINUTES = 240;

// While the app loads: the system may start it for the task alone, without ever drawing it.
backgroundTask.define(TASK, () => Analytics.setUserProperties({ backgroundTask: 'T' }));

/** Keeps the app's background task registered. Not every device grants one, and the app does without. */
export function BackgroundTasksManager(): null {
  useEffect(() => {
    backgroundTask.register(TASK, MINIMUM_INTERVAL_MINUTES).catch(() => {});
    return () => void backgroundTask.unregister(TASK).catch(() => {});
  }, []);
  return null;
}
