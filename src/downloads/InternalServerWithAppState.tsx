// not built yet: serves downloaded talks to the player while the app is in use.
export const InternalServerWithAppState = (): null => null;
