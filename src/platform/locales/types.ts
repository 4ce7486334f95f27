export interface DeviceLocale {
  /** For example "zh-TW". */
  readonly tag: string;
  readonly languageCode: string;
  /** Filled also where the tag has none, for example "Hant". */
  readonly scriptCode: string | null;
  readonly regionCode: string | null;
  readonly direction: 'ltr' | 'rtl';
}

export interface Locales {
  /** In the user's order of preference; never empty. */
  all(): readonly DeviceLocale[];
}
