/** What the sheet answered; nothing at all on some devices when it just went away. */
export interface GoogleSignInResult {
  /** "success", or "cancelled" when the user closed the sheet. */
  readonly type?: string;
  readonly data?: { readonly idToken?: string | null } | null;
  /** Where older versions of the system's part put it. */
  readonly idToken?: string | null;
}

export interface GoogleTokens {
  readonly accessToken?: string | null;
  readonly idToken?: string | null;
}

export interface GoogleSignIn {
  /** The `code` of the failures that callers tell apart. */
  readonly failureCodes: {
    readonly cancelled: string;
    readonly inProgress: string;
    readonly noPlayServices: string;
  };
  /** Before anything else. */
  configure(): void;
  /** Whether this device remembers an account from an earlier sign-in. */
  hasPreviousSignIn(): Promise<boolean>;
  /** Forgets that account, so that the next sheet lets choose one. */
  signOut(): Promise<void>;
  /** Shows the sheet. Rejects with an error that has a `code`. */
  signIn(): Promise<GoogleSignInResult | null | undefined>;
  getTokens(): Promise<GoogleTokens>;
}
