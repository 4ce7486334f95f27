export interface HomeRefreshResult {
  readonly success: boolean;
  /** Home shows something else than before. */
  readonly contentUpdated: boolean;
}

// not built yet: brings newer content onto the page.
export const refreshHome = (_kind: 'manual' | 'forced' = 'manual'): Promise<HomeRefreshResult> =>
  Promise.resolve({ success: false, contentUpdated: false });
