/** Texts by key, kept over restarts. Always answers later, never in the same turn; values may be large (200 KB and more). */
export interface KeyValue {
  get(key: string): Promise<string | null>;
  set(key: string, value: string): Promise<void>;
  /** All pairs or none. */
  setMany(pairs: Readonly<Record<string, string>>): Promise<void>;
  remove(...keys: readonly string[]): Promise<void>;
  keys(): Promise<string[]>;
}
