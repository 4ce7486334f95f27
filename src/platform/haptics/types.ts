export interface Haptics {
  /** A short pulse; silent where the device has none. */
  impact(strength: 'light' | 'medium' | 'heavy'): void;
  selection(): void;
}
