// not built yet: opens the links that start the app or arrive while it runs.
export const DeepLinksHandler = (): null => null;
