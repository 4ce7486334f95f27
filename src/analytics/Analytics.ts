// not built yet: events and properties are dropped until the client is set up.

export type EventProperties = Readonly<Record<string, unknown>>;

export const Analytics = {
  logEvent(_name: string, _properties?: EventProperties): Promise<void> {
    return Promise.resolve();
  },
  registerSuperProperties(_properties: EventProperties): void {},
  getSuperProperties: (): Promise<Record<string, unknown>> => Promise.resolve({}),
  setUserId(_id: string): void {},
  setUserProperties(_properties: EventProperties = {}): void {},
  clearUserProperties(): void {},
  setSessionSource(_source?: string): void {},
  signOut(): void {},
};
