import MixpanelMain from 'mixpanel-react-native/javascript/mixpanel-main';
import { MixpanelNetwork } from 'mixpanel-react-native/javascript/mixpanel-network';
import { MixpanelPersistent } from 'mixpanel-react-native/javascript/mixpanel-persistent';
import { MixpanelQueueManager } from 'mixpanel-react-native/javascript/mixpanel-queue';
import { appState } from '../appState';
import { http } from '../http';
import { keyValue } from '../keyValue';
import { createDelivery } from './delivery';
import { saveNowAndThen } from './saveNowAndThen';
import type { CreateMixpanel, MixpanelClient } from './types';

const EVENTS = '/track/';
const PEOPLE = '/engage/';
/** What the SDK sends at a time; these may be under way. */
const BATCH = 50;
/** Without a service the oldest of it goes. */
const LONGEST_QUEUE = 500;

const storage = {
  getItem: (key: string) => keyValue.get(key),
  setItem: (key: string, value: string) => keyValue.set(key, value),
  removeItem: (key: string) => keyValue.remove(key),
};

MixpanelNetwork.sendRequest = createDelivery(http);

async function shorten(token: string, type: string): Promise<void> {
  const queue =
    type === PEOPLE ? await MixpanelQueueManager.identifyUserQueue(token) : MixpanelQueueManager.getQueue(token, type);
  const surplus = queue.length - LONGEST_QUEUE;
  if (surplus > 0) await MixpanelQueueManager.spliceQueue(token, type, BATCH, surplus);
}

/** The service's SDK in its JavaScript mode, the same on every platform. */
export const createMixpanel: CreateMixpanel = ({ token, serverUrl, superProperties, isLogging }) => {
  // The SDK opens its storage without a token when it is left to itself, and keeps somebody called "undefined".
  const persistent = MixpanelPersistent.getInstance(storage, token);
  const saving = saveNowAndThen(persistent.saveQueue.bind(persistent));
  persistent.saveQueue = saving.save;
  const sdk = new MixpanelMain(token, true, storage);
  if (isLogging) sdk.setLoggingEnabled(token, true);

  // Until the SDK has read what it kept, that would overwrite whatever a call had changed. A failed start takes calls
  // all the same.
  const ready = Promise.all([
    sdk.initialize(token, true, false, superProperties, serverUrl),
    MixpanelQueueManager.initialize(token, EVENTS),
    MixpanelQueueManager.initialize(token, PEOPLE),
  ]).catch((error: unknown) => console.warn('[Mixpanel] could not read what it kept', error));

  const underWay = new Set<Promise<unknown>>();
  const call = <R>(work: () => Promise<R>): Promise<R> => {
    const done = ready.then(work);
    const forget = () => underWay.delete(done);
    underWay.add(done);
    done.then(forget, forget);
    return done;
  };
  const enqueue = (type: string, work: () => Promise<void>): Promise<void> =>
    call(async () => {
      await work();
      await shorten(token, type);
    });

  const client: MixpanelClient = {
    track(event, properties) {
      const time = Date.now(); // of the call, which may have to wait
      // An app that ends before it has read the answer sends its batch again; the service knows the event by this.
      const $insert_id = `${time.toString(36)}-${Math.random().toString(36).slice(2)}`;
      return enqueue(EVENTS, () => sdk.track(token, event, { time, $insert_id, ...properties }));
    },
    registerSuperProperties: (properties) => call(() => sdk.registerSuperProperties(token, properties)),
    unregisterSuperProperty: (name) => call(() => sdk.unregisterSuperProperty(token, name)),
    getSuperProperties: () => call(() => sdk.getSuperProperties(token)),
    identify: (userId) => call(() => sdk.identify(token, userId)),
    getDistinctId: () => call(() => sdk.getDistinctId(token)),
    getDeviceId: () => call(() => sdk.getDeviceId(token)),
    async flush() {
      await Promise.allSettled(underWay);
      await saving.saveAll();
      sdk.flush(token);
    },
    people: {
      set: (properties) => enqueue(PEOPLE, () => sdk.set(token, properties)),
      union: (name, values) => enqueue(PEOPLE, () => sdk.union(token, { [name]: values })),
      remove: (name, value) => enqueue(PEOPLE, () => sdk.remove(token, { [name]: value })),
    },
  };

  // The system may end an app in the background at any time.
  appState.subscribe((state) => {
    if (state === 'background') void client.flush();
  });
  return client;
};
