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
}
