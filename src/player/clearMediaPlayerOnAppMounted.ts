// not built yet: there is no media-player state that could be stale.
export const clearMediaPlayerOnAppMounted = (): Promise<void> => Promise.resolve();
