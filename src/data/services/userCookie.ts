let read: () => string | null = () => null;

/** The user store tells how to read the signed-in user's session cookie; this room is below it and can't ask. */
export function setUserCookieSource(source: () => string | null): void {
  read = source;
}

export function getUserCookie(): string | undefined {
  return read() || undefined;
}
