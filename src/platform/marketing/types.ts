export type ProfileVariables = Readonly<Record<string, unknown>>;

/**
 * The marketing service's SDK, which knows one user of this device at a time. A call may be slow or never end; before
 * the SDK has been started it rejects with a text that names `startEngine`.
 */
export interface Marketing {
  /** What the service keeps of the user. */
  getProfileVariables(): Promise<ProfileVariables | null>;
  /** Takes the place of everything that was kept. */
  setProfileVariables(variables: ProfileVariables): Promise<void>;
  setUserId(id: string): Promise<void>;
  setUserEmail(email: string): Promise<void>;
  /** Someone has signed in here; the empty text says that the device is nobody's any more. */
  logRegistrationEvent(userId: string): Promise<void>;
  trackPageview(url: string, tags: readonly string[]): Promise<void>;
  getDeviceId(): Promise<string | null>;
}
