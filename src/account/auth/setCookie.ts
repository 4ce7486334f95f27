// A comma parts two cookies only where a new name follows; the one inside "Expires=Thu, 01 Jan" does not.
const BETWEEN_COOKIES = /,(?=\s*[\w!#$%&'*+\-.^`|~]+=)/;

/** The `Cookie` header that answers the joined `Set-Cookie` headers of a response; null when they set none. */
export function parseSetCookieHeader(text: string | null | undefined): string | null {
  const pairs = (text ?? '')
    .split(BETWEEN_COOKIES)
    .map((cookie) => cookie.split(';', 1).join().trim())
    .filter((pair) => pair.includes('='));
  return pairs.join('; ') || null;
}
