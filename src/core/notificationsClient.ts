// Does nothing in this app: it has no notifications service of its own. Push messages are in `notifications/`.
export const notificationsClient = {
  setUserId(_userId: unknown): void {},
  track(_event: string, ..._values: readonly unknown[]): void {},
  async signOut(): Promise<void> {},
};
