export interface NotificationChannel {
  readonly id: string;
  readonly name: string;
  readonly description: string;
  /** Android's levels, 1 to 5. */
  readonly importance: number;
  readonly showBadge: boolean;
}

/** The marketing service that sends pushes and in-app messages. It answers from the device; nobody waits for its servers. */
export interface CleverTap {
  /** Notes what the user did, so that campaigns can follow it. */
  recordEvent(name: string, properties: Readonly<Record<string, unknown>>): void;
  /** Begins the profile of whoever `profile` identifies; an empty one belongs to the device. */
  signIn(profile: Readonly<Record<string, unknown>>): void;
  setProfileProperty(name: string, value: unknown): void;
  /** null when it was never set. May reject, or never answer. */
  getProfileProperty(name: string): Promise<unknown>;
  /** Android's channel for the app's notifications; one with a known id is changed. */
  createNotificationChannel(channel: NotificationChannel): void;
  registerForPush(): void;
  /**
   * Has the system ask the user. Where it no longer does, `fallbackToSettings` leads to its settings. The app is in the
   * background meanwhile; on its return `notificationPermission` knows the answer.
   */
  promptForPushPermission(fallbackToSettings: boolean): void;
  /** What a tapped notification carries, while the app runs. Returns the way to stop. */
  onNotificationClicked(listener: (payload: unknown) => void): () => void;
  /** The link of the notification whose tap started the app, or null. */
  initialLink(): Promise<string | null>;
}
