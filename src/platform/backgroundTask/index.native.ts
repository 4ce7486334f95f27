/*
 * Hands work to Expo's scheduler under a name that ties `define`, `register` and `unregister`
 * together. Success is reported only once `run` has finished; a rejection passes through.
 */
import { BackgroundTaskResult, registerTaskAsync, unregisterTaskAsync } from 'expo-background-task';
import { defineTask } from 'expo-task-manager';
import type { BackgroundTask } from './types';

export const backgroundTask: BackgroundTask = {
  define(name, run) {
    defineTask(name, async () => {
      await run();
      return BackgroundTaskResult.Success;
    });
  },
  register: (name, minimumInterval) => registerTaskAsync(name, { minimumInterval }),
  unregister: (name) => unregisterTaskAsync(name),
};
