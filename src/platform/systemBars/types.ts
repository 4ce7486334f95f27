export interface SystemBars {
  setStatusBar(look: {
    /** The colour of the signs: "light" ones belong on a dark ground. */
    readonly style?: 'light' | 'dark';
    /** The ground behind the signs, where the device draws one. */
    readonly color?: string;
    readonly hidden?: boolean;
    /** Fades instead of jumping. */
    readonly animated?: boolean;
  }): void;
  setNavigationBar(look: { readonly style?: 'light' | 'dark'; readonly hidden?: boolean }): Promise<void>;
}
