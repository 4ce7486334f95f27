// not built yet: a content sync for a home that is about to be entered.
export const requestHomeEntrySync = (_identity: string): Promise<void> => Promise.resolve();
