export type PropertySet = Readonly<Record<string, unknown>>;

export interface MixpanelSettings {
  /** Names the project. */
  readonly token: string;
  readonly serverUrl: string;
  /** Properties that every event carries from the first one on. */
  readonly superProperties: PropertySet;
  /** Whether the SDK tells the console what it does. */
  readonly isLogging: boolean;
}

/**
 * The product analytics service. Calls are taken at once, in their order, and kept until the service has them; a
 * fulfilled call is one that was taken, not one that was delivered. Updates of a person wait until somebody is
 * identified.
 */
export interface MixpanelClient {
  track(event: string, properties: PropertySet): Promise<void>;
  registerSuperProperties(properties: PropertySet): Promise<void>;
  unregisterSuperProperty(name: string): Promise<void>;
  getSuperProperties(): Promise<PropertySet | null | undefined>;
  identify(userId: string): Promise<void>;
  getDistinctId(): Promise<string>;
  getDeviceId(): Promise<string>;
  /** Sends what waits, the calls before this one included. */
  flush(): Promise<void>;
  readonly people: {
    set(properties: PropertySet): Promise<void>;
    /** Adds those values that the list doesn't have yet. */
    union(name: string, values: readonly unknown[]): Promise<void>;
    remove(name: string, value: unknown): Promise<void>;
  };
}

export type CreateMixpanel = (settings: MixpanelSettings) => MixpanelClient;
