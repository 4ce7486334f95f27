/** Work that the system starts now and then while the app is not in use. */
export interface BackgroundTask {
  /** To be called while the app loads: the system may start the app for the task alone. */
  define(name: string, run: () => Promise<void> | void): void;
  register(name: string, minimumIntervalMinutes: number): Promise<void>;
  unregister(name: string): Promise<void>;
}
