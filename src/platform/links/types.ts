export interface Links {
  /** The address that started the app, or null. Given once: a restart in another language does not open it again. */
  initial(): Promise<string | null>;
  /** Addresses that arrive while the app runs. */
  subscribe(listener: (url: string) => void): () => void;
  canOpen(url: string): Promise<boolean>;
  /** Hands an address (web, mailto, another app) to the system; false when nothing took it. */
  open(url: string): Promise<boolean>;
  /** Shows a web address in a browser, also one that the app itself claims; false when no browser took it. */
  openBrowser(url: string): Promise<boolean>;
  openSystemSettings(): Promise<void>;
}
