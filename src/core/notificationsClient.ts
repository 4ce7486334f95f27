/** This build has no notifications service of its own; sign-in and sign-out call it all the same. */
export const notificationsClient = {
  setUserId(_userId: unknown): void {},
  track(_event: string, ..._values: readonly unknown[]): void {},
  async signOut(): Promise<void> {},
};
