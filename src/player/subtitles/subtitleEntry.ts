export const SUBTITLES_OFF = 'off';

/** One row of the subtitle sheet; a talk's list begins with "off". */
export interface SubtitleEntry {
  readonly code: string;
  readonly label: string;
}

export const NO_SUBTITLES: readonly SubtitleEntry[] = [{ code: SUBTITLES_OFF, label: 'Off' }];
