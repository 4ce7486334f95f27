/** What the sheet gave; the app hands it on as it is. */
export interface AppleCredential {
  readonly identityToken: string | null;
  readonly authorizationCode: string | null;
  /** The text that was handed in. */
  readonly state: string | null;
  readonly [member: string]: unknown;
}

export interface AppleSignIn {
  /** The `code` of the failure when the user closed the sheet. */
  readonly cancelledCode: string;
  /** Asks for the e-mail address and the full name. Rejects also where the device offers no such sign-in. */
  signIn(state: string | undefined): Promise<AppleCredential>;
}
