/** The web page around the app, where there is one: elsewhere every text is empty and cookies are refused. */
export interface HostingPage {
  origin(): string;
  hostname(): string;
  /** With path and query. */
  address(): string;
  /** The cookies that the page may read, as "a=1; b=2". */
  cookies(): string;
  /** Writes one cookie with its attributes. */
  setCookie(cookie: string): void;
  acceptsCookies(): boolean;
  /** The language of the texts, for screen readers and for letters that languages draw differently. */
  setLanguage(locale: string): void;
  /** What the browser calls the page; the app's name without a title. */
  setTitle(title?: string): void;
}
