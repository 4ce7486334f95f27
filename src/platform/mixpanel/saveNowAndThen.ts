import type { Persistent } from 'mixpanel-react-native/javascript/mixpanel-persistent';
import { appState } from '../appState';

type SaveQueue = Persistent['saveQueue'];

/** As long as the service takes its events a queue is short, and safe at once. */
const SHORT_QUEUE = 50;
const REST_MS = 10_000;

/**
 * A queue that grows while a network refuses the service's host is written every ten seconds, not whole at each event; at
 * once where the app isn't looked at, since the system may end it there.
 */
export function saveNowAndThen(save: SaveQueue): { readonly save: SaveQueue; saveAll(): Promise<void> } {
  const waiting = new Map<string, Parameters<SaveQueue>>();
  let timer: ReturnType<typeof setTimeout> | undefined;

  const saveAll = async () => {
    clearTimeout(timer);
    timer = undefined;
    const queues = [...waiting.values()];
    waiting.clear();
    await Promise.all(queues.map((queue) => save(...queue)));
  };
  return {
    saveAll,
    async save(token, type, queue) {
      const isUrgent = queue.length <= SHORT_QUEUE || appState.current() !== 'active';
      if (isUrgent) {
        waiting.delete(type);
        return save(token, type, queue);
      }
      waiting.set(type, [token, type, queue]);
      timer ??= setTimeout(() => void saveAll().catch(() => {}), REST_MS); // the next one writes it all
    },
  };
}
