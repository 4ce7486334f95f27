/** The device's own cookie store, which requests use when they ask for `cookies`. */
export interface Cookies {
  /** Forgets all of them. Never rejects. */
  clear(): Promise<void>;
}
