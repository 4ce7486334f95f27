import { randomUUID } from 'node:crypto';

/** Each form page hands out a token that one later request may use, and only together with the page's cookie. */
export interface FormTokens {
  /** `session` is the visitor's cookie; a new one when there is none. */
  issue(session: string | undefined): { readonly token: string; readonly session: string };
  /** True once. */
  use(token: string | null, session: string | undefined): boolean;
}

export function createFormTokens(): FormTokens {
  const sessionOf = new Map<string, string>();
  return {
    issue(session = randomUUID()) {
      const token = randomUUID();
      sessionOf.set(token, session);
      return { token, session };
    },
    use(token, session) {
      if (!token || !session || sessionOf.get(token) !== session) return false;
      return sessionOf.delete(token);
    },
  };
}
