export interface LayoutDirection {
  /** The direction in which this run of the app is laid out. */
  isRtl(): boolean;
  /** Takes effect at the next start and holds from then on. */
  force(direction: 'ltr' | 'rtl'): Promise<void>;
  /** Starts the app anew. */
  restart(): void;
}
