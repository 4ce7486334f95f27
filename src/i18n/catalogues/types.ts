import type { Locale } from 'date-fns/locale';

/** Groups of texts by name; a group of plural categories is one text in several forms. */
export interface Catalogue {
  readonly [name: string]: string | Catalogue;
}

/** All words of one language. Invisible characters stand in the files as escapes. */
export interface Language {
  readonly texts: Catalogue;
  readonly dates: Locale;
}

/** A user needs English and one more, so each of the others is read when it is first needed. */
export interface Languages {
  readonly codes: readonly string[];
  /** Absent for a language that we don't have, and in a browser until it is loaded. */
  find(code: string): Language | undefined;
  /** Fulfils when the language is there, or can't be had now. */
  load(code: string): Promise<void>;
}
