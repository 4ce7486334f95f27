/** What the locale provider needs of rooms above this one. The shell fills it in before anything is drawn. */
export interface LocaleNeighbours {
  /** The store that keeps the user's choice of language. */
  readonly settings: LocaleSettings;
  /** Adds to what is sent with every later analytics event. */
  registerSuperProperties(properties: { readonly system_language: string }): unknown;
  /** What plays ends, and its place is kept. */
  closePlayers(): void;
}

export interface LocaleSettings {
  getState(): { readonly appLocale?: string | null };
  subscribe(listener: () => void): () => void;
  /** Whether the saved choice has been read. Absent for a store that is not saved. */
  readonly persist?: {
    hasHydrated(): boolean;
    onFinishHydration(listener: () => void): () => void;
  };
}

/** Until the shell has spoken: no choice, so the device's language holds. */
let neighbours: LocaleNeighbours = {
  settings: { getState: () => ({}), subscribe: () => () => {} },
  registerSuperProperties: () => {},
  closePlayers: () => {},
};

export function setLocaleNeighbours(given: LocaleNeighbours): void {
  neighbours = given;
}

export const localeNeighbours = (): LocaleNeighbours => neighbours;
