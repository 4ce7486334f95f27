// The inner modules of the SDK that its own declarations leave out.
declare module 'mixpanel-react-native/javascript/mixpanel-network' {
  export interface Batch {
    readonly endpoint: string;
    readonly data: readonly unknown[];
    readonly serverURL: string;
    readonly useIPAddressForGeoLocation: boolean;
  }
  export const MixpanelNetwork: { sendRequest(batch: Batch): Promise<unknown> };
}

declare module 'mixpanel-react-native/javascript/mixpanel-queue' {
  export const MixpanelQueueManager: {
    initialize(token: string, type: string): Promise<void>;
    getQueue(token: string, type: string): readonly unknown[];
    spliceQueue(token: string, type: string, start: number, count: number): Promise<void>;
    /** Answers with all updates of people, also those that wait for an identity. */
    identifyUserQueue(token: string): Promise<readonly unknown[]>;
  };
}

declare module 'mixpanel-react-native/javascript/mixpanel-persistent' {
  export interface Persistent {
    /** Writes the whole queue to the device; the SDK calls it at each change. */
    saveQueue(token: string, type: string, queue: readonly unknown[]): Promise<void>;
  }
  export const MixpanelPersistent: { getInstance(storage: object, token: string): Persistent };
}

/** The SDK in JavaScript. Unlike the class in front of it, it tells when a call is done. */
declare module 'mixpanel-react-native/javascript/mixpanel-main' {
  type Properties = Readonly<Record<string, unknown>>;
  export default class MixpanelMain {
    constructor(
      token: string,
      trackAutomaticEvents: boolean,
      storage: {
        getItem(key: string): Promise<string | null>;
        setItem(key: string, value: string): Promise<void>;
        removeItem(key: string): Promise<void>;
      },
    );
    initialize(
      token: string,
      trackAutomaticEvents: boolean,
      optOutTrackingDefault: boolean,
      superProperties: Properties,
      serverURL: string,
    ): Promise<void>;
    setLoggingEnabled(token: string, isEnabled: boolean): void;
    track(token: string, event: string, properties: Properties): Promise<void>;
    registerSuperProperties(token: string, properties: Properties): Promise<void>;
    unregisterSuperProperty(token: string, name: string): Promise<void>;
    getSuperProperties(token: string): Promise<Properties | null | undefined>;
    identify(token: string, userId: string): Promise<void>;
    getDistinctId(token: string): Promise<string>;
    getDeviceId(token: string): Promise<string>;
    flush(token: string): void;
    set(token: string, properties: Properties): Promise<void>;
    union(token: string, properties: Properties): Promise<void>;
    remove(token: string, properties: Properties): Promise<void>;
  }
}
