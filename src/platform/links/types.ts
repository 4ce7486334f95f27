export interface Links {
  /** The address that started the app, or null. */
  initial(): Promise<string | null>;
  /** Addresses that arrive while the app runs. */
  subscribe(listener: (url: string) => void): () => void;
  canOpen(url: string): Promise<boolean>;
  /** Hands an address (web, mailto, another app) to the system; false when nothing took it. */
  open(url: string): Promise<boolean>;
  openSystemSettings(): Promise<void>;
}
