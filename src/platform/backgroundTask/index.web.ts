import { addSwitch, passFault, recordCall } from '../testConsole';
import type { BackgroundTask } from './types';

const FACILITY = 'backgroundTask';
const tasks = new Map<string, () => Promise<void> | void>();

/** A page gets no time in the background, so a task runs when it is asked to: `__platform.runBackgroundTask(name)`. */
addSwitch('runBackgroundTask', async (name: string) => {
  const run = tasks.get(name);
  if (!run) throw new Error(`No background task "${name}"; there are: ${[...tasks.keys()].join(', ') || 'none'}`);
  await run();
});

export const backgroundTask: BackgroundTask = {
  define(name, run) {
    tasks.set(name, run);
  },
  async register(name, minimumIntervalMinutes) {
    await passFault(FACILITY, 'register');
    recordCall(FACILITY, 'register', [name, minimumIntervalMinutes]);
  },
  async unregister(name) {
    recordCall(FACILITY, 'unregister', [name]);
  },
};
