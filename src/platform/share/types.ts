export type ShareOutcome =
  | { readonly outcome: 'shared'; readonly message: string }
  | { readonly outcome: 'notShared' }
  | { readonly outcome: 'dismissed' }
  | { readonly outcome: 'failed'; readonly message: string };

export interface Share {
  /** Opens the system's share sheet with one text. */
  share(text: string): Promise<ShareOutcome>;
}
