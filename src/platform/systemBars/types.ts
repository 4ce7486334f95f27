export interface SystemBars {
  setStatusBar(look: {
    readonly style?: 'light' | 'dark';
    readonly hidden?: boolean;
    readonly animated?: boolean;
  }): void;
  setNavigationBar(look: { readonly style?: 'light' | 'dark'; readonly hidden?: boolean }): Promise<void>;
}
